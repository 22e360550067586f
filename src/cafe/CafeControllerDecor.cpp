#include "cafe/CafeController.h"
#include "cafe/SavedValues.h"
#include "cafe/decor/FloorManager.h"
#include "cafe/decor/WallPaperManager.h"
#include "cafe/tables/TableZone.h"
#include "cafe/tables/Tile.h"
#include "flow/GameController.h"
#include "gamedata/CafeData.h"
#include "gamedata/GlobalDefines.h"
#include "persistence/SaveManager.h"
#include "platform/world/Material.h"
#include "screens/ScreenQueries.h"
#include "screens/hud/ScreenLayerTopMain.h"
#include "services/lifecycle/OnApplicationPauseManager.h"

namespace {

std::string DecorKey(const char* suffix) { return EnumText(GameController::_pCurrentCafe()) + suffix; }

}  // namespace

void CafeController::LoadCustomisationItems() {
    _carpetItem = SavedValues::LoadItem(DecorKey(GlobalDefines::SK_CARPET_LEVEL), EInventoryItem::CARPET_BASIC);
    _floorItem = SavedValues::LoadItem(DecorKey(GlobalDefines::SK_FLOORING_LEVEL), EInventoryItem::FLOOR_BASIC);
    _wallPaperItem =
        SavedValues::LoadItem(DecorKey(GlobalDefines::SK_WALLPAPER_LEVEL), EInventoryItem::WALLPAPER_BASIC);
}

void CafeController::SaveCustomisationItems() const {
    SaveManager::SaveField(DecorKey(GlobalDefines::SK_CARPET_LEVEL), EnumText(_carpetItem));
    SaveManager::SaveField(DecorKey(GlobalDefines::SK_FLOORING_LEVEL), EnumText(_floorItem));
    SaveManager::SaveField(DecorKey(GlobalDefines::SK_WALLPAPER_LEVEL), EnumText(_wallPaperItem));
    OnApplicationPauseManager::RequestSave();
}

void CafeController::InitialiseWallPaper() {
    if (_wallUpgradeManager) _wallUpgradeManager->ApplyWallPaperMaterial();
}

void CafeController::InitialiseFloor() {
    if (_floorManager) _floorManager->ApplyFloorMaterial();
}

void CafeController::ApplyWallPaper(EInventoryItem item) {
    _wallPaperItem = item;
    InitialiseWallPaper();
    SaveCustomisationItems();
}

void CafeController::ApplyFloor(EInventoryItem item) {
    _floorItem = item;
    InitialiseFloor();
    SaveCustomisationItems();
}

void CafeController::ApplyCarpetToTableZones(EInventoryItem item) {
    _carpetItem = item;
    for (const Ref<TableZone>& zone : UnlockedZones()) zone->ApplyCarpetMaterial();
    SaveCustomisationItems();
}

void CafeController::SetAllTablesTo(EInventoryItem item) {
    for (const Ref<Tile>& tile : PurchasedTiles()) tile->AssignTablePrefab(item);
}

void CafeController::SaveCafeName(const std::string& name) const {
    SaveManager::SaveField(EnumText(_cafeData->_pCafe()) + GlobalDefines::SK_CAFE_NAME, name);
    OnApplicationPauseManager::RequestSave();
    if (IsScreenShowing<ScreenLayerTopMain>()) ScreenLayerTopMain::_pInstance()->SetCafeNameAndFlag();
}

void CafeController::RefreshWalls(bool isUpgraded) const {
    const auto paint = [](Ref<Material> wall, const WallAndTrimColour& colours) {
        if (!wall) return;
        wall->SetColour(SHADER_ID_WALL_COLOUR, colours._wallColour);
        wall->SetColour(SHADER_ID_TRIM_COLOUR, colours._trimColour);
    };
    paint(_wallsMiddle, isUpgraded ? _cafeData->_pMiddleColoursUpgrade() : _cafeData->_pMiddleColours());
    paint(_wallsLeft, isUpgraded ? _cafeData->_pLeftColoursUpgrade() : _cafeData->_pLeftColours());
    paint(_wallsRight, isUpgraded ? _cafeData->_pRightColoursUpgrade() : _cafeData->_pRightColours());
}
