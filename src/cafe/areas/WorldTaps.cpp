/*
 * Answers the questions about camera, pointers and open screens that decide whether a tap on the
 * world counts. Each is worked out afresh, with no state kept here.
 */
#include "cafe/areas/WorldTaps.h"

#include "flow/camera/CameraController.h"
#include "platform/animation/ClipPlayer.h"
#include "platform/input/Pointers.h"
#include "screens/ScreenQueries.h"
#include "screens/hud/ScreenCafeRoot.h"
#include "screens/hud/panels/ScreenOverlayAreas.h"

bool WorldTaps::DoesCameraAllow() {
    const Ref<CameraController> camera = CameraController::_pInstance();
    // A missing camera counts as a no, and so does a pointer that has moved.
    return camera && !Pointers::HasMoved() && CameraController::_pCanTapTiles() && !camera->_pIsWorldSpaceUiBlocked();
}

bool WorldTaps::IsCameraPanning() {
    const Ref<CameraController> camera = CameraController::_pInstance();
    return camera && camera->_pCameraPanAnimation() && camera->_pCameraPanAnimation()->IsPlaying();
}

bool WorldTaps::IsCafeScreenShowing() { return IsScreenShowing<ScreenCafeRoot>(); }

bool WorldTaps::IsAreaPanelShowing() { return IsScreenShowing<ScreenOverlayAreas>(); }
