#pragma once

#include "platform/base/PerRun.h"
#include "screens/overlays/adverts/TimedBoostOffer.h"

/// Offers a feeding frenzy: for a while the meals go faster.
class ScreenOverlayAdPlacementFoodFrenzy final : public TimedBoostOffer {
public:
    ScreenOverlayAdPlacementFoodFrenzy() : TimedBoostOffer("ScreenOverlayAdPlacementFoodFrenzy", "FeedingFrenzy") {}

    static Ref<ScreenOverlayAdPlacementFoodFrenzy> _pInstance() { return _instance; }

    void BtnOnGetGold() { BuyWithGold(GameDefines::EDeductCurrencyReason::FEEDING_FRENZY); }

    void OnCreate() override;

private:
    static Ref<BuffModifier> Modifier();

    void OnShowScreen() override;
    void GiveReward(bool isFromWatchingAd) override;

    static inline PerRun<Ref<ScreenOverlayAdPlacementFoodFrenzy>> _instance;

    FIELDS(TimedBoostOffer)
    HANDLERS(BtnOnGetGold)
};
