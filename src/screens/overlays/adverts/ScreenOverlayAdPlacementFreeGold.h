/*
 * Declares the gold offer, which has no button handler of its own and adds one text to the base's
 * fields.
 */
#pragma once

#include "core/singletons/WithInstance.h"
#include "screens/overlays/adverts/ScreenOverlayAdPlacementBase.h"

/// Offers a little gold, for a video only.
class ScreenOverlayAdPlacementFreeGold final
    : public WithInstance<ScreenOverlayAdPlacementFreeGold, ScreenOverlayAdPlacementBase> {
public:
    ScreenOverlayAdPlacementFreeGold() : WithInstance("ScreenOverlayAdPlacementFreeGold", "FreeGold") {}

private:
    void OnShowScreen() override;
    void GiveReward(bool isFromWatchingAd) override;

    // OnShowScreen sets _rewardAmount only if this text is present.
    Ref<RichText> _txtRewardAmount;

    FIELDS(ScreenOverlayAdPlacementBase, _txtRewardAmount)
};
