/*
 * Shows an amount of gold and pays it out from the collect button. OnShowScreen settles the amount
 * in _rewardAmount, and GiveReward later pays and reports that same figure, so the player gets
 * what the text promised.
 */
#include "screens/overlays/adverts/ScreenOverlayAdPlacementFreeGold.h"

#include "economy/currency/CurrencyController.h"
#include "flow/GameController.h"
#include "gamedata/BoostData.h"
#include "gamedata/GameData.h"
#include "platform/object/Registration.h"
#include "platform/ui/Button.h"
#include "platform/ui/RichText.h"
#include "ui/AmountTexts.h"

REGISTER(ScreenOverlayAdPlacementFreeGold)

void ScreenOverlayAdPlacementFreeGold::OnShowScreen() {
    if (const Ref<BoostData> data = GameController::_pBoostData(); data && _txtRewardAmount) {
        // An amount still uncollected goes before the configured one: with 3 left over and 5
        // configured, the offer is 3.
        _rewardAmount = UncollectedAmount().value_or(data->_pFreeGoldAmount());
        _txtRewardAmount->SetText(GoldText(_rewardAmount));
    }
    ScreenOverlayAdPlacementBase::OnShowScreen();
}

void ScreenOverlayAdPlacementFreeGold::GiveReward(bool isFromWatchingAd) {
    // Nothing is paid or reported unless both the game data and the currency controller are there.
    if (!GameController::_pGameData() || !CurrencyController::_pExists()) return;
    CurrencyController::_pInstance()->AddGoldFromUiPositionWithExplosionPfx(
        _rewardAmount, _btnCollect->Object().Position(), GameDefines::EAddCurrencyReason::FREE_GOLD);
    Report(isFromWatchingAd, ProjectAnalyticsFacade::EAdPlacement::FREE_GOLD,
           ProjectAnalyticsFacade::EAdBoostType::NULL_, _rewardAmount);
}
