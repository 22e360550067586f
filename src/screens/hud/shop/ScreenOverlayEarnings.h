#pragma once

#include "core/singletons/WithInstance.h"
#include "screens/hud/shop/ShopItemsPopup.h"

/// Offers the modifiers that raise every bill.
class ScreenOverlayEarnings final : public WithInstance<ScreenOverlayEarnings, ShopItemsPopup> {
    FIELDS(ShopItemsPopup)
};
