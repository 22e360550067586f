/*
 * Fills a list with one pooled button for each table style that the inventory returns for the
 * current café. Showing the screen takes the current area as the tile, puts its name in the header
 * and calls Refresh, which sets up each button with its style. A press is handled by the button
 * itself, which assigns the style and calls Refresh here again, so the list is rebuilt while that
 * press is still running.
 */
#include "screens/hud/panels/ScreenOverlayAssignTable.h"

#include <utility>

#include "cafe/tables/TableItem.h"
#include "cafe/tables/Tile.h"
#include "core/pools/ObjectPoolProject.h"
#include "economy/inventory/InventoryController.h"
#include "flow/GameController.h"
#include "platform/object/Registration.h"
#include "platform/ui/Button.h"
#include "platform/ui/RichText.h"
#include "platform/ui/ScrollView.h"
#include "platform/ui/UiRect.h"
#include "screens/Elements.h"
#include "screens/hud/panels/PanelParts.h"
#include "screens/hud/panels/ScreenOverlayAreas.h"
#include "screens/hud/panels/TableAssignButton.h"
#include "tutorial/FtueController.h"

REGISTER(ScreenOverlayAssignTable)

void ScreenOverlayAssignTable::OnShowScreen() {
    ScreenBaseProject::OnShowScreen();
    LockCamera();
    _tile = Panels::CurrentArea().As<Tile>();
    // If the current area is not a tile, the header, the list and the scroll position stay as they
    // were.
    if (!_tile) return;
    Elements::SetText(_headerText, _tile->_pName());
    Refresh();
    // A lesson points at the last style, which must be in sight.
    if (_scrollView) _scrollView->SetNormalisedPosition({0, FtueController::_pIsFtueModuleActive() ? 0 : 1});
}

void ScreenOverlayAssignTable::Refresh() {
    // The exchange empties _items before the first button goes back, so the list is already empty
    // if the inventory gives no styles below.
    for (const Ref<SceneObject>& item : std::exchange(_items, {}))
        ObjectPoolProject::ReturnObjectToPool(ePooledObjects::TABLE_ASSIGN_BUTTON, item);

    const auto styles = InventoryController::GetAllInventoryItemsOfType(GameDefines::EInventoryType::TABLE,
                                                                        GameController::_pCurrentCafe());
    if (!styles) return;
    for (const Ref<InventoryItemBase>& style : *styles) {
        const Ref<SceneObject> item = ObjectPoolProject::GetObjectFromPool(ePooledObjects::TABLE_ASSIGN_BUTTON);
        if (!item) continue;
        // A pooled object may still carry the scale and place of its last use, so both are set
        // again under the new parent.
        item->SetParent(&_content->Object(), SceneObject::Keep::LOCAL_TRANSFORM);
        item->SetLocalScale(Vec3(1));
        item->SetPosition(_content->Object().Position());
        _items.push_back(item);
        if (const Ref<TableAssignButton> button = item->Get<TableAssignButton>()) button->Setup(style.As<TableItem>());
    }
}

Ref<TableAssignButton> ScreenOverlayAssignTable::GetFtueMenuAssignButton() const {
    // Calling back() on an empty vector is undefined, so an empty list gives a null reference
    // instead.
    return _items.empty() ? Ref<TableAssignButton>() : _items.back()->Get<TableAssignButton>();
}

void ScreenOverlayAssignTable::BtnOnClose() {
    Panels::PlayPressSound();
    EndFlow();
}

void ScreenOverlayAssignTable::BtnOnCloseScreenOverlayArea() {
    EndFlow();
    if (const Ref<ScreenOverlayAreas> areas = ScreenOverlayAreas::_pInstance()) areas->ClosePanel();
}
