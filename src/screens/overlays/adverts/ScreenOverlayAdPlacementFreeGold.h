#pragma once

#include "platform/base/PerRun.h"
#include "screens/overlays/adverts/ScreenOverlayAdPlacementBase.h"

/// Offers a little gold, for a video only.
class ScreenOverlayAdPlacementFreeGold final : public ScreenOverlayAdPlacementBase {
public:
    ScreenOverlayAdPlacementFreeGold() : ScreenOverlayAdPlacementBase("ScreenOverlayAdPlacementFreeGold", "FreeGold") {}

    static Ref<ScreenOverlayAdPlacementFreeGold> _pInstance() { return _instance; }

    void OnCreate() override;

private:
    void OnShowScreen() override;
    void GiveReward(bool isFromWatchingAd) override;

    static inline PerRun<Ref<ScreenOverlayAdPlacementFreeGold>> _instance;

    Ref<RichText> _txtRewardAmount;

    FIELDS(ScreenOverlayAdPlacementBase, _txtRewardAmount)
};
