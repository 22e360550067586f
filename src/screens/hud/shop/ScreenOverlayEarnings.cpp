#include "screens/hud/shop/ScreenOverlayEarnings.h"

#include "platform/object/Registration.h"

REGISTER(ScreenOverlayEarnings)

void ScreenOverlayEarnings::OnCreate() {
    ShopItemsPopup::OnCreate();
    if (!_pInstance()) _instance = this;
}
