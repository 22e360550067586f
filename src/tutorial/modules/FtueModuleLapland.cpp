/*
 * Runs one of two scripts, depending on whether the map screen is showing: in the café it talks
 * and points at the map button, on the map it points at the seasonal café's marker and then at the
 * enter button. The static _isOnWayToMap links the two, as it outlives the module's scene. The
 * flags that OnStart ties to map events tell the second script when to go on.
 */
#include "tutorial/modules/FtueModuleLapland.h"

#include <string>

#include "cafe/CafeController.h"
#include "flow/TimedEventController.h"
#include "flow/map/CafeOnMap.h"
#include "flow/map/MapController.h"
#include "platform/ui/Button.h"
#include "platform/ui/UiRect.h"
#include "platform/world/Camera.h"
#include "screens/ScreenQueries.h"
#include "screens/hud/ScreenLayerMainHUD.h"
#include "screens/hud/map/ScreenMap.h"
#include "tutorial/FtueConditions.h"

bool FtueModuleLapland::CanStart() {
    // A player who opens the map without having been sent there by the first half does not get the
    // second.
    if (IsScreenShowing<ScreenMap>()) return _isOnWayToMap && !MapController::_pIsCovered() && IsSeason();
    if (!CanStartIn(GameDefines::ECafe::VARI_REREDAR)) return false;
    // A timed event named after this module holds the lesson back. While it is active the answer
    // is no; one that has run out but is still recorded is removed, and the lesson may start. It
    // may also start when there was no such event.
    const std::string delay = "DM" + EnumText(_pModuleType());
    if (TimedEventController::IsTimedEventActive(delay)) return false;
    if (TimedEventController::HasEventId(delay)) TimedEventController::RemoveEventTimer(delay);
    return true;
}

void FtueModuleLapland::OnStart() {
    // Cleared at the start of either half, so one trip to the map starts the second half once.
    // LeadToMap sets it again.
    _isOnWayToMap = false;
    SetFlagOn(*CafeOnMap::_OnCafePressed, _isCafePressed);
    SetFlagOn(*CafeOnMap::_OnCameraReachedCafe, _isCameraReachedCafe);
    SetFlagOn(*MapController::_OnCafeSceneLoad, _isCafeSceneLoad);
    FtueSeasonModule::OnStart();
}

Routine FtueModuleLapland::FtueStage() { return IsScreenShowing<ScreenMap>() ? LeadIntoSeasonalCafe() : LeadToMap(); }

Routine FtueModuleLapland::LeadToMap() {
    co_await WaitSeconds(PAUSE);
    _blockAdsAndBoosts = true;
    co_await WaitUntil(&FtueConditions::IsCafeScreenOnTop);

    ClosePanels();
    const Ref<Button> mapButton = ScreenLayerMainHUD::_pInstance()->_pMapButton();
    DisableHudExcept(mapButton);
    co_await Say(LOCALISED_LAPLAND1);
    co_await WaitSeconds(PAUSE);
    co_await Say(LOCALISED_LAPLAND2);

    // The button may be on the bottom panel.
    _hideBottomPanel = false;
    // Set before the pointing starts, because the tap on the button ends this scene and nothing
    // after it would run.
    _isOnWayToMap = true;
    Listen(*CafeController::_OnExitCafe, [this](GameDefines::ECafe) { CloseFtueScreen(); });
    // The condition is never true, so this half never reaches OnFinish and the lesson does not
    // count as done yet.
    co_await PointAt(mapButton, [] { return false; });
}

Routine FtueModuleLapland::LeadIntoSeasonalCafe() {
    MapController::PauseGlobeRotation(true);
    co_await PointUntil(&MarkerTarget, [this] { return _isCafePressed; });
    // The press only starts the camera's flight. The enter button is pointed at once the camera
    // has arrived.
    co_await WaitUntil([this] { return _isCameraReachedCafe; });
    co_await PointUntil([] { return TargetOf(*ScreenMap::_pInstance()->_pButtonEnterRect()); },
                        [this] { return _isCafeSceneLoad; });
    MapController::PauseGlobeRotation(false);
    OnFinish();
}

FtueModuleLapland::Target FtueModuleLapland::MarkerTarget() {
    Target target{.screen = ScreenMap::_pInstance()};
    // Converts twice: from the world to screen pixels through the main camera, then from pixels to
    // the canvas's world space, written straight into the target.
    const Vec2 pixels(Camera::Main()->ToScreen(MapController::_pLaplandCafePosition()));
    Facades<ScreenFacade>::Instance()->ScreenToCanvasWorldPoint(pixels, target.position);
    return target;
}
