#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/pools/ePooledObjects.h"
#include "gamedata/GameDefines.h"
#include "platform/base/Maths.h"
#include "ui/screens/ScreenBase.h"

class Button;
class CanvasGroup;
class ScreenFacade;
class UiRect;

/// The base of all screens of the game. A screen can fade in, keeps a part of itself clear of notches, and every one of
/// its buttons is felt.
class ScreenBaseProject : public ScreenBase {
public:
    const std::string& _pNameForAnalytics() const { return _nameForAnalytics; }
    /// A part of it stays in the safe area.
    bool _pUseSafeArea() const { return static_cast<bool>(_screenSafeRect); }

    /// Keeps the touch that pressed a button from also tapping the café.
    virtual void OnInstantButtonAction();
    /// Opens the volumes of all channels.
    void OnBtnSettings();

    /// All but the café's own screens, and the one given.
    static void CloseAllOverlayScreens(const Ref<ScreenBase>& screenException = {});
    /// The player looks at the café itself, perhaps with the tutorial's hand or the manager over it.
    static bool IsBaseScreenOnTop();
    /// An effect over a button, from its pool, above all overlays.
    static void PlayButtonPfxFromPool(ePooledObjects pool, const SceneObject& node);

    void OnCreate() override;
    void OnUpdate() override;
    void OnDestroy() override;

protected:
    void OnShowScreen() override;
    /// Presses the screen's button named "Back", or else "Close", if a finger could press it now.
    void OnDeviceBackButtonPressed(bool& isHandled) override;

    /// Keeps the player from panning and zooming the café. The lock ends with the screen's exit at the latest, however
    /// that comes about, and the camera is free once no screen holds one.
    void LockCamera(bool isLocked = true);
    /// Keeps the top bar, with its counters, above the overlays. It ends like a camera lock.
    void LiftTopBar(bool isLifted = true);

    /// Empty before the first screen was made.
    static Ref<ScreenFacade> _screenFacade();
    /// In pixels, from the lower left corner.
    static Rect GetSafeArea();
    /// Nothing while there is no sound.
    static void PlaySound(std::string_view soundGroup);
    /// It also turns while the game stands still.
    static void TurnSpinner(const Ref<SceneObject>& spinner);

    /// With those that are switched off.
    std::vector<Ref<Button>> _allButtons;

private:
    void CloseIfShowing();
    void OnCafeExit(GameDefines::ECafe) { CloseIfShowing(); }
    void ReleaseRequests();
    void RefeshScreenSafe();
    void ApplySafeArea(const Rect& safeArea);
    void UpdateScreenFade();

    Ref<UiRect> _screenSafeRect;
    std::string _nameForAnalytics;
    bool _closeOnCafeExit = false;
    bool _closeOnPause = false;
    Ref<CanvasGroup> _screenFadeCanvasGroup;
    /// Seconds from nothing to all; 0 is at once.
    float _fadeInSpeed = 2;
    Rect _lastSafeArea;
    float _screenAlpha = 0;

    FIELDS(ScreenBase, _screenSafeRect, _nameForAnalytics, _closeOnCafeExit, _closeOnPause, _screenFadeCanvasGroup,
           _fadeInSpeed)
    HANDLERS(OnInstantButtonAction, OnBtnSettings)
};
