/*
 * Declares the money offer, which extends the base with a gold button and the texts for the sum
 * and the price. OnCreate is public, while the steps of showing and rewarding stay private.
 */
#pragma once

#include "core/singletons/WithInstance.h"
#include "screens/overlays/adverts/ScreenOverlayAdPlacementBase.h"

/// Offers the money that the café would earn in a while without the player.
class ScreenOverlayAdPlacementFreeMoney final
    : public WithInstance<ScreenOverlayAdPlacementFreeMoney, ScreenOverlayAdPlacementBase> {
public:
    ScreenOverlayAdPlacementFreeMoney() : WithInstance("ScreenOverlayAdPlacementFreeMoney", "FreeMoney") {}

    void BtnOnGetGold() { BuyWithGold(GameDefines::EDeductCurrencyReason::FREE_MONEY); }

    void OnCreate() override;

private:
    void OnShowScreen() override;
    void ShowOffer();
    // Serves both OnShowScreen and the gold event, which is why it takes no arguments.
    void RefreshGoldButton();
    void GiveReward(bool isFromWatchingAd) override;

    Ref<RichText> _txtRewardAmount, _txtGoldCost;
    Ref<Button> _btnBuy;
    Ref<Image> _imgCoin;

    FIELDS(ScreenOverlayAdPlacementBase, _txtRewardAmount, _txtGoldCost, _btnBuy, _imgCoin)
    HANDLERS(BtnOnGetGold)
};
