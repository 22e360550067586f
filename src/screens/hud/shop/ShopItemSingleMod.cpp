/*
 * Sets up an entry for a product with exactly one modifier, and marks it as bought if that
 * modifier is active already.
 */
#include "screens/hud/shop/ShopItemSingleMod.h"

#include "economy/buffs/BuffModifierController.h"
#include "platform/object/Registration.h"
#include "screens/hud/shop/BundleUIModifier.h"

REGISTER(ShopItemSingleMod)

void ShopItemSingleMod::Setup(bool isInitialSetup) {
    ShopItemBase::Setup(isInitialSetup);
    if (_modifierTypes.size() == 1) SetupModifier(_modifierTypes.front(), isInitialSetup);
    // The base class has refreshed the button before, but SetupModifier() may have set
    // _isPurchased since then.
    RefreshPurchaseButton();
}

void ShopItemSingleMod::SetupModifier(EBuffModifierType modifier, bool isInitialSetup) {
    if (!_isPurchased && BuffModifierController::IsBuffModifierActive(modifier)) {
        _isPurchased = true;
        if (isInitialSetup && _hideWhenPurchased) {
            Hide();
        } else {
            ShowPurchasedMarker(true);
        }
    }
    if (_bundleUiModifier) _bundleUiModifier->Setup(modifier);
}
