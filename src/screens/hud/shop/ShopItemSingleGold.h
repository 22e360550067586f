#pragma once

#include "screens/hud/shop/ShopItemBase.h"

/// Sells a gold pack, as often as the player likes.
class ShopItemSingleGold final : public ShopItemBase {
public:
    void Setup(bool isInitialSetup) override;

private:
    Ref<RichText> _goldAmountText;
    Ref<UiRect> _amountRect;

    FIELDS(ShopItemBase, _goldAmountText, _amountRect)
};
