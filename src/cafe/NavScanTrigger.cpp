#include "cafe/NavScanTrigger.h"

#include "flow/GameController.h"
#include "platform/object/Registration.h"

REGISTER(NavScanTrigger)

void NavScanTrigger::ScanNav() {
    if (GameController::_pInstance()) GameController::ScanNavWithDelay(0);
}
