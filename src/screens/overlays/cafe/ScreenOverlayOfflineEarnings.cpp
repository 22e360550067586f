/*
 * Offers the money a café earned while the player was away, either plain or multiplied for
 * watching an advert. ShowAmounts stores the plain amount in _earningsRegular, from which the
 * payments are worked out, and OnUpdate refreshes it if the café's figure grows while the screen
 * is open. The main panel holds the plain claim and the offer; the other appears once the advert's
 * reward is due. An advert's result may arrive after the plain amount was collected, so each
 * showing shares that amount with its callback through _collectedPlain. Payments go through Pay,
 * and closing tells the café that the earnings are claimed.
 */
#include "screens/overlays/cafe/ScreenOverlayOfflineEarnings.h"

#include <fmt/format.h>

#include <cmath>
#include <memory>
#include <string>
#include <utility>

#include "cafe/CafeController.h"
#include "core/helpers/ReplaceAll.h"
#include "economy/buffs/BuffModifierController.h"
#include "economy/currency/CurrencyController.h"
#include "economy/currency/OfflineEarningsController.h"
#include "flow/GameController.h"
#include "flow/camera/CameraController.h"
#include "gamedata/CafeData.h"
#include "gamedata/GameData.h"
#include "gamedata/GlobalDefines.h"
#include "persistence/SaveManager.h"
#include "platform/animation/ClipPlayer.h"
#include "platform/base/Log.h"
#include "platform/input/Pointers.h"
#include "platform/io/NumberText.h"
#include "platform/object/Registration.h"
#include "platform/ui/Image.h"
#include "platform/ui/RichText.h"
#include "platform/ui/UiRect.h"
#include "screens/Elements.h"
#include "screens/ScreenQueries.h"
#include "screens/hud/shop/ScreenOverlayHireStaff.h"
#include "screens/overlays/OverlayParts.h"
#include "screens/overlays/adverts/UncollectedReward.h"
#include "services/analytics/ProjectAnalyticsFacade.h"
#include "ui/AmountTexts.h"
#include "ui/screens/ScreenInOutAnimation.h"
#include "ui/widgets/AdButton.h"

REGISTER(ScreenOverlayOfflineEarnings)

namespace {

/// In per cent: the smallest share of the cap that is given as a number.
constexpr double LEAST_SHOWN_SHARE = 0.1;

bool IsOfflineOverrideOn() {
    // The key is tested first, so a save without it counts as switched off and is not read.
    return SaveManager::HasKey(GlobalDefines::SK_OFFLINE_EARN_MAX) &&
           SaveManager::LoadField<bool>(GlobalDefines::SK_OFFLINE_EARN_MAX);
}

bool CanShowOfflineEarnings() {
    return GameController::_pCurrentCafeData() && GameController::_pGameData() && CafeController::_pExists();
}

void ReportBoostedEarnings(double amount) {
    ProjectAnalyticsFacade::OnRewardAdRewarded(ProjectAnalyticsFacade::EAdPlacement::OFFLINE_EARNINGS,
                                               ProjectAnalyticsFacade::EAdBoostType::NULL_, amount);
}

}  // namespace

void ScreenOverlayOfflineEarnings::OnCreate() {
    WithInstance::OnCreate();
    if (_adButton) _adButton->_OnPressed.Add<&ScreenOverlayOfflineEarnings::OnAdButton>(*this);
    _screenAnimation = Get<ScreenInOutAnimation>();
}

// ---- showing

void ScreenOverlayOfflineEarnings::OnShowScreen() {
    ScreenBaseProject::OnShowScreen();
    Pointers::NoteArrival();
    LockCamera();
    _isAdShowing = _isComplete = false;
    // Each showing gets a new number instead of a reset of the old one. A callback from an earlier
    // showing still holds its own and cannot mix up the two.
    _collectedPlain = std::make_shared<double>(0);
    if (_screenAnimation) _screenAnimation->AnimateIn();
    // Both are on while they are filled, so that their layouts are worked out.
    Elements::SetActive(_mainPanel, true);
    Elements::SetActive(_adWatchedPanel, true);
    if (_scaleTransform) _scaleTransform->Object().SetLocalScale(Vec3(1));
    if (CanShowOfflineEarnings()) {
        OverlayParts::ShowCafe(_txtRestaurant, _imgRestaurantFlag, _imgRestaurant);
        OverlayParts::ShowCafe(_txtRestaurant2, _imgRestaurant2Flag, _imgRestaurant2);
        ShowAmounts();
        ShowTimeAway();
    }
    // A reward that was remembered but not collected opens the screen directly on the boosted
    // panel. This comes last because both panels had to be on while the texts were laid out.
    ShowPanel(UncollectedReward::Find(AD_PLACEMENT).has_value());
    PlaySound("ADVISOR");
}

void ScreenOverlayOfflineEarnings::ShowAmounts() {
    const int multiplier = GameController::_pGameData()->_pOfflineEarningsAdMultiplier();
    _earningsRegular = CafeController::_pInstance()->_pOfflineEarnings();
    // With 1200 earned and a multiplier of 3, the offer is 3600.
    _earningsAd = _earningsRegular * multiplier;

    const std::string regular = MoneyText(_earningsRegular);
    const std::string boosted = MoneyText(_earningsAd);
    // The override changes only the plain amount and the offer in their wording here. What is paid
    // under it is worked out in Pay.
    const bool isOverridden = IsOfflineOverrideOn();
    Elements::SetText(_txtAdButtonAmount, fmt::format("{} x{}", Localise(LOCALISED_NODE_COLLECT), multiplier));
    OverlayParts::SetTextAndLayOut(_txtAmount, isOverridden ? "DEBUG" : regular);
    OverlayParts::SetTextAndLayOut(_txtAmount2Small, regular);
    OverlayParts::SetTextAndLayOut(_txtAmount2Big, boosted);
    OverlayParts::SetTextAndLayOut(_txtOffer, isOverridden ? "MAX" : boosted);
    Elements::SetText(_txtAdWatched,
                      ReplaceAll(Localise(LOCALISED_NODE_WATCH_AD_DESC), "{X}", fmt::format("x{}", multiplier)));
}

void ScreenOverlayOfflineEarnings::ShowTimeAway() {
    if (!_txtTime) return;
    const double cap = BuffModifierController::ApplyModifersToOfflineEarningsCap(
        GameController::_pGameData()->_pOfflineEarningsCapSeconds(), GameController::_pCurrentCafe());
    const std::string capText = fmt::format("{}{}", TimeSpan::FromSeconds(cap).Hours(), Localise(LOCALISED_NODE_HR));
    Elements::SetText(_txtHoursCap, capText);

    const double away = CafeController::_pInstance()->_pSecondsOfOfflineEarnings();
    // In per cent and at most 100. Taking the other branch when the time away reaches the cap also
    // keeps a cap of zero from being divided by.
    const double share = away < cap ? away / cap * 100 : 100;
    const bool isTiny = share < LEAST_SHOWN_SHARE;
    // Rounded to one decimal: 5000 of 7200 seconds is 69.44, times ten and rounded 694, shown as
    // 69.4. For 5 of 7200 seconds the share is about 0.07, which would round to 0.1, so it is
    // given as less than 0.1 instead.
    const std::string shareText = (isTiny ? Localise(LOCALISED_NODE_LESS_THAN) + " " : "") +
                                  DisplayLocale::Current().Percent(OverlayParts::ShortestNumber(
                                      isTiny ? LEAST_SHOWN_SHARE : std::nearbyint(share * 10) / 10));
    const std::string awayText = GlobalDefines::TimeSpanToFormattedString(TimeSpan::FromSeconds(std::trunc(away)));
    const std::string time =
        ReplaceAll(ReplaceAll(Localise(LOCALISED_NODE_OFFLINE_DURATION), "{X}", awayText), "{Y}", shareText + " ");
    // The cap is put in last, after {X} for the time away and {Y} for the share.
    _txtTime->SetText(ReplaceAll(time, "{T}", capText));
    // The image wants 0 to 1, not per cent, and gets the share before rounding.
    if (_imgShareOfCap) _imgShareOfCap->SetFillAmount(static_cast<float>(share / 100));
}

void ScreenOverlayOfflineEarnings::ShowPanel(bool isAdWatched) {
    Elements::SetActive(_mainPanel, !isAdWatched);
    Elements::SetActive(_adWatchedPanel, isAdWatched);
}

void ScreenOverlayOfflineEarnings::OnUpdate() {
    ScreenBaseProject::OnUpdate();
    OverlayParts::UpdateVideoShine(_buttonShine);
    // The player has been away again, with this screen open.
    if (!_isComplete && CanShowOfflineEarnings() &&
        CafeController::_pInstance()->_pOfflineEarnings() > _earningsRegular) {
        ShowAmounts();
        ShowTimeAway();
    }
}

// ---- paying

double ScreenOverlayOfflineEarnings::GiveReward(Ref<UiRect> start, int multiplier) {
    return Pay(start, _earningsRegular * multiplier);
}

// Returns what was really paid, which under the override differs from the amount passed in.
// Callers have to use this result for their reports and for _collectedPlain, not their own figure.
double ScreenOverlayOfflineEarnings::Pay(Ref<UiRect> start, double amount) {
    if (IsOfflineOverrideOn()) {
        amount = DebugOverrideOfflineEarnings();
        Log::Info("Override Offline Earning - MAX");
    }
    if (CurrencyController::_pExists()) {
        CurrencyController::_pInstance()->AddMoneyFromUiPositionWithExplosionPfx(
            amount, start->Object().Position(), GameDefines::EAddCurrencyReason::OFFLINE_EARNINGS);
    }
    PlaySound("CASH");
    return amount;
}

double ScreenOverlayOfflineEarnings::DebugOverrideOfflineEarnings() {
    // Switched off as it is used, so the override holds for one payment and the next is an
    // ordinary one.
    SaveManager::SaveField(GlobalDefines::SK_OFFLINE_EARN_MAX, false);
    // An idle income of 5, a cap of 7200 and a multiplier of 0.5 give 18000.
    return CurrencyController::GetCafeIdleIncome(GameController::_pCurrentCafe()) *
           OfflineEarningsController::_pInstance()->GetCurrentCafeOfflineEarningsCap() *
           GameController::_pGameData()->_pOfflineEarningsMultipiler();
}

void ScreenOverlayOfflineEarnings::OnBtnClaim() {
    // The amount paid is written to _collectedPlain before the screen closes, so that a reward
    // arriving later knows that only the difference is still owed.
    if (IsBusy()) return;
    PlaySound("INTERACT");
    CameraController::OnUIButtonPressed();
    *_collectedPlain = GiveReward(_cashRect, 1);
    CloseScreen();
}

void ScreenOverlayOfflineEarnings::OnBtnHire() {
    // Tested here as well, because OnBtnClaim returns silently when busy and the staff screen
    // would then open without a claim.
    if (IsBusy()) return;
    OnBtnClaim();
    TryShowOverlay<ScreenOverlayHireStaff>();
}

void ScreenOverlayOfflineEarnings::OnAdButton() {
    if (IsBusy()) return;
    PlaySound("INTERACT");
    CameraController::OnUIButtonPressed();
    // Set before the video is asked for. If the callback came at once, setting it afterwards would
    // leave the flag on for good.
    _isAdShowing = true;
    // The callback holds a copy of the shared pointer, so it reads the number of the showing in
    // which the advert began, even if OnShowScreen has since put a new one into _collectedPlain.
    OverlayParts::WatchVideo(AD_PLACEMENT, fmt::format("{}OnBtnAd: Failed to show ad", DEBUG_LOG_PREFIX),
                             Callback<bool>(*this, [this, collectedPlain = _collectedPlain](bool isRewarded) {
                                 _isAdShowing = false;
                                 if (isRewarded) OnRewarded(*collectedPlain);
                             }));
}

void ScreenOverlayOfflineEarnings::OnRewarded(double& collectedPlain) {
    // The plain amount was already paid, so only the rest is due: 100 collected with a multiplier
    // of 3 pays 200 more, 300 in all. The exchange sets the number to zero, so the same claim
    // cannot be topped up twice.
    if (const double collected = std::exchange(collectedPlain, 0); collected > 0) {
        const int multiplier = GameController::_pGameData()->_pOfflineEarningsAdMultiplier();
        ReportBoostedEarnings(Pay(_cash2Rect, collected * (multiplier - 1)));
    } else if (!_isComplete) {
        // Nothing is paid yet. The reward is noted first, so that it is found again by the next
        // showing if the player leaves before collecting; CloseScreen removes the note.
        UncollectedReward::Remember(AD_PLACEMENT);
        ShowPanel(true);
    }
}

void ScreenOverlayOfflineEarnings::OnBtnCollectBoosted() {
    if (IsBusy()) return;
    if (const Ref<GameData> data = GameController::_pGameData()) {
        // Pays the full multiple, since nothing plain was collected on this way, and reports the
        // sum that Pay returns.
        ReportBoostedEarnings(GiveReward(_cash2Rect, data->_pOfflineEarningsAdMultiplier()));
    }
    PlaySound("INTERACT");
    CameraController::OnUIButtonPressed();
    CloseScreen();
}

// Pays nothing itself but marks the earnings as claimed, so a caller has to pay before calling it.
void ScreenOverlayOfflineEarnings::CloseScreen() {
    _isComplete = true;
    UncollectedReward::Forget(AD_PLACEMENT);
    if (CafeController::_pExists()) CafeController::_pInstance()->OnOfflineEarningsClaimed();
    OverlayParts::FadeOutAndEnd(*this, _screenAnimation);
    PlaySound("INTERACT");
    LockCamera(false);
}
