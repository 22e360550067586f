/*
 * Makes a lesson depend on the number of guests served, and finishes it without teaching anything.
 * The decision lies in CanStart; the script only waits a frame and reports the end.
 */
#include "tutorial/modules/FtueModuleMenuPurchase.h"

#include "cafe/CafeController.h"
#include "screens/hud/ScreenLayerMainHUD.h"
#include "tutorial/FtueConditions.h"
#include "tutorial/FtueController.h"

void FtueModuleMenuPurchase::Initialise() {
    BlockCafe();
    _blockBarTap = _blockKitchenTap = _blockManagementTap = false;
}

bool FtueModuleMenuPurchase::CanStart() {
    if (!FtueConditions::IsFirstCafeReady() || !FtueConditions::HasCafeScreens()) return false;
    const Ref<FtueData> data = FtueController::_pFtueData();
    // The data is tested before its threshold is read. Reaching the number is enough: with 10
    // required, the tenth guest lets the lesson start.
    return ScreenLayerMainHUD::_pInstance()->_pMenuButton() && data &&
           CafeController::_pNumCustomersServed() >= data->_pMenuPurchaseCustomersRequired();
}

Routine FtueModuleMenuPurchase::FtueStage() {
    co_await NextFrame();
    OnFinish();
}
