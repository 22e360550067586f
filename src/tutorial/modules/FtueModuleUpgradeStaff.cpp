/*
 * Offers the free EXTRA_STAFF step in the management panel. CanStart compares the tables bought
 * with a threshold from the tutorial data, and FtueStage then leads from speech to panel and back
 * to the normal camera.
 */
#include "tutorial/modules/FtueModuleUpgradeStaff.h"

#include "cafe/CafeController.h"
#include "cafe/areas/Management.h"
#include "tutorial/FtueConditions.h"
#include "tutorial/FtueController.h"

void FtueModuleUpgradeStaff::Initialise() {
    BlockCafe();
    _hideBottomPanel = true;
}

bool FtueModuleUpgradeStaff::CanStart() {
    if (!FtueConditions::IsFirstCafeReady() || !FtueConditions::HasCafeScreens() ||
        !FtueConditions::IsCafeScreenOnTop())
        return false;
    const Ref<FtueData> data = FtueController::_pFtueData();
    // Without data there is no threshold, so the lesson holds back. With a threshold of 4, three
    // tables refuse and four pass.
    if (!data || CafeController::NumOfTablesPurchased() < data->_pStaffUpgradeTablesRequired()) return false;
    const Ref<Management> management = Management::_pInstance();
    if (!management) return false;
    // A waiter level above 0 skips the lesson.
    return management->_pWaiterLevel() > 0 ? SkipAsNotNeeded() : FtueConditions::IsAreasOverlayIdle();
}

Routine FtueModuleUpgradeStaff::FtueStage() {
    co_await ReturnToCafe();
    co_await Say(LOCALISED_NODE_UPGRADE_STAFF);
    co_await MoveCameraToArea();
    co_await AskToOpenPanel();
    co_await GiveFreeStep(GameDefines::EAreaUpgradeType::EXTRA_STAFF);
    co_await AskToClosePanel();
    ResetCamera();
    OnFinish();
}
