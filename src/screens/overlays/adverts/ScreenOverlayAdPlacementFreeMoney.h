#pragma once

#include "platform/base/PerRun.h"
#include "screens/overlays/adverts/ScreenOverlayAdPlacementBase.h"

/// Offers the money that the café would earn in a while without the player.
class ScreenOverlayAdPlacementFreeMoney final : public ScreenOverlayAdPlacementBase {
public:
    ScreenOverlayAdPlacementFreeMoney()
        : ScreenOverlayAdPlacementBase("ScreenOverlayAdPlacementFreeMoney", "FreeMoney") {}

    static Ref<ScreenOverlayAdPlacementFreeMoney> _pInstance() { return _instance; }

    void BtnOnGetGold() { BuyWithGold(GameDefines::EDeductCurrencyReason::FREE_MONEY); }

    void OnCreate() override;

private:
    void OnShowScreen() override;
    void ShowOffer();
    void RefreshGoldButton();
    void GiveReward(bool isFromWatchingAd) override;

    static inline PerRun<Ref<ScreenOverlayAdPlacementFreeMoney>> _instance;

    Ref<RichText> _txtRewardAmount, _txtGoldCost;
    Ref<Button> _btnBuy;
    Ref<Image> _imgCoin;

    FIELDS(ScreenOverlayAdPlacementBase, _txtRewardAmount, _txtGoldCost, _btnBuy, _imgCoin)
    HANDLERS(BtnOnGetGold)
};
