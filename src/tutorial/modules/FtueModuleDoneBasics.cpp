/*
 * Waits for the café to be in view, shows one line, puts the camera back and finishes; it starts
 * only once HasDoneBasicFtue holds.
 */
#include "tutorial/modules/FtueModuleDoneBasics.h"

#include "tutorial/FtueConditions.h"
#include "tutorial/FtueController.h"

bool FtueModuleDoneBasics::CanStart() {
    return FtueConditions::IsFirstCafeReady() && FtueConditions::HasCafeScreens() &&
           FtueConditions::IsCafeScreenOnTop() && FtueController::HasDoneBasicFtue();
}

Routine FtueModuleDoneBasics::FtueStage() {
    co_await ReturnToCafe();
    co_await Say(LOCALISED_NODE_DONE_BASICS);
    ResetCamera();
    OnFinish();
}
