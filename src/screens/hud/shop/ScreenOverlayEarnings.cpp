/*
 * Registers the earnings popup, which adds no behaviour to ShopItemsPopup.
 */
#include "screens/hud/shop/ScreenOverlayEarnings.h"

#include "platform/object/Registration.h"

REGISTER(ScreenOverlayEarnings)
