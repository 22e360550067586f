/*
 * Lets the player start, hurry and collect research, and redraws itself from ResearchController in
 * each update instead of keeping a copy of the state. Buttons change the controller, and
 * UpdatePanels then picks the panel that fits. Gold and adverts both finish a research through
 * FinishResearch. _isComplete marks a screen that is on its way out: it stops the buttons and the
 * redrawing until OnShowScreen clears it. Collecting leads to ScreenOverlayNewMenuItem, which may
 * open this screen again for the next research.
 */
#include "screens/overlays/progression/ScreenOverlayResearch.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "economy/currency/CurrencyController.h"
#include "economy/inventory/ResearchController.h"
#include "flow/GameController.h"
#include "flow/camera/CameraController.h"
#include "gamedata/GameData.h"
#include "gamedata/GlobalDefines.h"
#include "gamedata/InventoryItemBase.h"
#include "platform/animation/ClipPlayer.h"
#include "platform/frame/Clock.h"
#include "platform/io/NumberText.h"
#include "platform/object/Registration.h"
#include "platform/ui/Button.h"
#include "platform/ui/RichText.h"
#include "platform/ui/Slider.h"
#include "screens/Elements.h"
#include "screens/ScreenQueries.h"
#include "screens/hud/shop/ScreenOverlayPremiumShop.h"
#include "screens/overlays/OverlayParts.h"
#include "screens/overlays/progression/ScreenOverlayNewMenuItem.h"
#include "services/analytics/ProjectAnalyticsFacade.h"
#include "services/notifications/PushNotificationsManager.h"
#include "tutorial/FtueController.h"
#include "ui/widgets/AdButton.h"

REGISTER(ScreenOverlayResearch)

namespace {

constexpr double SECONDS_PER_WAITING_DOT = 0.334;
constexpr int MOST_WAITING_DOTS = 3;

/// The dots that are still to come are there unseen, so that a centred text stands still.
std::string WaitingDots() {
    // The time within the current second gives one to three dots: 0.5 / 0.334 is 1.49, cut to 1,
    // so two dots show and one stays unseen. The step is slightly more than a third of a second,
    // so even 0.999 gives 2.99 and three dots. A fourth would make the count of unseen dots
    // negative.
    const int dots = 1 + static_cast<int>(std::fmod(Clock::Time(), 1.0) / SECONDS_PER_WAITING_DOT);
    return fmt::format("{}<#00000000>{}</color>", std::string(dots, '.'), std::string(MOST_WAITING_DOTS - dots, '.'));
}

std::string CountdownText(float seconds) {
    return GlobalDefines::TimeSpanToFormattedString(TimeSpan::FromSeconds(seconds));
}

std::string HoursAndMinutesText(float seconds) {
    return GlobalDefines::TimeSpanToFormattedStringStripped(TimeSpan::FromSeconds(seconds));
}

/// Another result would take the place of one that waits to be collected.
bool CanFinishResearch() {
    return ResearchController::_pExists() && !ResearchController::_pIsAllResearchComplete() &&
           ResearchController::_pInstance()->_pResearchState() != ResearchController::EResearchState::COMPLETE;
}

void FinishResearch() {
    // Asks again at the moment of the reward, because the research may have completed by itself
    // while an advert was running.
    if (CanFinishResearch()) ResearchController::_pInstance()->InstantResearch();
}

void ReportResearchAd(ProjectAnalyticsFacade::EAdPlacement placement) {
    ProjectAnalyticsFacade::OnRewardAdRewarded(placement, ProjectAnalyticsFacade::EAdBoostType::DOUBLE, 0);
}

void RewardFinishAd() {
    FinishResearch();
    ReportResearchAd(ProjectAnalyticsFacade::EAdPlacement::RESEARCH_INSTANT);
}

void RewardSpeedUpAd() {
    if (ResearchController::_pExists()) ResearchController::_pInstance()->ReduceRechargeTime();
    ReportResearchAd(ProjectAnalyticsFacade::EAdPlacement::RESEARCH_COOLDOWN);
}

}  // namespace

void ScreenOverlayResearch::OnCreate() {
    WithInstance::OnCreate();
    // The advert buttons report through their own event, so they are bound here and are not in the
    // HANDLERS list.
    if (_adButtonFinish) _adButtonFinish->_OnPressed.Add<&ScreenOverlayResearch::OnAdButtonFinish>(*this);
    if (_adButtonSpeedUp) _adButtonSpeedUp->_OnPressed.Add<&ScreenOverlayResearch::OnAdButtonSpeedUp>(*this);
}

// ---- showing

void ScreenOverlayResearch::OnShowScreen() {
    ScreenBaseProject::OnShowScreen();
    LockCamera();
    LiftTopBar();
    // Closing leaves _isComplete set. If it stayed so, the next showing would ignore its buttons
    // and never draw its panels.
    _isAdShowing = _isComplete = _isAnimPlaying = false;
    if (_animation) _animation->Play(ANIM_IN);
    if (_scaleTransform) _scaleTransform->SetLocalScale(Vec3(1));
    ShowPrices();
    UpdatePanels();
}

void ScreenOverlayResearch::ShowPrices() {
    const Ref<GameData> data = GameController::_pGameData();
    if (!data) return;
    // Both prices are kept until the next showing, so the amount on a button is the amount that
    // TryFinishForGold takes.
    _instantFinishGoldAmount = data->_pResearchInstantFinishGold();
    _instantResearchCost = data->_pRechargeTimeSkipGoldCost();
    Elements::SetText(_txtBtnSkipAd, Localise(LOCALISED_NODE_SPEED_UP) + " - " +
                                         HoursAndMinutesText(data->_pEnergyRechargeTimeSkipAd()));
    Elements::SetText(_txtBtnResearchTime, HoursAndMinutesText(data->_pResearchTime()));
    Elements::SetText(_txtInstantFinishGoldAmount, OverlayParts::ShortestNumber(_instantFinishGoldAmount));
}

void ScreenOverlayResearch::OnUpdate() {
    ScreenBaseProject::OnUpdate();
    // A reward that was claimed above this screen may have taken the last dish.
    if (!_isComplete && ResearchController::IsResearchOver()) CloseScreen();
    UpdatePanels();
    // While the research lesson runs, the advert buttons are made free. This is set in each
    // update, so it is also taken back when the lesson ends.
    const bool isLesson = FtueController::IsModuleRunning(FtueModuleBase::EModuleType::RESEARCH);
    for (const Ref<AdButton>& button : {_adButtonFinish, _adButtonSpeedUp}) {
        if (button) button->_pForceFreeForFtue(isLesson);
    }
}

void ScreenOverlayResearch::UpdatePanels() {
    // A closing screen keeps its last picture while it slides out, even if the research state
    // changes meanwhile.
    if (_isComplete || _topPanels.empty()) return;
    if (!ResearchController::_pExists() || !CurrencyController::_pExists() || !GameController::_pGameData()) return;
    const Ref<ResearchController> research = ResearchController::_pInstance();

    int energy = 0, maximum = 0;
    research->GetNumCurrentAndMaxEnergy(energy, maximum);
    Elements::SetText(_txtCount, fmt::format("{} / {}", energy, maximum));
    // Research takes no energy, so what is full stays full.
    Elements::SetActive(_energyTag, energy < maximum);

    const Panel panel = ChoosePanel();
    // The index is read as a Panel value, so the order of the list must match the enum.
    // OUT_OF_ENERGY is 3 and shows only the fourth object.
    for (int i = 0; i < std::ssize(_topPanels); ++i) Elements::SetActive(_topPanels[i], Panel{i} == panel);
    if (_sliderProgress)
        _sliderProgress->Object().SetActive(panel == Panel::RESEARCHING || panel == Panel::OUT_OF_ENERGY);

    // COMPLETE has no branch, because that panel has neither a price nor a time to refresh.
    if (panel == Panel::READY) {
        UpdateReadyPanel(energy < maximum);
    } else if (panel == Panel::RESEARCHING) {
        ShowProgress(LOCALISED_NODE_RESEARCH, research->GetRemainingResearchTime(),
                     research->GetRemainingResearchTimeNormalised());
    } else if (panel == Panel::OUT_OF_ENERGY) {
        ShowProgress(LOCALISED_NODE_FREE_RESEARCH, research->GetRemainingRechargeTime(),
                     research->GetRemainingRechargeTimeNormalised());
    }
}

// Callers must have checked that the ResearchController exists. The state goes before the energy:
// a research that completes while no energy is left still gives COMPLETE, so that it can be
// collected.
ScreenOverlayResearch::Panel ScreenOverlayResearch::ChoosePanel() {
    using EResearchState = ResearchController::EResearchState;
    const Ref<ResearchController> research = ResearchController::_pInstance();
    if (research->_pResearchState() == EResearchState::RESEARCHING) return Panel::RESEARCHING;
    if (research->_pResearchState() == EResearchState::COMPLETE) return Panel::COMPLETE;
    return research->_pCurrentNumResearches() == 0 ? Panel::OUT_OF_ENERGY : Panel::READY;
}

void ScreenOverlayResearch::UpdateReadyPanel(bool isRecharging) {
    // Gold cannot be spent here while a tutorial module is active.
    OverlayParts::SetGoldButtonUsable(_btnInstant, !FtueController::_pIsFtueModuleActive());
    Elements::SetText(_txtBtnInstantCost, DisplayLocale::Current().Number(_instantResearchCost));
    Elements::SetActive(_rechargeLine, isRecharging);
    if (!isRecharging) return;
    Elements::SetText(_txtRechargeTimer, CountdownText(ResearchController::_pInstance()->GetRemainingRechargeTime()));
}

void ScreenOverlayResearch::ShowProgress(const std::string& headerNode, float secondsLeft, float shareLeft) {
    Elements::SetText(_txtSliderHeader, Localise(headerNode) + WaitingDots());
    Elements::SetText(_txtSliderTimer, CountdownText(secondsLeft));
    // The controller gives the share that is left, while the bar shows the share that is done:
    // 0.25 left fills it to 0.75.
    if (_sliderProgress) _sliderProgress->SetValue(1 - shareLeft);
}

// ---- starting and collecting

void ScreenOverlayResearch::OnBtnResearch() {
    // The panel is chosen anew, since the one on view dates from the last update. The check for
    // the controller must come first, because ChoosePanel uses it unasked.
    if (_isComplete || !ResearchController::_pExists() || ChoosePanel() != Panel::READY) return;
    ResearchController::_pInstance()->StartResearch();
    PlaySound("INTERACT");
    // The first research started outside a tutorial leads to the question about notifications,
    // unless it has been shown before.
    if (!FtueController::_pIsFtueModuleActive() && !PushNotificationsManager::_pHasShownNotificationRequest()) {
        PushNotificationsManager::ShowLocalNotificationsScreen();
    }
}

void ScreenOverlayResearch::OnBtnComplete() {
    if (_isComplete || !ResearchController::_pExists()) return;
    Ref<InventoryItemBase> item;
    // The item is collected before its card is shown, so the player has it even if the overlay
    // cannot open. This screen closes in either case.
    if (ResearchController::_pInstance()->TryCollectResearchedItem(item)) {
        if (TryShowOverlay<ScreenOverlayNewMenuItem>()) ScreenOverlayNewMenuItem::_pInstance()->InitialiseCard(item);
        PlaySound("INTERACT");
    }
    CloseScreen();
}

// ---- hurrying

void ScreenOverlayResearch::OnBtnInstant() {
    // Sounds only on success, because the way to the shop goes through OnBtnClose, which plays the
    // same sound itself.
    if (TryFinishForGold(_instantResearchCost)) PlaySound("INTERACT");
}

void ScreenOverlayResearch::BtnOnBtnInstantResearchGold() { TryFinishForGold(_instantFinishGoldAmount); }

bool ScreenOverlayResearch::TryFinishForGold(double cost) {
    // Everything that could keep FinishResearch from working is tested before gold is taken, so
    // the player does not pay for nothing. A running advert blocks the purchase too, as it may
    // finish the same research.
    if (_isComplete || _isAdShowing || !CanFinishResearch() || !CurrencyController::_pExists()) return false;
    const Ref<CurrencyController> currency = CurrencyController::_pInstance();
    if (!currency->HasGold(cost)) {
        // This screen starts to close before the shop is opened, and the player has to come back
        // to try again.
        OnBtnClose();
        if (TryShowOverlay<ScreenOverlayPremiumShop>()) ScreenOverlayPremiumShop::_pInstance()->SnapToGoldBundles();
        return false;
    }
    currency->DeductGold(cost, GameDefines::EDeductCurrencyReason::RESEARCH_PURCHASE, false);
    FinishResearch();
    currency->SendDeductCurrencyAnalyticsEvent();
    return true;
}

void ScreenOverlayResearch::OnAdButtonFinish() {
    if (!AcceptAdPress()) return;
    // In a tutorial the research finishes at once, without a video and without an advert report.
    if (FtueController::_pIsFtueModuleActive()) {
        FinishResearch();
    } else {
        WatchAd("Research_Instant", &RewardFinishAd);
    }
}

void ScreenOverlayResearch::OnAdButtonSpeedUp() {
    if (AcceptAdPress()) WatchAd("Research_Cooldown", &RewardSpeedUpAd);
}

// Shared by both advert buttons. A second press during a video, or one on a closing screen, is
// dropped without a sound.
bool ScreenOverlayResearch::AcceptAdPress() const {
    if (_isAdShowing || _isComplete) return false;
    PlaySound("INTERACT");
    CameraController::OnUIButtonPressed();
    return true;
}

// The reward is a plain function that works on the controllers and needs nothing from this screen.
// A video that gives no reward closes the screen; after a reward it stays open and the next update
// shows the new state.
void ScreenOverlayResearch::WatchAd(const std::string& placement, void (*giveReward)()) {
    // Set before the video is asked for, so that the callback is what clears it, however soon it
    // comes.
    _isAdShowing = true;
    OverlayParts::WatchVideo(placement, fmt::format("{}OnBtnAd: Failed to show ad", DEBUG_LOG_PREFIX),
                             Callback<bool>(*this, [this, giveReward](bool isRewarded) {
                                 _isAdShowing = false;
                                 if (isRewarded) {
                                     giveReward();
                                 } else {
                                     CloseScreen();
                                 }
                             }));
}

// ---- closing

void ScreenOverlayResearch::OnBtnClose() {
    if (_isComplete) return;
    PlaySound("INTERACT");
    CameraController::OnUIButtonPressed();
    CloseScreen();
}

void ScreenOverlayResearch::CloseScreen() {
    // Set even when the lines below return early. _isAnimPlaying keeps a second call from starting
    // another slide.
    _isComplete = true;
    // An advert may end after the screen has gone.
    if (_isAnimPlaying || !_pIsShowing()) return;
    if (_animation) {
        StartRoutine(SlideOut());
    } else {
        EndFlow();
    }
    // The top bar and the camera are released without waiting for the slide to end.
    LiftTopBar(false);
    LockCamera(false);
}

Routine ScreenOverlayResearch::SlideOut() {
    // The flow ends only after the out clip has stopped, so the screen stays in place for the
    // whole slide. The caller has checked that _animation is there.
    _isAnimPlaying = true;
    _animation->Play(ANIM_OUT);
    co_await WaitWhile([this] { return _animation->IsPlaying(); });
    _isAnimPlaying = false;
    EndFlow();
}
