/*
 * Declares a timed offer that adds to its base the lookup of one modifier, the filling of its
 * screen and the reason under which gold is spent.
 */
#pragma once

#include "core/singletons/WithInstance.h"
#include "screens/overlays/adverts/TimedBoostOffer.h"

/// Offers a feeding frenzy: for a while the meals go faster.
class ScreenOverlayAdPlacementFoodFrenzy final
    : public WithInstance<ScreenOverlayAdPlacementFoodFrenzy, TimedBoostOffer> {
public:
    ScreenOverlayAdPlacementFoodFrenzy() : WithInstance("ScreenOverlayAdPlacementFoodFrenzy", "FeedingFrenzy") {}

    void BtnOnGetGold() { BuyWithGold(GameDefines::EDeductCurrencyReason::FEEDING_FRENZY); }

private:
    // The result can be null, so both callers test it before they dereference it.
    static Ref<BuffModifier> Modifier();

    void OnShowScreen() override;
    void GiveReward(bool isFromWatchingAd) override;

    FIELDS(TimedBoostOffer)
    HANDLERS(BtnOnGetGold)
};
