/*
 * Holds the HUD's state and its two faces: getters and locks for the tutorial, and handlers for
 * the buttons. Getters for laid-out buttons go through Layout(), so they follow whichever
 * arrangement ChooseLayout picked and may return null. Two locks work side by side: _isDisabled
 * makes handlers ignore presses while a panel slides, and _isCounterLocked dims the lower panel
 * during a lesson. Widgets outside the layouts, such as the boost buttons and buff tabs, are
 * shared by both arrangements.
 */
#pragma once

#include <string>
#include <vector>

#include "core/singletons/WithInstance.h"
#include "gamedata/GameDefines.h"
#include "platform/frame/Tween.h"
#include "screens/ScreenBaseProject.h"

class BoostTabUI;
class BundleOfferManagerHud;
class BundlePermanentHud;
class InventoryItemBase;
class RichText;

/// The counter at the lower edge of a café's screen, and the buttons and tabs at its sides. What shows follows the
/// tutorial's progress, and all of it fades while the camera is turned to an area.
class ScreenLayerMainHUD final : public WithInstance<ScreenLayerMainHUD, ScreenBaseProject> {
public:
    /// One way to arrange the buttons. It need not have all of them.
    struct LayoutGroup {
        // Switched on for the chosen layout and off for the others, so that only one arrangement
        // shows at a time.
        Ref<SceneObject> _layoutObj;
        Ref<UiRect> _bottomPanel;
        // Carries both the dimming and the interactable state of the lower panel. ChooseLayout
        // copies it to _bottomCanvasGroup.
        Ref<CanvasGroup> _bottomPanelCanvasGroup;
        // Any of these may be null, and callers must test before use.
        Ref<Button> _menuButton, _staffButton, _mapButton, _goalsButton, _researchButton;
        Ref<SceneObject> _goalsAlertPip, _researchAlertPip, _customiseAlertPip;
        Ref<RichText> _txtGoalAlert, _txtResearchAlert;

        Ref<SceneObject> _pLayoutObj() const { return _layoutObj; }
        Ref<UiRect> _pBottomPanel() const { return _bottomPanel; }
        Ref<CanvasGroup> _pBottomPanelCanvasGroup() const { return _bottomPanelCanvasGroup; }
        Ref<Button> _pMenuButton() const { return _menuButton; }
        Ref<Button> _pStaffButton() const { return _staffButton; }
        Ref<Button> _pMapButton() const { return _mapButton; }
        Ref<Button> _pGoalsButton() const { return _goalsButton; }
        Ref<Button> _pResearchButton() const { return _researchButton; }
        Ref<SceneObject> _pGoalsAlertPip() const { return _goalsAlertPip; }
        Ref<SceneObject> _pResearchAlertPip() const { return _researchAlertPip; }
        Ref<SceneObject> _pCustomiseAlertPip() const { return _customiseAlertPip; }
        Ref<RichText> _pTxtGoalAlert() const { return _txtGoalAlert; }
        Ref<RichText> _pTxtResearchAlert() const { return _txtResearchAlert; }

        RECORD(_layoutObj, _bottomPanel, _bottomPanelCanvasGroup, _menuButton, _staffButton, _mapButton, _goalsButton,
               _researchButton, _goalsAlertPip, _researchAlertPip, _customiseAlertPip, _txtGoalAlert, _txtResearchAlert)
    };

    // For the tutorial.

    Ref<Button> _pMenuButton() const { return Layout()._pMenuButton(); }
    /// That of the top bar, in a layout that has none.
    Ref<Button> _pMapButton() const;
    Ref<Button> _pStaffButton() const { return Layout()._pStaffButton(); }
    Ref<Button> _pGoalsButton() const { return Layout()._pGoalsButton(); }
    Ref<Button> _pResearchButton() const { return Layout()._pResearchButton(); }
    Ref<Button> _pCashBoostButton() const { return _cashBoostButton; }
    Ref<Button> _pSpeedBoostButton() const { return _speedBoostButton; }
    // These three are false for a missing button as well as for one that is not active in the
    // scene.
    bool _pIsCashBoostButtonActive() const { return IsSeen(_cashBoostButton); }
    bool _pIsGoalsBoostButtonActive() const { return IsSeen(_pGoalsButton()); }
    bool _pIsResearchBoostButtonActive() const { return IsSeen(_pResearchButton()); }
    // Locks the gathered buttons but leaves the given one free; null locks them all. The locks
    // last until EnableAllButtons, or until another call names a different exception.
    void DisableAllButtonsExcept(Ref<Button> exception);
    void EnableAllButtons();

    // Buttons.

    void OnBtnCafeMenuPressed();
    void OnBtnResearchPressed();
    void OnBtnGoalsPressed();
    void OnBtnCustomisePressed();
    void OnBtnShopPressed();
    void OnBtnSettingsPressed();
    void OnBtnBoostPressed();
    void OnBtnMapPressed();
    void BtnInstantAction();
    void PlayHapticAndAudio();

    // Tabs that offer a boost for an advert, and badges.

    void InitialiseTabs();
    // Does nothing when no tab has this type, and so does HideBoostTab.
    void ShowAdPlacementTab(GameDefines::EBoostType type);
    void HideBoostTab(GameDefines::EBoostType type);
    // Acts on the badge of the current layout only. OnShowScreen clears it, so a badge lit earlier
    // does not outlast a new show.
    void SetCustomiseAlertPipActive(bool isActive);

    void OnRegisterScreen() override;
    void OnCreate() override;
    void OnUpdate() override;

protected:
    void OnShowScreen() override;

private:
    // Keys for Localise, not texts to show. LabelBuffTab puts the multiplier in front of the
    // result.
    static constexpr const char* LOCALISED_NODE_SPEED_BOOST = "SHARED_SPEED_BOOST";
    static constexpr const char* LOCALISED_NODE_CASH_BOOST = "SHARED_CASH_BOOST";
    static constexpr const char* LOCALIZED_NODE_INGAME_EARN = "SHARED_INGAME_EARNINGS";
    static constexpr const char* LOCALISED_NODE_OFFLINE_EARN = "SHARED_OFFLINE_EARNINGS";

    static bool IsSeen(const Ref<Button>& button);
    static void ToggleButtonVisibilty(const Ref<Button>& button, bool isVisible);
    /// An empty one when the template has none.
    const LayoutGroup& Layout() const;
    Ref<BoostTabUI> FindBoostTab(GameDefines::EBoostType type) const;

    // Sets _layoutIndex and _bottomCanvasGroup together. Changing the index alone would leave the
    // lock and the dimming on the old panel.
    void ChooseLayout();
    void OnTextRefresh();
    void LabelBuffs();
    static void LabelBuffTab(const Ref<SceneObject>& object, GameDefines::EBuffModifierType type, const char* node);
    void ShowSpeedWidgets();

    // These run in each frame and set the state outright, so a widget switched elsewhere is put
    // back by the next update.
    void UpdateRevPerkIcons();
    void UpdateBuffIcons();
    void UpdateBundlesVisiblity();
    void UpdateResearchAlertPip();
    void UpdateResearchAndGoalsButtons();
    void UpdateBottomPanelLock();
    void UpdateBottomCanvas();
    void UpdateSettingsButton();
    void UpdateMapButton();
    void UpdateGoalsButton();

    // Connected to the start and finish of screen animations. It is a plain flag and not a count:
    // the first finish releases the buttons, even if a second slide has begun.
    void OnSlideStart() { _isDisabled = true; }
    void OnSlideFinish() { _isDisabled = false; }
    void FadeOutCanvasGroup();
    void FadeInCanvasGroup();
    void OnItemAddedToInventory(Ref<InventoryItemBase> item);

    /// The standard one, then the alternative.
    std::vector<LayoutGroup> _layouts;
    // Searched by boost type. The entries are used without a null test, so each must be filled.
    std::vector<Ref<BoostTabUI>> _boostTabs;
    // Shown while the café's feeding frenzy countdown runs.
    Ref<UiRect> _feedingPerkIcon;
    Ref<Button> _cashBoostButton, _speedBoostButton;
    Ref<RichText> _cashBoostText, _feedingFrenzyText;
    /// Each has a BuffActiveTab.
    Ref<SceneObject> _boostSpeed, _boostCash, _buffIncome, _buffIdle;
    Ref<BundleOfferManagerHud> _bundleOfferManagerHud;
    Ref<SceneObject> _bundleOffersLeftObj, _bundleOffersRightObj;
    // The meter and the button stand for the same feature, and at most one of them is active.
    Ref<SceneObject> _cafeSpeedMeter, _cafeSpeedButton, _settingsButtonObj;
    // The whole HUD's group, which the camera fades act on. Without it both fades do nothing.
    Ref<CanvasGroup> _canvasGroup;

    // 0 for the standard layout, 1 for the alternative. It may point past the list, which Layout()
    // answers with the empty group.
    std::size_t _layoutIndex = 0;
    Ref<CanvasGroup> _bottomCanvasGroup;
    /// A lesson lets no button on it be used.
    bool _isCounterLocked = false;
    std::vector<Ref<BundlePermanentHud>> _hudBundles;
    /// A panel slides over the screen: buttons wait.
    bool _isDisabled = false;
    GameDefines::ECafe _cafe = GameDefines::ECafe::NULL_;
    /// The names of the café's countdowns.
    std::string _feedingFrenzyEventId, _speedBoostEventId, _cashBoostEventId;
    // The one running fade, in either direction. It is kept so that the next can end it first.
    Tween _fade;

    // The members left out of this list are those that the code sets for itself while running.
    FIELDS(ScreenBaseProject, _layouts, _boostTabs, _feedingPerkIcon, _cashBoostButton, _speedBoostButton,
           _cashBoostText, _feedingFrenzyText, _boostSpeed, _boostCash, _buffIncome, _buffIdle, _bundleOfferManagerHud,
           _bundleOffersLeftObj, _bundleOffersRightObj, _cafeSpeedMeter, _cafeSpeedButton, _settingsButtonObj,
           _canvasGroup)
    HANDLERS(OnBtnCafeMenuPressed, OnBtnResearchPressed, OnBtnGoalsPressed, OnBtnCustomisePressed, OnBtnShopPressed,
             OnBtnSettingsPressed, OnBtnBoostPressed, OnBtnMapPressed, BtnInstantAction, PlayHapticAndAudio)
};
