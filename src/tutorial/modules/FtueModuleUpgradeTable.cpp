/*
 * Finds the tutorial's tile and admits the lesson only while that tile has no upgrades and exactly
 * one table is bought; a second table makes it skip.
 */
#include "tutorial/modules/FtueModuleUpgradeTable.h"

#include "cafe/CafeController.h"
#include "cafe/tables/Tile.h"
#include "tutorial/FtueConditions.h"

bool FtueModuleUpgradeTable::CanStart() {
    if (!FtueConditions::IsFirstCafeReady()) return false;
    _tile = FtueConditions::FindFtueTile();
    if (!_tile) return false;
    const bool isAsBought = _tile->_pSeatLevel() == 0 && _tile->_pLevel() <= 0;
    if (!isAsBought || CafeController::NumOfTablesPurchased() != 1) return SkipAsNotNeeded();
    return FtueConditions::IsAreasOverlayIdle();
}
