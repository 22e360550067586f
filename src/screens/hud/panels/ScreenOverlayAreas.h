#pragma once

#include <map>
#include <string_view>
#include <vector>

#include "core/singletons/WithInstance.h"
#include "gamedata/GameDefines.h"
#include "platform/base/PerRun.h"
#include "platform/frame/Routine.h"
#include "screens/ScreenBaseProject.h"

class AreaBoostPanel;
class AreaPanelBase;
class AreaPanelTable;
class ClipPlayer;
class UpgradeSlot;

/// Slides up with the panel of the café's current area. CafeController opens it; closing it lets go of the area.
class ScreenOverlayAreas final : public WithInstance<ScreenOverlayAreas, ScreenBaseProject> {
public:
    using EAreaType = GameDefines::EAreaType;

    /// Once for each showing, never in the frame in which it began.
    static inline PerRun<Event<>> _OnAnimateInComplete;

    Ref<AreaPanelBase> _pCurrentAreaContent() const { return _currentAreaPanel; }
    bool _pIsPlayingAnimation() const;

    // ---- for the lessons

    Ref<Button> _pCloseButton() const { return _btnClose; }
    Ref<Button> _pTableUpgradeButton() const { return UpgradeButtonAt(TABLE_CONTENT_INDEX); }
    Ref<Button> _pKitchenUpgradeButton() const { return UpgradeButtonAt(KITCHEN_CONTENT_INDEX); }
    Ref<Button> _pBarUpgradeButton() const { return UpgradeButtonAt(BAR_CONTENT_INDEX); }
    Ref<Button> _pManagerUpgradeButton() const { return UpgradeButtonAt(MANAGEMENT_CONTENT_INDEX); }
    Ref<Button> _pTablePurchaseButton() const;
    Ref<Button> _pAssignMenuItemButton() const;
    /// Only the two store rooms and the waiters.
    Ref<UpgradeSlot> GetUpgradeSlot(GameDefines::EAreaUpgradeType upgradeType, EAreaType areaType) const;
    /// It stays free until it is switched back. Not for front of house.
    void ToggleAreaPurchaseOrUpgradeFree(EAreaType areaType, bool isFree);

    // ---- closing

    /// A lesson can forbid it.
    void BtnOnClose();
    /// The same for callers that do not know whether it is showing.
    void ClosePanel();
    /// A tap on the café above the panel.
    void BtnCloseArea();
    /// The camera stays where it is.
    void ForceCloseImmediately();
    void OpenShop();

    // ---- for its panels and buttons

    void RefreshPageContent();
    void RefreshAreaHeaderValues();
    void MoveAreaPanelUpToFullPosition();
    void ToggleNavButtons(bool isActive);
    void BtnOnNavLeft();
    void BtnOnNavRight();
    void PlayPageTransitionAnimationLeft();
    void PlayPageTransitionAnimationRight();
    void BtnOnUpgradeBoost();
    void OnInstantButtonAction() override;

    void OnCreate() override;
    void OnUpdate() override;
    void OnDestroy() override;

protected:
    void OnShowScreen() override;
    void OnExitScreen() override;

private:
    static constexpr int TABLE_CONTENT_INDEX = 0;
    static constexpr int KITCHEN_CONTENT_INDEX = 1;
    static constexpr int BAR_CONTENT_INDEX = 2;
    static constexpr int MANAGEMENT_CONTENT_INDEX = 3;
    static constexpr int FRONT_OF_HOUSE_CONTENT_INDEX = 4;
    static const std::map<EAreaType, int> AREA_PANEL_LOOKUP;

    static constexpr float AREA_PANEL_FULL_POS_Y = 325;
    static constexpr float MOVE_UP_SECONDS = 0.5f, FADE_OUT_SECONDS = 0.5f;
    static constexpr std::string_view ANIM_PANEL_IN = "AreaPanelsIn";
    static constexpr std::string_view ANIM_PANEL_IN_SHORT = "AreaPanelsInShort";
    static constexpr std::string_view ANIM_PANEL_OUT_SHORT = "AreaPanelsOutShort";

    Ref<AreaPanelBase> PanelAt(int index) const;
    Ref<AreaPanelBase> PanelFor(EAreaType areaType) const;
    Ref<Button> UpgradeButtonAt(int index) const;
    static bool IsShowingShortPanel();
    void UndoLastClose();
    Routine AnnounceWhenIn();
    Routine EndFlowWhenOut();

    Ref<AreaBoostPanel> _areaBoostPanel;
    /// In the order of AREA_PANEL_LOOKUP.
    std::vector<Ref<AreaPanelBase>> _areaPanels;
    Ref<Button> _btnClose;
    Ref<ClipPlayer> _animation;
    Ref<UiRect> _areaPanelsRoot;
    Ref<SceneObject> _navButtons;
    /// Round everything.
    Ref<CanvasGroup> _canvasGroup;

    Ref<AreaPanelBase> _currentAreaPanel;
    bool _isShowingShortPanel = false;
    bool _isClosingScreen = false;
    bool _hasNavButtons = false;

    FIELDS(ScreenBaseProject, _areaBoostPanel, _areaPanels, _btnClose, _animation, _areaPanelsRoot, _navButtons,
           _canvasGroup)
    HANDLERS(BtnOnClose, BtnCloseArea, OpenShop, BtnOnNavLeft, BtnOnNavRight, BtnOnUpgradeBoost)
};
