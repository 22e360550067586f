/*
 * Runs a café's HUD: picks a button layout, labels the boosts, and decides afresh in each frame
 * which widgets show and which can be used. OnShowScreen fixes the café, its countdown names and
 * the layout, and the per-frame updates then poll the tutorial, research, goals and timers.
 * Handlers that open an overlay first test the slide flag, and several test the running lesson as
 * well. Camera and inventory events arrive through the subscriptions made in OnCreate, and drive
 * the fades and the customise badge.
 */
#include "screens/hud/ScreenLayerMainHUD.h"

#include <algorithm>

#include "cafe/CafeController.h"
#include "economy/buffs/BuffModifierController.h"
#include "economy/goals/GoalsController.h"
#include "economy/inventory/InventoryController.h"
#include "economy/inventory/ResearchController.h"
#include "flow/GameController.h"
#include "flow/TimedEventController.h"
#include "flow/camera/CameraController.h"
#include "gamedata/FeatureController.h"
#include "gamedata/GameData.h"
#include "gamedata/InventoryItemBase.h"
#include "platform/io/NumberText.h"
#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"
#include "platform/ui/Button.h"
#include "platform/ui/ButtonLook.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/RichText.h"
#include "platform/ui/UiRect.h"
#include "screens/Elements.h"
#include "screens/ScreenQueries.h"
#include "screens/hud/BuffActiveTab.h"
#include "screens/hud/ScreenCafeRoot.h"
#include "screens/hud/ScreenLayerLaplandTab.h"
#include "screens/hud/ScreenLayerTopMain.h"
#include "screens/hud/shop/BundleOfferManagerHud.h"
#include "screens/hud/shop/BundlePermanentHud.h"
#include "screens/hud/shop/ScreenOverlayPremiumShop.h"
#include "screens/overlays/adverts/BoostTabUI.h"
#include "screens/overlays/adverts/ScreenOverlayBoost.h"
#include "screens/overlays/cafe/ScreenOverlayCafeMenu.h"
#include "screens/overlays/cafe/ScreenOverlayCustomise.h"
#include "screens/overlays/progression/ScreenOverlayCompletedGoal.h"
#include "screens/overlays/progression/ScreenOverlayGoals.h"
#include "screens/overlays/progression/ScreenOverlayResearch.h"
#include "screens/overlays/settings/ScreenOverlaySettings.h"
#include "tutorial/FtueController.h"
#include "ui/haptics/HapticManager.h"
#include "ui/localisation/LocalisationFacade.h"
#include "ui/screens/ScreenAnimation.h"

REGISTER(ScreenLayerMainHUD)

namespace {
using Lesson = FtueModuleBase::EModuleType;
using Modifier = GameDefines::EBuffModifierType;

// Coming back takes 0.5 + 0.5 = 1 second in all, going away only the 0.5 of the fade.
constexpr float HUD_FADE_SECONDS = 0.5f, HUD_FADE_IN_DELAY = 0.5f;
constexpr float LOCKED_COUNTER_ALPHA = 0.5f;

/// "x2", "x1.5".
std::string MultiplierText(Modifier type) {
    std::string number = NumberText::Of(BuffModifierController::GetBuffMultiplier(type));
    // The number comes with a point, which gives way to the player's own separator: 1.5 reads
    // "x1,5" where that is a comma. A whole number has no point and passes unchanged.
    if (const std::size_t point = number.find('.'); point != std::string::npos) {
        number.replace(point, 1, DisplayLocale::Current().decimalSeparator);
    }
    return "x" + number;
}

// Stays true after the lesson has ended, so a button that it brings in does not vanish again with
// its last step.
bool HasLessonBegun(Lesson lesson) {
    return FtueController::IsModuleRunning(lesson) || FtueController::IsFtueModuleComplete(lesson);
}
}  // namespace

void ScreenLayerMainHUD::OnCreate() {
    WithInstance::OnCreate();
    // Gathered once, inactive ones included. OnShowScreen refreshes exactly these, so a bundle
    // added below later is not among them.
    _hudBundles = Object().GetAllBelow<BundlePermanentHud>(SceneObject::Which::ALL);
    ScreenAnimation::_OnStart->Add<&ScreenLayerMainHUD::OnSlideStart>(*this);
    ScreenAnimation::_OnFinish->Add<&ScreenLayerMainHUD::OnSlideFinish>(*this);
    CameraController::_OnFocusCamera->Add<&ScreenLayerMainHUD::FadeOutCanvasGroup>(*this);
    CameraController::_OnUnFocusCamera->Add<&ScreenLayerMainHUD::FadeInCanvasGroup>(*this);
    InventoryController::_OnItemAddedToInventory->Add<&ScreenLayerMainHUD::OnItemAddedToInventory>(*this);
    LocalisationFacade::_pOnTextRefresh().Add<&ScreenLayerMainHUD::OnTextRefresh>(*this);
}

void ScreenLayerMainHUD::OnRegisterScreen() {
    ScreenBaseProject::OnRegisterScreen();
    // The set that the tutorial's locks work on. It has to be filled before
    // DisableAllButtonsExcept can lock anything.
    _allButtons = Object().GetAllBelow<Button>(SceneObject::Which::ALL);
}

// An index past the end gives a shared empty group, so the getters return null references and
// callers need to test only the button, not the layout.
const ScreenLayerMainHUD::LayoutGroup& ScreenLayerMainHUD::Layout() const {
    static const LayoutGroup NONE;
    return _layoutIndex < _layouts.size() ? _layouts[_layoutIndex] : NONE;
}

Ref<Button> ScreenLayerMainHUD::_pMapButton() const {
    const Ref<ScreenLayerTopMain> topBar = ScreenLayerTopMain::_pInstance();
    // The layout's own button wins. The top bar's is used only when the layout has none, and the
    // result is null when there is no top bar either.
    return Layout()._pMapButton() || !topBar ? Layout()._pMapButton() : topBar->_pMapButton();
}

// ---- on show

void ScreenLayerMainHUD::OnShowScreen() {
    ScreenBaseProject::OnShowScreen();
    // Taken anew at each show, because the countdown names below depend on the café.
    // UpdateRevPerkIcons polls by these names.
    _cafe = GameController::_pCurrentCafe();
    _feedingFrenzyEventId = BuffModifierController::GetEventId(_cafe, Modifier::MOD_FEEDING_FRENZY);
    _speedBoostEventId = BuffModifierController::GetEventId(_cafe, Modifier::MOD_MOVEMENT_SPEED_BOOST);
    _cashBoostEventId = BuffModifierController::GetEventId(_cafe, Modifier::MOD_2X_CASH_BOOST);
    // Has to come before the customise badge is cleared below, which reaches the badge through the
    // chosen layout.
    ChooseLayout();
    OnTextRefresh();
    // Starting from hidden lets UpdateRevPerkIcons see a running frenzy as newly begun and move
    // its icon to the front again.
    if (_feedingPerkIcon) _feedingPerkIcon->Object().SetActive(false);
    ShowSpeedWidgets();
    for (const Ref<BundlePermanentHud>& bundle : _hudBundles) bundle->Refresh();
    SetCustomiseAlertPipActive(false);
}

// Without game data the previous index stays, which is 0 at first. The lower panel's group is
// looked up here once and may be null, so its users test it.
void ScreenLayerMainHUD::ChooseLayout() {
    if (const Ref<GameData> data = GameController::_pGameData()) _layoutIndex = data->_pUseAltHudButtons() ? 1 : 0;
    _bottomCanvasGroup = Layout()._pBottomPanelCanvasGroup();
    for (std::size_t i = 0; i < _layouts.size(); ++i) Elements::SetActive(_layouts[i]._pLayoutObj(), i == _layoutIndex);
}

// Runs on every show and again when the texts are refreshed, since the labels are built from
// localised words and would otherwise keep the old language.
void ScreenLayerMainHUD::OnTextRefresh() {
    LabelBuffs();
    if (_bundleOfferManagerHud) _bundleOfferManagerHud->SetupBundles();
}

void ScreenLayerMainHUD::LabelBuffs() {
    LabelBuffTab(_boostSpeed, Modifier::MOD_MOVEMENT_SPEED_BOOST, LOCALISED_NODE_SPEED_BOOST);
    LabelBuffTab(_boostCash, Modifier::MOD_2X_CASH_BOOST, LOCALISED_NODE_CASH_BOOST);
    LabelBuffTab(_buffIncome, Modifier::MOD_DOUBLE_INGAME_EARNINGS_FOREVER, LOCALIZED_NODE_INGAME_EARN);
    LabelBuffTab(_buffIdle, Modifier::MOD_DOUBLE_OFFLINE_EARNINGS_FOREVER, LOCALISED_NODE_OFFLINE_EARN);
    Elements::SetText(_feedingFrenzyText, MultiplierText(Modifier::MOD_FEEDING_FRENZY));
    Elements::SetText(_cashBoostText, MultiplierText(Modifier::MOD_2X_CASH_BOOST));
}

// Builds, for a multiplier of 2, "x2" for the icon and "x2" with the localised words after it for
// the description. An object that is missing or has no tab is skipped.
void ScreenLayerMainHUD::LabelBuffTab(const Ref<SceneObject>& object, Modifier type, const char* node) {
    const Ref<BuffActiveTab> tab = object ? object->Get<BuffActiveTab>() : nullptr;
    if (!tab) return;
    const std::string multiplier = MultiplierText(type);
    tab->SetDescText(multiplier + " " + Localise(node));
    tab->SetIconText(multiplier);
}

// The two widgets exclude each other: with the gauge feature on, tap-anywhere selects the meter
// and its absence the button. With the gauge feature off, neither shows.
void ScreenLayerMainHUD::ShowSpeedWidgets() {
    const bool hasGauge = FeatureController::IsFeatureSpeedBoostMeter();
    const bool isTapAnywhere = FeatureController::IsFeatureSpeedBoostTapAnywhere();
    Elements::SetActive(_cafeSpeedMeter, hasGauge && isTapAnywhere);
    Elements::SetActive(_cafeSpeedButton, hasGauge && !isTapAnywhere);
}

// ---- every frame

void ScreenLayerMainHUD::OnUpdate() {
    ScreenBaseProject::OnUpdate();
    UpdateRevPerkIcons();
    UpdateBuffIcons();
    UpdateBundlesVisiblity();
    UpdateResearchAlertPip();
    UpdateResearchAndGoalsButtons();
    // Before UpdateBottomCanvas, which reads the interactable state set here. The other way round,
    // the dimming would trail the lock by a frame.
    UpdateBottomPanelLock();
    UpdateBottomCanvas();
    UpdateSettingsButton();
    UpdateMapButton();
    UpdateGoalsButton();
}

void ScreenLayerMainHUD::UpdateRevPerkIcons() {
    if (_feedingPerkIcon) {
        SceneObject& icon = _feedingPerkIcon->Object();
        const bool isRunning = TimedEventController::IsTimedEventActive(_feedingFrenzyEventId);
        // Only at the moment it appears does the icon move to the first place. Doing so in each
        // frame would keep overriding the order of its neighbours.
        if (isRunning && !icon.IsActive()) icon.SetSiblingIndex(0);
        icon.SetActive(isRunning);
    }
    Elements::SetActive(_boostSpeed, TimedEventController::IsTimedEventActive(_speedBoostEventId));
    Elements::SetActive(_boostCash, TimedEventController::IsTimedEventActive(_cashBoostEventId));
}

void ScreenLayerMainHUD::UpdateBuffIcons() {
    Elements::SetActive(_buffIncome,
                        BuffModifierController::IsBuffModifierActive(Modifier::MOD_DOUBLE_INGAME_EARNINGS_FOREVER));
    Elements::SetActive(_buffIdle,
                        BuffModifierController::IsBuffModifierActive(Modifier::MOD_DOUBLE_OFFLINE_EARNINGS_FOREVER));
}

void ScreenLayerMainHUD::UpdateBundlesVisiblity() {
    // Until there is a tutorial controller, the offers stay as they are.
    if (!FtueController::_pExists()) return;
    const bool isShown = !FtueController::_pIsFtueModuleActive();
    Elements::SetActive(_bundleOffersLeftObj, isShown);
    Elements::SetActive(_bundleOffersRightObj, isShown);
}

void ScreenLayerMainHUD::UpdateResearchAlertPip() {
    if (!ResearchController::_pExists()) return;
    const auto state = ResearchController::_pInstance()->_pResearchState();
    Elements::SetActive(Layout()._pResearchAlertPip(), state == ResearchController::EResearchState::COMPLETE);
}

/// The goals button is left to UpdateGoalsButton, which has the last word: deciding twice would switch it every frame.
void ScreenLayerMainHUD::UpdateResearchAndGoalsButtons() {
    const bool isResearchOver = ResearchController::IsResearchOver();
    // With a controller, the research button needs its lesson begun and research still open, and
    // the menu button only its lesson. Without one, the lessons cannot be judged, so nothing is
    // switched on and only finished research hides its button.
    if (FtueController::_pExists()) {
        ToggleButtonVisibilty(_pResearchButton(), HasLessonBegun(Lesson::RESEARCH) && !isResearchOver);
        ToggleButtonVisibilty(_pMenuButton(), HasLessonBegun(Lesson::STAR_RATING));
    } else if (isResearchOver) {
        ToggleButtonVisibilty(_pResearchButton(), false);
    }
}

void ScreenLayerMainHUD::UpdateBottomCanvas() {
    if (!_bottomCanvasGroup) return;
    // Two separate causes dim the panel: the lock from DisableAllButtonsExcept, and the
    // interactable state that UpdateBottomPanelLock sets for the active lesson. Either is enough
    // for an alpha of 0.5.
    const bool isLocked = _isCounterLocked || !_bottomCanvasGroup->IsInteractable();
    _bottomCanvasGroup->SetAlpha(isLocked ? LOCKED_COUNTER_ALPHA : 1);
}

void ScreenLayerMainHUD::UpdateSettingsButton() {
    Elements::SetActive(_settingsButtonObj, !FtueController::_pIsFtueModuleActive());
}

void ScreenLayerMainHUD::UpdateMapButton() {
    // Asks the layout directly instead of _pMapButton(), so the top bar's button is never switched
    // from here.
    ToggleButtonVisibilty(Layout()._pMapButton(), !FtueController::IsOtherModuleRunning(Lesson::LAPLAND));
}

/// Asked every frame, since the last step of a lesson may point at a button on the panel.
void ScreenLayerMainHUD::UpdateBottomPanelLock() {
    const std::shared_ptr<FtueModuleBase> lesson = FtueController::_pActiveModule();
    // With no active lesson the panel becomes interactable again, so a lesson that ends needs no
    // call to release it.
    if (_bottomCanvasGroup) _bottomCanvasGroup->SetInteractable(!lesson || !lesson->_pHideBottomPanel());
}

void ScreenLayerMainHUD::UpdateGoalsButton() {
    const bool isHidden =
        GoalsController::_pIsAllGoalsComplete() || FtueController::IsOtherModuleRunning(Lesson::GOALS);
    ToggleButtonVisibilty(_pGoalsButton(), !isHidden);
}

// A missing button counts as not seen, so the tutorial can ask about one that the current layout
// lacks.
bool ScreenLayerMainHUD::IsSeen(const Ref<Button>& button) { return button && button->Object().IsActiveInScene(); }

void ScreenLayerMainHUD::ToggleButtonVisibilty(const Ref<Button>& button, bool isVisible) {
    if (button) button->Object().SetActive(isVisible);
}

// ---- buttons

void ScreenLayerMainHUD::OnBtnCafeMenuPressed() {
    // A press is dropped while a panel slides, and while some lesson other than the one about this
    // menu is running.
    if (_isDisabled || FtueController::IsOtherModuleRunning(Lesson::STAR_RATING)) return;
    TryShowOverlay<ScreenOverlayCafeMenu>();
}

void ScreenLayerMainHUD::OnBtnResearchPressed() {
    if (_isDisabled || FtueController::IsOtherModuleRunning(Lesson::RESEARCH)) return;
    // Asked again here, because the button is hidden only by the next frame's update after
    // research ends.
    if (!ResearchController::IsResearchOver()) TryShowOverlay<ScreenOverlayResearch>();
}

void ScreenLayerMainHUD::OnBtnGoalsPressed() {
    if (_isDisabled || FtueController::IsOtherModuleRunning(Lesson::GOALS) || !_screenFacade()) return;
    // The goals list opens only when the completed-goal overlay exists and is not showing, so the
    // two do not stack.
    if (!ScreenOverlayCompletedGoal::_pInstance() || IsScreenShowing<ScreenOverlayCompletedGoal>()) return;
    TryShowOverlay<ScreenOverlayGoals>();
}

void ScreenLayerMainHUD::OnBtnCustomisePressed() {
    if (_isDisabled || FtueController::_pIsFtueModuleActive()) return;
    TryShowOverlay<ScreenOverlayCustomise>();
    // Opening the customise screen counts as having seen the news. The next decorating item lights
    // the badge again.
    SetCustomiseAlertPipActive(false);
}

void ScreenLayerMainHUD::OnBtnShopPressed() {
    if (!_isDisabled && !FtueController::_pIsFtueModuleActive()) TryShowOverlay<ScreenOverlayPremiumShop>();
}

void ScreenLayerMainHUD::OnBtnSettingsPressed() {
    if (!_isDisabled) TryShowOverlay<ScreenOverlaySettings>();
}

void ScreenLayerMainHUD::OnBtnBoostPressed() {
    if (!_isDisabled) TryShowOverlay<ScreenOverlayBoost>();
}

void ScreenLayerMainHUD::OnBtnMapPressed() {
    const Ref<ScreenCafeRoot> root = ScreenCafeRoot::_pInstance();
    // The season's tab is a layer of the root, and is taken off before the café is left.
    if (root && IsScreenShowing<ScreenLayerLaplandTab>()) root->RemoveLayer(ScreenLayerLaplandTab::_pInstance());
    CafeController::ExitCafe();
}

void ScreenLayerMainHUD::BtnInstantAction() { CameraController::OnUIButtonPressed(); }

void ScreenLayerMainHUD::PlayHapticAndAudio() {
    HapticManager::DoHaptic(eHapticType::SELECTION);
    PlaySound("INTERACT");
}

// ---- the tutorial

void ScreenLayerMainHUD::DisableAllButtonsExcept(Ref<Button> exception) {
    for (const Ref<Button>& button : _allButtons) {
        // With a null exception every button differs from it, so all are locked.
        if (button) ButtonLook::SetLocked(*button, button != exception);
    }
    // The lower panel stays bright only if the exception lies on it. An exception elsewhere, or
    // none, dims it from the next UpdateBottomCanvas on.
    _isCounterLocked = !(exception && _bottomCanvasGroup && exception->Object().IsBelow(_bottomCanvasGroup->Object()));
}

// Lifts only the tutorial's locks. The slide flag and the panel's interactable state are kept
// separately and stay as they are.
void ScreenLayerMainHUD::EnableAllButtons() {
    for (const Ref<Button>& button : _allButtons) {
        if (button) ButtonLook::SetLocked(*button, false);
    }
    _isCounterLocked = false;
}

// ---- tabs and badges

void ScreenLayerMainHUD::InitialiseTabs() {
    for (const Ref<BoostTabUI>& tab : _boostTabs) tab->Initialise();
}

Ref<BoostTabUI> ScreenLayerMainHUD::FindBoostTab(GameDefines::EBoostType type) const {
    // Reads the type through each entry, so the list must hold no null tab. With two of one type,
    // the first is found. A type without a tab gives null, which both callers accept.
    const auto found = std::ranges::find(_boostTabs, type, [](const Ref<BoostTabUI>& tab) { return tab->_pType(); });
    return found == _boostTabs.end() ? nullptr : *found;
}

void ScreenLayerMainHUD::ShowAdPlacementTab(GameDefines::EBoostType type) {
    const Ref<BoostTabUI> tab = FindBoostTab(type);
    if (!tab) return;
    // Activated before Show, so that the tab is live when it is asked to appear. HideBoostTab
    // leaves the object's active state to the tab itself.
    tab->Object().SetActive(true);
    tab->Show();
}

void ScreenLayerMainHUD::HideBoostTab(GameDefines::EBoostType type) {
    if (const Ref<BoostTabUI> tab = FindBoostTab(type)) tab->Hide();
}

void ScreenLayerMainHUD::SetCustomiseAlertPipActive(bool isActive) {
    Elements::SetActive(Layout()._pCustomiseAlertPip(), isActive);
}

void ScreenLayerMainHUD::OnItemAddedToInventory(Ref<InventoryItemBase> item) {
    using enum GameDefines::EInventoryType;
    if (!item) return;
    const GameDefines::EInventoryType type = item->_pInventoryType();
    // Only these four kinds light the badge; other items arrive without a sign here.
    if (type == TABLE || type == FLOOR || type == CARPET || type == WALLPAPER) SetCustomiseAlertPipActive(true);
}

// ---- the camera's focus

/// Either fade ends the other: the end of a fade-in would make the HUD pressable again under the next panel.
void ScreenLayerMainHUD::FadeOutCanvasGroup() {
    if (!_canvasGroup) return;
    _fade.Kill();
    // Presses are refused at once and not at the end of the fade, so a half-faded button cannot be
    // used.
    _canvasGroup->SetInteractable(false);
    _canvasGroup->SetTakesPresses(false);
    _fade = Tween::To<&CanvasGroup::Alpha, &CanvasGroup::SetAlpha>(*_canvasGroup, 0, HUD_FADE_SECONDS);
}

void ScreenLayerMainHUD::FadeInCanvasGroup() {
    if (!_canvasGroup) return;
    _fade.Kill();
    // Presses are taken from the start, but the group becomes interactable only when the delay and
    // the fade are over. Until then the returning buttons do not react.
    _canvasGroup->SetTakesPresses(true);
    _fade = Tween::To<&CanvasGroup::Alpha, &CanvasGroup::SetAlpha>(*_canvasGroup, 1, HUD_FADE_SECONDS)
                .After(HUD_FADE_IN_DELAY)
                .OnComplete(*this, [this] { _canvasGroup->SetInteractable(true); });
}
