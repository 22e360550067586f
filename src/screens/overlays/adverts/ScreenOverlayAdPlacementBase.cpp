/*
 * Adds to AdvertPopup the two panels, the payment and a second way to the reward, for gold. A
 * watched video is paid through PayForVideo, a purchase through BuyWithGold, and both end in the
 * subclass's GiveReward, whose flag tells which way was taken. _costGold holds the price that the
 * look of the gold button, the check and the deduction share.
 */
#include "screens/overlays/adverts/ScreenOverlayAdPlacementBase.h"

#include <fmt/format.h>

#include <string>

#include "economy/currency/CurrencyController.h"
#include "flow/camera/CameraController.h"
#include "platform/object/Registration.h"
#include "platform/ui/Button.h"
#include "platform/ui/Image.h"
#include "platform/ui/UiRect.h"
#include "screens/Elements.h"
#include "screens/ScreenQueries.h"
#include "screens/overlays/OverlayParts.h"
#include "screens/overlays/adverts/ScreenOverlayAdPlacementFoodFrenzy.h"
#include "screens/overlays/adverts/ScreenOverlayAdPlacementFreeGold.h"
#include "screens/overlays/adverts/ScreenOverlayAdPlacementFreeMoney.h"
#include "screens/overlays/adverts/ScreenOverlayAdPlacementSpeedBoost.h"
#include "services/ads/ProjectAdFacade.h"
#include "ui/UIData.h"
#include "ui/haptics/HapticManager.h"

REGISTER(ScreenOverlayAdPlacementBase)

ScreenOverlayAdPlacementBase::ScreenOverlayAdPlacementBase(std::string_view className, std::string_view placement)
    : AdvertPopup(std::string(placement), fmt::format("[{}] BtnOnGetWatchAd: Failed to show ad", className)) {}

// Each kind has its own screen class, and a kind without a case here gets false.
bool ScreenOverlayAdPlacementBase::TryShowOffer(GameDefines::EBoostType type) {
    using enum GameDefines::EBoostType;
    switch (type) {
        case SPEED_BOOST:
            return TryShowOverlay<ScreenOverlayAdPlacementSpeedBoost>();
        case FREE_MONEY:
            return TryShowOverlay<ScreenOverlayAdPlacementFreeMoney>();
        case FREE_GOLD:
            return TryShowOverlay<ScreenOverlayAdPlacementFreeGold>();
        case FOOD_FRENZY:
            return TryShowOverlay<ScreenOverlayAdPlacementFoodFrenzy>();
        default:
            return false;
    }
}

// ---- showing

void ScreenOverlayAdPlacementBase::OnShowScreen() {
    AdvertPopup::OnShowScreen();
    // Comes after the base call, in which ShowPanel switches the panels, so the layout is built
    // from what is then active.
    RebuildLayout(_rectContentTextIcon);
    RebuildLayout(_rectTimeRemaining);
}

void ScreenOverlayAdPlacementBase::OnExitScreen() {
    AdvertPopup::OnExitScreen();
    _OnScreenClosed->Raise();
}

void ScreenOverlayAdPlacementBase::ShowPanel(bool isAdWatched) {
    Elements::SetActive(_mainPanel, !isAdWatched);
    Elements::SetActive(_adWatchedPanel, isAdWatched);
    // It would do nothing.
    Elements::SetActive(_closeButton, !isAdWatched);
}

void ScreenOverlayAdPlacementBase::RebuildLayout(const Ref<UiRect>& rect) {
    if (rect) rect->RebuildLayout();
}

// ---- buttons

void ScreenOverlayAdPlacementBase::BtnOnCollect() {
    CameraController::OnUIButtonPressed();
    Collect();
}

void ScreenOverlayAdPlacementBase::BtnOnClose() {
    CameraController::OnUIButtonPressed();
    if (!IsRewardWaiting()) OnClickCloseBtn();
}

void ScreenOverlayAdPlacementBase::PlayHapticAndAudio() {
    HapticManager::DoHaptic(eHapticType::SELECTION);
    PlaySound("INTERACT");
}

// ---- paying

void ScreenOverlayAdPlacementBase::PayForVideo() {
    GiveReward(true);
    // The event follows the payment, so listeners hear of it once GiveReward has run.
    _OnRewardClaimed->Raise(_type, _rewardAmount);
}

void ScreenOverlayAdPlacementBase::Report(bool isFromWatchingAd, ProjectAnalyticsFacade::EAdPlacement placement,
                                          ProjectAnalyticsFacade::EAdBoostType boostType, double amount) {
    // A reward that was not earned by a video counts as a skipped advert, and goes to the currency
    // controller without type or amount.
    if (isFromWatchingAd) {
        ProjectAnalyticsFacade::OnRewardAdRewarded(placement, boostType, amount);
    } else if (CurrencyController::_pExists()) {
        CurrencyController::_pInstance()->OnAdSkipped(placement);
    }
}

// ---- gold instead of a video

void ScreenOverlayAdPlacementBase::ShowGoldCost(double cost, const Ref<RichText>& label) {
    // The number itself is kept, since CanAffordGoldCost and BuyWithGold work with it and not with
    // the label's text.
    _costGold = cost;
    Elements::SetText(label, OverlayParts::ShortestNumber(cost));
}

bool ScreenOverlayAdPlacementBase::CanAffordGoldCost() const {
    return CurrencyController::_pExists() && CurrencyController::_pInstance()->HasGold(_costGold);
}

void ScreenOverlayAdPlacementBase::ShowGoldButton(const Ref<Button>& button, const Ref<Image>& coin) const {
    const bool isAffordable = CanAffordGoldCost();
    // The coin comes before the check for the button, so it is also updated in a template without
    // one.
    Elements::SetSprite(coin, UIData::GetCoinSprite(isAffordable));
    if (!button) return;
    Elements::SetSprite(button->Get<Image>(),
                        isAffordable ? UIData::GetButtonSpritePurchase() : UIData::GetButtonSpriteInactiveSolid());
}

void ScreenOverlayAdPlacementBase::BuyWithGold(GameDefines::EDeductCurrencyReason reason) {
    // Nothing can be bought while a video is under way or its reward waits, or one showing could
    // give the reward twice. The last test also makes sure that the controller exists, which the
    // next line relies on.
    if (_isComplete || IsRewardWaiting() || ProjectAdFacade::_pIsAdUnderWay() || !CanAffordGoldCost()) return;
    CurrencyController& purse = *CurrencyController::_pInstance();
    // The gold goes before the reward is given, and the analytics event is sent after both.
    purse.DeductGold(_costGold, reason, false);
    GiveReward(false);
    purse.SendDeductCurrencyAnalyticsEvent();
    CloseScreen();
}
