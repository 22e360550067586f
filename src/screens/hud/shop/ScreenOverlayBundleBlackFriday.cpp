/*
 * Answers the two questions that SeasonalOfferPopup asks about an item, what it is and whether it
 * is owned, for the current café alone.
 */
#include "screens/hud/shop/ScreenOverlayBundleBlackFriday.h"

#include "economy/inventory/InventoryController.h"
#include "flow/GameController.h"
#include "gamedata/InventoryItemBase.h"
#include "platform/object/Registration.h"

REGISTER(ScreenOverlayBundleBlackFriday)

Ref<InventoryItemBase> ScreenOverlayBundleBlackFriday::GetItemData(GameDefines::EInventoryItem item) const {
    return InventoryController::GetInventoryItemData(item, GameController::_pCurrentCafe());
}

bool ScreenOverlayBundleBlackFriday::IsItemOwned(GameDefines::EInventoryItem item) const {
    const Ref<InventoryItemBase> data = GetItemData(item);
    // An item without data for this café counts as not owned, so it brings no extra gold.
    return data && InventoryController::IsItemInInventory(data, GameController::_pCurrentCafe());
}
