#pragma once

#include <string>
#include <vector>

#include "core/pools/ePooledObjects.h"
#include "core/singletons/WithInstance.h"
#include "screens/ScreenBaseProject.h"

class CafeUpgradePanel;
class Camera;
class ClipPlayer;
class Dialogue;
class EmojiBubble;
class FtueTapCount;
class Image;
class Popup;
class RichText;
class UiRect;
class WorldBubble;

/// What a café shows, with the top bar and the HUD as its layers. A splash covers the café while it gets going.
/// Popups and bubbles hang below it, and it keeps them over their places in the world.
class ScreenCafeRoot final : public WithInstance<ScreenCafeRoot, ScreenBaseProject> {
public:
    bool _pIsShowingLoadingScreen() const;
    Ref<UiRect> _pPopupRoot() const { return _popupRoot; }

    /// These lend from the pools; none when there is nothing to lend, or no popup root.
    Ref<Popup> DisplayPopup();
    Ref<EmojiBubble> DisplayEmojiBubble();
    Ref<Dialogue> DisplayDialogueAtUIPosition(const std::string& text, Vec3 uiPosition);
    void DisplayDialogueAtWorldPosition(const std::string& text, Vec3 worldPosition);
    /// These only stop following it; it goes back to its pool by itself.
    void RemovePopup(Ref<Popup> popup);
    void RemoveEmojiBubble(Ref<EmojiBubble> bubble);
    /// Something that people tap on is going. For a moment its place takes the taps, which were not meant for what lies
    /// behind. Other bubbles there take theirs.
    void ShieldPlaceOf(const UiRect& element) const;
    /// A ripple at a place of the interface.
    void PlayTapAnywhereAnimation(Vec3 position);

    /// Offers a table zone for sale. The callback is told whether it was paid with money.
    void ShowCafeUpgradePanel(double costMoney, double costGold, Vec3 worldPosition, Callback<bool> onPurchased);
    /// Hidden, they let taps through to the café, and their timers run on.
    void ShowBubbles(bool isShown);
    void ShowFtueTapCount(int tapCount, int maxTapCount, Vec3 worldPosition);

    /// An object of the pool, in the middle of the popup root. None when there is nothing to lend, or no popup root.
    Ref<SceneObject> BorrowBelowPopupRoot(ePooledObjects pool, float scale) const;
    /// False for a place behind the camera.
    bool WorldToCanvasPoint(Vec3 worldPosition, Vec3& canvasPoint) const;

    void OnNewScreensRegistered() override;
    void OnCreate() override;
    void OnUpdate() override;
    void OnLateUpdate() override;

    /// After the camera has moved.
    static constexpr int LATE_ORDER = 100;

protected:
    void OnShowScreen() override;
    void OnExitScreen() override;

private:
    static constexpr float LOADING_SCREEN_DISPLAY_TIME = 3;
    static constexpr float POPUP_SCALE_TAP_POPUP = 1;
    static constexpr float POPUP_SCALE_TAP_ANYWHERE = 0.5f;

    void UpdateLoadingScreen();
    void UpdateTapAnywhereAnimation();
    void UpdateLaplandTab();
    static void ShowWelcomeOffer();
    static void ShowApologeticFreeGold();

    template <class Bubble>
    Ref<Bubble> Display(ePooledObjects pool, std::vector<Ref<Bubble>>& active);
    void ReturnBubblesToPools();
    void MoveOverWorldPosition(Ref<WorldBubble> bubble) const;

    Ref<UiRect> _popupRoot;
    /// A template.
    Ref<SceneObject> _tapShield;
    Ref<UiRect> _tapAnywhereRect;
    Ref<SceneObject> _tapAnywhereObj;
    Ref<ClipPlayer> _tapAnywhereAnimation;
    bool _isTapAnywhereAnimationPlaying = false;
    std::vector<Ref<Popup>> _activePopups;
    std::vector<Ref<EmojiBubble>> _activeEmojiBubs;
    Ref<Camera> _camera;
    Ref<CafeUpgradePanel> _cafeUpgradePanel;
    Ref<FtueTapCount> _ftueTapCount;

    Ref<CanvasGroup> _splashLoadCanvasGroup;
    Ref<SceneObject> _spinner;
    Ref<Image> _imgLogo, _imgLoadingBg;
    Ref<RichText> _versionText;
    float _loadingScreenStartShowTime = 0;

    FIELDS(ScreenBaseProject, _popupRoot, _tapShield, _tapAnywhereRect, _tapAnywhereAnimation, _splashLoadCanvasGroup,
           _spinner, _imgLogo, _imgLoadingBg, _versionText, _cafeUpgradePanel, _ftueTapCount)
};
