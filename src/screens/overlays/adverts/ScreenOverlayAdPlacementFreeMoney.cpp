/*
 * Offers a sum of money worked out from the current café's idle income, for a video or for gold.
 * ShowOffer settles _rewardAmount when the screen is shown, and GiveReward pays and reports that
 * same figure. The gold button is refreshed on showing and again through the gold event, so that
 * it follows the player's balance.
 */
#include "screens/overlays/adverts/ScreenOverlayAdPlacementFreeMoney.h"

#include "cafe/CafeController.h"
#include "economy/currency/CurrencyController.h"
#include "economy/currency/OfflineEarningsController.h"
#include "flow/GameController.h"
#include "gamedata/BoostData.h"
#include "gamedata/CafeData.h"
#include "platform/object/Registration.h"
#include "platform/ui/Button.h"
#include "platform/ui/Image.h"
#include "platform/ui/RichText.h"
#include "ui/AmountTexts.h"

REGISTER(ScreenOverlayAdPlacementFreeMoney)

void ScreenOverlayAdPlacementFreeMoney::OnCreate() {
    WithInstance::OnCreate();
    CurrencyController::_OnGoldValueChanged->Add<&ScreenOverlayAdPlacementFreeMoney::RefreshGoldButton>(*this);
}

void ScreenOverlayAdPlacementFreeMoney::OnShowScreen() {
    // Without a café the base's OnShowScreen is not run either.
    if (!CafeController::_pExists() || !GameController::_pCurrentCafeData()) return;
    ShowOffer();
    RefreshGoldButton();
    ScreenOverlayAdPlacementBase::OnShowScreen();
}

void ScreenOverlayAdPlacementFreeMoney::ShowOffer() {
    const Ref<BoostData> data = GameController::_pBoostData();
    if (!_txtRewardAmount || !data) return;
    ShowGoldCost(data->_pFreeMoneySkipGoldCost(), _txtGoldCost);
    // The gold price is already shown by now; _rewardAmount keeps its earlier value.
    if (!OfflineEarningsController::_pInstance()) return;
    const double idleIncome = CurrencyController::GetCafeIdleIncome(GameController::_pCurrentCafe());
    // An uncollected amount goes first. Otherwise an idle income of 5 over 600 seconds offers
    // 3000.
    _rewardAmount = UncollectedAmount().value_or(idleIncome * data->_pFreeMoneyIdleSecs());
    _txtRewardAmount->SetText(MoneyText(_rewardAmount));
}

void ScreenOverlayAdPlacementFreeMoney::RefreshGoldButton() {
    // The gold event can call this too, so it checks for itself what it needs.
    if (!CurrencyController::_pExists() || !_btnBuy || !_imgCoin) return;
    ShowGoldButton(_btnBuy, _imgCoin);
    _btnBuy->SetInteractable(CanAffordGoldCost());
}

void ScreenOverlayAdPlacementFreeMoney::GiveReward(bool isFromWatchingAd) {
    if (!CurrencyController::_pExists() || !_btnCollect || !_btnBuy) return;
    // The money flies out of the button that was pressed: the collect button for a video, the buy
    // button for gold.
    const Ref<Button> pressed = isFromWatchingAd ? _btnCollect : _btnBuy;
    CurrencyController::_pInstance()->AddMoneyFromUiPositionWithExplosionPfx(
        _rewardAmount, pressed->Object().Position(), GameDefines::EAddCurrencyReason::FREE_MONEY);
    PlaySound("CASH");
    Report(isFromWatchingAd, ProjectAnalyticsFacade::EAdPlacement::FREE_MONEY,
           ProjectAnalyticsFacade::EAdBoostType::NULL_, _rewardAmount);
}
