/*
 * Gathers the shop items below the popup when it is created, and gives them an initial set-up
 * whenever it is shown.
 */
#include "screens/hud/shop/ShopItemsPopup.h"

#include "platform/object/Registration.h"
#include "screens/hud/shop/ShopItemBase.h"

REGISTER(ShopItemsPopup)

void ShopItemsPopup::OnCreate() {
    OfferPopup::OnCreate();
    _shopItems = Object().GetAllBelow<ShopItemBase>();
}

void ShopItemsPopup::OnShowScreen() {
    OfferPopup::OnShowScreen();
    for (const Ref<ShopItemBase>& item : _shopItems) item->Setup(true);
}
