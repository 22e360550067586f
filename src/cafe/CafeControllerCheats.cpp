#include <algorithm>
#include <optional>

#include "cafe/CafeController.h"
#include "cafe/tables/Tile.h"
#include "economy/inventory/InventoryController.h"
#include "flow/GameController.h"
#include "gamedata/InventoryItemBase.h"

namespace {

constexpr int CHEAT_HIGHEST_SEAT_LEVEL = 5;
constexpr int CHEAT_STAFF_LEVEL = 4;

std::vector<GameDefines::EInventoryItem> OwnedItems(GameDefines::EInventoryType type) {
    std::vector<GameDefines::EInventoryItem> owned;
    if (const auto items = InventoryController::GetAllInventoryItemsOfType(type, GameController::_pCurrentCafe())) {
        for (const Ref<InventoryItemBase>& item : *items) owned.push_back(item->_pItemType());
    }
    return owned;
}

/// The first after the last, and after one that is not owned. None when nothing of the kind is owned.
std::optional<GameDefines::EInventoryItem> NextOwnedItem(GameDefines::EInventoryType type,
                                                         GameDefines::EInventoryItem current) {
    const auto owned = OwnedItems(type);
    if (owned.empty()) return std::nullopt;
    const auto found = std::ranges::find(owned, current);
    return found == owned.end() || found + 1 == owned.end() ? owned.front() : *(found + 1);
}

}  // namespace

void CafeController::BoostAllAreasToNextMegaUpgrade() {
    for (const Ref<CafeAreaBase>& area : {_areaKitchen, _areaBar, _areaManagement}) {
        if (area) area->BoostToNextMegaUpgrade();
    }
}

void CafeController::AddAllExtraStaff() {
    for (const Ref<CafeAreaBase>& area : {_areaKitchen, _areaBar, _areaManagement}) {
        if (area) area->ProcessAreaUpgrade(GameDefines::EAreaUpgradeType::EXTRA_STAFF, CHEAT_STAFF_LEVEL);
    }
}

void CafeController::UnlockNextTable() {
    const auto place = std::ranges::find_if_not(_tileList, &Tile::IsBought);
    if (place != _tileList.end()) (*place)->LevelUp();
}

void CafeController::UnlockChairs() {
    for (const Ref<Tile>& tile : PurchasedTiles()) {
        if (tile->_pSeatLevel() >= CHEAT_HIGHEST_SEAT_LEVEL) continue;
        tile->ProcessAreaUpgrade(GameDefines::EAreaUpgradeType::SEAT, tile->_pSeatLevel() + 1);
        return;
    }
}

void CafeController::AssignTables() {
    constexpr auto TABLE = GameDefines::EInventoryType::TABLE;
    const auto owned = OwnedItems(TABLE);
    if (owned.empty()) return;
    for (const Ref<Tile>& tile : PurchasedTiles()) {
        if (tile->_pCurrentTableItem() == owned.back()) continue;
        tile->AssignTablePrefab(*NextOwnedItem(TABLE, tile->_pCurrentTableItem()));
        return;
    }
}

void CafeController::CycleWallPaper() {
    if (const auto next = NextOwnedItem(GameDefines::EInventoryType::WALLPAPER, _wallPaperItem)) ApplyWallPaper(*next);
}

void CafeController::CycleFloor() {
    if (const auto next = NextOwnedItem(GameDefines::EInventoryType::FLOOR, _floorItem)) ApplyFloor(*next);
}

void CafeController::CycleCarpet() {
    if (const auto next = NextOwnedItem(GameDefines::EInventoryType::CARPET, _carpetItem))
        ApplyCarpetToTableZones(*next);
}
