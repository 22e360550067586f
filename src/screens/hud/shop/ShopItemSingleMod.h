#pragma once

#include "screens/hud/shop/ShopItemBase.h"

class BundleUIModifier;

/// Sells one modifier. It counts as bought wherever the player got that modifier from.
class ShopItemSingleMod final : public ShopItemBase {
public:
    void Setup(bool isInitialSetup) override;

private:
    void SetupModifier(EBuffModifierType modifier, bool isInitialSetup);

    Ref<BundleUIModifier> _bundleUiModifier;

    FIELDS(ShopItemBase, _bundleUiModifier)
};
