/*
 * Shows a gift of gold and pays it when the player collects it, with no video or price involved.
 * The amount is one of the screen's fields and is not worked out here. Collecting closes the popup
 * and then pays; closing it pays nothing.
 */
#include "screens/overlays/adverts/ScreenOverlayApologeticFreeGold.h"

#include "economy/currency/CurrencyController.h"
#include "flow/GameController.h"
#include "gamedata/GameData.h"
#include "platform/object/Registration.h"
#include "platform/ui/Button.h"
#include "platform/ui/RichText.h"
#include "screens/overlays/OverlayParts.h"
#include "services/analytics/ProjectAnalyticsFacade.h"

REGISTER(ScreenOverlayApologeticFreeGold)

void ScreenOverlayApologeticFreeGold::OnShowScreen() {
    PopupScreen::OnShowScreen();
    OverlayParts::SetTextAndLayOut(_rewardText, OverlayParts::ShortestNumber(_rewardAmount));
}

void ScreenOverlayApologeticFreeGold::BtnOnCollect() {
    // A popup that is already complete ignores the press, so the code below does not pay from it.
    if (_isComplete) return;
    CloseScreen();
    // The popup closes even when this test stops the payment and its report.
    if (!GameController::_pGameData() || !CurrencyController::_pExists()) return;
    CurrencyController::_pInstance()->AddGoldFromUiPositionWithExplosionPfx(
        _rewardAmount, _btnCollect->Object().Position(), GameDefines::EAddCurrencyReason::FREE_GOLD);
    ProjectAnalyticsFacade::OnRewardAdRewarded(ProjectAnalyticsFacade::EAdPlacement::FREE_GOLD,
                                               ProjectAnalyticsFacade::EAdBoostType::NULL_, _rewardAmount);
}

void ScreenOverlayApologeticFreeGold::BtnOnClose() {
    if (!_isComplete) CloseScreen();
}
