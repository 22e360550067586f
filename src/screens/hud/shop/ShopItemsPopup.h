#pragma once

#include <vector>

#include "screens/hud/shop/OfferPopup.h"

class ShopItemBase;

/// A popup with a short list of shop items.
class ShopItemsPopup : public OfferPopup {
public:
    void OnCreate() override;

protected:
    void OnShowScreen() override;

private:
    std::vector<Ref<ShopItemBase>> _shopItems;

    FIELDS(OfferPopup)
};
