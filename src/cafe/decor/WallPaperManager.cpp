/*
 * Shows the wall panels when the chosen wallpaper has a material and hides them when it has none.
 * They start hidden in OnCreate; ApplyWallPaperMaterial then looks up the item, switches the
 * panels and dresses the renderers.
 */
#include "cafe/decor/WallPaperManager.h"

#include "cafe/CafeController.h"
#include "cafe/decor/WallPaperItem.h"
#include "economy/inventory/InventoryController.h"
#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"
#include "platform/world/ModelRenderer.h"

REGISTER(WallPaperManager)

void WallPaperManager::OnCreate() {
    Component::OnCreate();
    SetWallsActive(false);
}

void WallPaperManager::ApplyWallPaperMaterial() {
    const GameDefines::EInventoryItem chosen = CafeController::_pInstance()->_pWallPaperItem();
    _inventoryItem = InventoryController::GetInventoryItemDataFromAnyCafe(chosen).As<WallPaperItem>();
    if (!_inventoryItem) return;
    // A wallpaper without a material stands for bare walls: the panels go off and ApplyTo is
    // skipped, so the renderers keep what they had.
    const bool hasPaper = static_cast<bool>(_inventoryItem->_pMaterial());
    for (const Ref<ModelRenderer>& renderer : _wallRenderers) {
        if (!renderer) continue;
        SetWallsActive(hasPaper);
        if (hasPaper) _inventoryItem->ApplyTo(*renderer);
    }
}

void WallPaperManager::SetWallsActive(bool isActive) {
    for (const Ref<SceneObject>& wall : _wallObjs) {
        if (wall) wall->SetActive(isActive);
    }
}
