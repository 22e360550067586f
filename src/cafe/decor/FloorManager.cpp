/*
 * Looks up the chosen floor among the items of any café and lays it on the floor renderers. The
 * lookup comes first, so an item of another kind leaves renderers and trim untouched.
 */
#include "cafe/decor/FloorManager.h"

#include "cafe/CafeController.h"
#include "cafe/decor/FloorItem.h"
#include "economy/inventory/InventoryController.h"
#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"
#include "platform/world/ModelRenderer.h"

REGISTER(FloorManager)

void FloorManager::ApplyFloorMaterial() {
    const GameDefines::EInventoryItem chosen = CafeController::_pInstance()->_pFloorItem();
    _inventoryItem = InventoryController::GetInventoryItemDataFromAnyCafe(chosen).As<FloorItem>();
    if (!_inventoryItem) return;
    for (const Ref<ModelRenderer>& renderer : _floorRenderers) {
        if (renderer) _inventoryItem->ApplyTo(*renderer);
    }
    // Set both ways, so the trim comes back when the player returns to the basic floor.
    if (_basicFloorTrim) _basicFloorTrim->SetActive(chosen == GameDefines::EInventoryItem::FLOOR_BASIC);
}
