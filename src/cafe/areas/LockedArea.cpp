/*
 * Answers a tap on a closed building by moving the camera to it and, after a short delay, opening
 * an overlay about its area type. The routine outlives the tap: it waits until the overlay has
 * closed and then releases the camera.
 */
#include "cafe/areas/LockedArea.h"

#include "cafe/CafeController.h"
#include "cafe/areas/WorldTaps.h"
#include "flow/camera/CameraController.h"
#include "platform/object/Registration.h"
#include "screens/ScreenQueries.h"
#include "screens/hud/panels/ScreenOverlayLockedArea.h"
#include "tutorial/FtueController.h"

REGISTER(LockedArea)

void LockedArea::OnPressed() {
    if (!CafeController::_pExists() || FtueController::_pIsFtueModuleActive()) return;
    if (WorldTaps::IsAreaPanelShowing() || !WorldTaps::DoesCameraAllow() || !WorldTaps::IsCafeScreenShowing()) return;
    CameraController::_pInstance()->FocusCameraOnArea(this);
    StartRoutine(ShowLockedAreaScreen());
}

Routine LockedArea::ShowLockedAreaScreen() {
    co_await WaitSeconds(REVEAL_DELAY);
    const Ref<ScreenOverlayLockedArea> screen = ScreenOverlayLockedArea::_pInstance();
    // A lesson that has begun meanwhile must not be covered.
    if (screen && !screen->_pIsShowing() && !FtueController::_pIsFtueModuleActive()) {
        screen->SetArea(_areaType);
        TryShowOverlay<ScreenOverlayLockedArea>();
    }
    // With no overlay up there is nothing to wait for, so the camera is still released.
    co_await WaitWhile(&IsScreenShowing<ScreenOverlayLockedArea>);
    if (const Ref<CameraController> camera = CameraController::_pInstance()) camera->UnFocusCamera();
}
