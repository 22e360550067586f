/*
 * Offers the feeding frenzy modifier for a video or for gold. Showing the screen fills in the
 * café, the gold price and the modifier, and GiveReward starts the modifier's timer and reports
 * the reward. Both look the modifier up again through Modifier(), so no pointer to it is kept
 * between them.
 */
#include "screens/overlays/adverts/ScreenOverlayAdPlacementFoodFrenzy.h"

#include "cafe/CafeController.h"
#include "economy/buffs/BuffModifier.h"
#include "economy/buffs/BuffModifierController.h"
#include "flow/GameController.h"
#include "gamedata/BoostData.h"
#include "gamedata/CafeData.h"
#include "platform/object/Registration.h"

REGISTER(ScreenOverlayAdPlacementFoodFrenzy)

Ref<BuffModifier> ScreenOverlayAdPlacementFoodFrenzy::Modifier() {
    return BuffModifierController::GetModifier(GameDefines::EBuffModifierType::MOD_FEEDING_FRENZY);
}

void ScreenOverlayAdPlacementFoodFrenzy::OnShowScreen() {
    TimedBoostOffer::OnShowScreen();
    // Without a current café the texts are left alone, but the layout below still runs.
    if (GameController::_pCurrentCafeData()) {
        ShowCafe();
        if (const Ref<BoostData> data = GameController::_pBoostData())
            ShowGoldCost(data->_pFeedingFrenzySkipGoldCost(), _txtGoldAmount);
        if (const Ref<BuffModifier> modifier = Modifier()) ShowModifier(*modifier);
    }
    LayOut();
}

void ScreenOverlayAdPlacementFoodFrenzy::GiveReward(bool isFromWatchingAd) {
    // Leaving here skips the report as well as the timer.
    if (!CafeController::_pExists() || !GameController::_pBoostData()) return;
    if (const Ref<BuffModifier> modifier = Modifier()) StartTimer(*modifier);
    Report(isFromWatchingAd, ProjectAnalyticsFacade::EAdPlacement::FEEDING_FRENZY,
           ProjectAnalyticsFacade::EAdBoostType::DOUBLE, 0);
}
