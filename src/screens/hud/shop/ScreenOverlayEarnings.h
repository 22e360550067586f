#pragma once

#include "platform/base/PerRun.h"
#include "screens/hud/shop/ShopItemsPopup.h"

/// Offers the modifiers that raise every bill.
class ScreenOverlayEarnings final : public ShopItemsPopup {
public:
    static Ref<ScreenOverlayEarnings> _pInstance() { return _instance; }

    void OnCreate() override;

private:
    static inline PerRun<Ref<ScreenOverlayEarnings>> _instance;

    FIELDS(ShopItemsPopup)
};
