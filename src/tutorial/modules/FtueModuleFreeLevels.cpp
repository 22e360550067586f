/*
 * Runs one script for several area types: it makes the area free, points at its upgrade button
 * until the level reaches LAST_FREE_LEVEL, and then ends the free upgrades. _areaType picks the
 * button, the tile flags and the way the camera returns, while derived lessons supply the type and
 * the manager's line.
 */
#include "tutorial/modules/FtueModuleFreeLevels.h"

#include "cafe/CafeController.h"
#include "cafe/areas/CafeAreaBase.h"
#include "platform/ui/Button.h"
#include "screens/hud/panels/ScreenOverlayAreas.h"
#include "tutorial/FtueConditions.h"
#include "tutorial/FtueController.h"

void FtueModuleFreeLevels::Initialise() {
    BlockCafe();
    _hideBottomPanel = true;
    _blockTileTapsExceptFtue = _hideTilesExceptFtue = _areaType == EAreaType::TABLE;
}

bool FtueModuleFreeLevels::CanStartAtWorkArea() {
    if (!FtueConditions::IsFirstCafeReady() || !FtueConditions::HasCafeScreens()) return false;
    const int tables = CafeController::NumOfTablesPurchased();
    if (tables < 1 || !Area()) return false;
    // Comes before the table count is compared, so an area that already has a level is skipped
    // even when the tables are fewer than the lesson requires.
    if (Area()->_pLevel() > 0) return SkipAsNotNeeded();
    const Ref<FtueData> data = FtueController::_pFtueData();
    return FtueConditions::IsAreasOverlayIdle() && data && tables >= data->_pBarKitchenTablePurchasesRequired();
}

Routine FtueModuleFreeLevels::FtueStage() {
    const bool isTable = _areaType == EAreaType::TABLE;
    co_await ReturnToCafe();
    if (isTable) co_await WaitSeconds(PAUSE);
    SetAreaFree(true);
    co_await Say(_managerNode);
    co_await MoveCameraToArea();
    co_await AskToOpenPanel();
    co_await GiveFreeLevels();
    co_await AskToClosePanel();
    isTable ? ResetZoom() : ResetCamera();
    co_await WaitSeconds(CAMERA_SECONDS);
    OnFinish();
}

Routine FtueModuleFreeLevels::GiveFreeLevels() {
    const Ref<Button> button = UpgradeButton();
    const Ref<CafeAreaBase> area = Area();
    co_await WaitForPanel(button);
    // From level 0, at one level a press, this takes nine presses. It also ends if the button goes
    // away, and the area stops being free in both cases.
    co_await PointOnlyAt(button, [area] { return area->_pLevel() >= LAST_FREE_LEVEL; });
    SetAreaFree(false);
}

Ref<Button> FtueModuleFreeLevels::UpgradeButton() const {
    switch (_areaType) {
        case EAreaType::KITCHEN:
            return Panel()._pKitchenUpgradeButton();
        case EAreaType::BAR:
            return Panel()._pBarUpgradeButton();
        case EAreaType::MANAGEMENT:
            return Panel()._pManagerUpgradeButton();
        default:
            return Panel()._pTableUpgradeButton();
    }
}
