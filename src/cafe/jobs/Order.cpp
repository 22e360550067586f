/*
 * Picks the station by the item's menu type and passes the cooked order back to it; an order
 * without an item counts as the bar's.
 */
#include "cafe/jobs/Order.h"

#include "cafe/kitchen/Bar.h"
#include "cafe/kitchen/Kitchen.h"
#include "gamedata/CafeMenuItem.h"

void Order::OnOrderCooked(Vec3 origin) {
    if (Kitchen::_pInstance() && Bar::_pInstance()) Station()->ProcessCookedOrder(shared_from_this(), origin);
}

Ref<KitchenBase> Order::Station() const {
    if (_item && _item->_pMenuType() == GameDefines::EMenuItemType::FOOD) return Kitchen::_pInstance();
    return Bar::_pInstance();
}
