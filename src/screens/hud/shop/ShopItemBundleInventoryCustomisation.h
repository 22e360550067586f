#pragma once

#include "screens/hud/shop/ShopItemBundleInventory.h"

/// The bundle of decor that is always for sale. It gives way to a seasonal one that runs or was bought.
class ShopItemBundleInventoryCustomisation final : public ShopItemBundleInventory {
public:
    void Setup(bool isInitialSetup) override;

    FIELDS(ShopItemBundleInventory)
};
