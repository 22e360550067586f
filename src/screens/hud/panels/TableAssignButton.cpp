/*
 * Shows one table style and puts it on the current tile when pressed. Setup keeps the style and
 * the tile and marks whether the tile already wears that style. BtnOnPressed assigns it, has the
 * list rebuild its buttons, and then plays the feedback, reports to analytics and raises
 * _OnAssigned.
 */
#include "screens/hud/panels/TableAssignButton.h"

#include "cafe/CafeSound.h"
#include "cafe/tables/TableItem.h"
#include "cafe/tables/Tile.h"
#include "gamedata/GlobalDefines.h"
#include "platform/animation/ClipPlayer.h"
#include "platform/object/Registration.h"
#include "platform/ui/Button.h"
#include "platform/ui/Image.h"
#include "platform/ui/RichText.h"
#include "screens/Elements.h"
#include "screens/hud/panels/PanelParts.h"
#include "screens/hud/panels/ScreenOverlayAssignTable.h"
#include "services/analytics/ProjectAnalyticsFacade.h"
#include "ui/UIData.h"

REGISTER(TableAssignButton)

Ref<Button> TableAssignButton::_pButton() const { return Object().Get<Button>(); }

void TableAssignButton::Setup(Ref<TableItem> item) {
    _tableData = item;
    _tile = Panels::CurrentArea().As<Tile>();
    // Both fields are set before this check, so a reused button never keeps its former style or
    // tile, and a press does nothing if either is null.
    if (!_tile || !item) return;
    const Ref<TableItem> worn = _tile->_pTablePrefabData();
    // Styles are compared by item type, not by object. If the tile has no table data, no button is
    // marked as current.
    const bool isCurrent = worn && worn->_pItemType() == item->_pItemType();
    Elements::SetActive(_assignObj, isCurrent);
    Elements::SetActive(_tickObj, isCurrent);
    Elements::SetActive(_useObj, !isCurrent);
    Elements::SetSprite(_image, item->_pIcon());
    Elements::SetText(_name, item->GetLocalisedMenuItemName());
    if (_buttonImage) _buttonImage->SetColour(UIData::_pBtnBlue());
    if (_backgroundImg) _backgroundImg->SetColour(isCurrent ? _selectedSlotColour : _defaultSlotColour);
}

void TableAssignButton::BtnOnPressed() {
    if (!_tile || !_tableData) return;
    // Once the list is made anew, this button may stand for another style.
    const GameDefines::EInventoryItem style = _tableData->_pItemType();
    _tile->AssignTablePrefab(style);
    // The tile must have its new style before this call, since Setup reads it back to place the
    // tick.
    if (const Ref<ScreenOverlayAssignTable> list = ScreenOverlayAssignTable::_pInstance()) list->Refresh();
    Elements::Play(_animation);
    Panels::PlayPressSound();
    PlayCafeSound(GlobalDefines::AUDIOGROUP_SFX_POP);
    ProjectAnalyticsFacade::OnInventoryItemEquipped(style, ProjectAnalyticsFacade::ESource::TABLE_ASSIGN);
    _OnAssigned->Raise();
}
