/*
 * Hides this entry after the inherited set-up if either of two seasonal bundles has been bought or
 * has its timed event running.
 */
#include "screens/hud/shop/ShopItemBundleInventoryCustomisation.h"

#include "flow/TimedEventController.h"
#include "platform/object/Registration.h"
#include "services/purchasing/ProjectPurchaseFacade.h"

REGISTER(ShopItemBundleInventoryCustomisation)

void ShopItemBundleInventoryCustomisation::Setup(bool isInitialSetup) {
    ShopItemBundleInventory::Setup(isInitialSetup);
    for (const EPurchaseItemId seasonal : {EPurchaseItemId::BUNDLE_BLACK_FRIDAY_OFFER, EPurchaseItemId::BUNDLE_XMAS}) {
        // Applies to every set-up, not just the initial one, and whatever _hideWhenPurchased says.
        if (ProjectPurchaseFacade::HasPurchased(seasonal) ||
            TimedEventController::IsTimedEventActive(EnumText(seasonal)))
            Hide();
    }
}
