/*
 * Teaches the player to calm one unhappy table, which CanStart picks and the later steps share
 * through _tileUnhappy. The script brings the camera to that table, says two lines and points at
 * its bubble until its guests are no longer actively unhappy. Guests can calm down during a wait,
 * so it asks again before each line and leaves through Cancel when there is nothing left to teach.
 */
#include "tutorial/modules/FtueModuleHappiness2.h"

#include "cafe/CafeController.h"
#include "cafe/tables/Tile.h"
#include "flow/GameController.h"
#include "flow/camera/CameraController.h"
#include "gamedata/GameData.h"
#include "screens/hud/ScreenCafeRoot.h"
#include "tutorial/FtueConditions.h"
#include "tutorial/FtueController.h"

void FtueModuleHappiness2::Initialise() {
    BlockCafe();
    // Set after BlockCafe, so that these two values are the ones that remain.
    _blockAllPopupTaps = false;
    _blockPopupFill = true;
}

bool FtueModuleHappiness2::CanStart() {
    if (!FtueConditions::CanTeachHappiness()) return false;
    _tileUnhappy = CafeController::_pInstance()->FindTileWithActivelyUnhappyCustomers();
    return static_cast<bool>(_tileUnhappy);
}

void FtueModuleHappiness2::OnStart() {
    if (!_tileUnhappy) return OnFinish();
    FtueScriptedModule::OnStart();
}

void FtueModuleHappiness2::OnFinish() {
    EnableHud();
    ResetZoom();
    FtueScriptedModule::OnFinish();
}

// Restores the HUD and the zoom as OnFinish does, but reports a cancel to the controller instead
// of running the base class's finish.
void FtueModuleHappiness2::Cancel() {
    EnableHud();
    ResetZoom();
    CleanUp();
    FtueController::_pInstance()->OnModuleCancel();
}

Routine FtueModuleHappiness2::FtueStage() {
    DisableHudExcept();
    co_await ReturnToCafe();
    if (!IsStillUnhappy()) co_return Cancel();
    MoveCamera(GetTileCameraPosition());
    // From the usual distance nobody could tell which table the manager means.
    ZoomTo(FtueController::_pFtueData()->GetTileCameraData()._cameraFov);
    co_await WaitSeconds(SHORT_PAUSE);

    if (!IsStillUnhappy()) co_return Cancel();
    co_await Say(LOCALISED_NODE_1);
    co_await WaitSeconds(PAUSE);

    if (!IsStillUnhappy()) co_return Cancel();
    co_await Say(LOCALISED_NODE_2);

    // Only the table itself is checked here. Guests who calmed down during the second line already
    // meet the condition below, so the lesson then ends through OnFinish and not through Cancel.
    if (!_tileUnhappy) co_return Cancel();
    co_await PointUntil(
        [this] {
            return Target{_tileUnhappy->_pTapEmojiPosUI(), ScreenCafeRoot::_pInstance()};
        },
        [this] { return !IsStillUnhappy(); });
    OnFinish();
}

bool FtueModuleHappiness2::IsStillUnhappy() const {
    return _tileUnhappy && _tileUnhappy->HasActivelyUnhappyCustomers();
}

Vec3 FtueModuleHappiness2::GetTileCameraPosition() const {
    const Vec3 table = _tileUnhappy->_pTapPosition();
    // Takes x and z from the table and keeps the rig's height. A table at (10, 0, 4) with the rig
    // at height 20 gives (10, 20, 4), or (17, 20, 4) with the angled camera.
    const Vec3 position(table.x, CameraController::_pInstance()->_pCameraRigPosition().y, table.z);
    return GameController::_pGameData()->_pUseAngledPerspectiveLargeCafe() ? position + ANGLED_TABLE_OFFSET : position;
}
