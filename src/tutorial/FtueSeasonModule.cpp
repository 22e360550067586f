/*
 * Gives the seasonal lessons their common set-up and start condition. CanStartIn first checks that
 * the controllers and screens exist, then reads their state, and answers false at the first check
 * that fails, so it can be asked while the café is still being set up.
 */
#include "tutorial/FtueSeasonModule.h"

#include "cafe/CafeController.h"
#include "flow/GameController.h"
#include "flow/TimedEventController.h"
#include "gamedata/GlobalDefines.h"
#include "screens/hud/ScreenLayerLaplandTab.h"
#include "screens/overlays/cafe/ScreenOverlayCafeMenu.h"
#include "tutorial/FtueConditions.h"

void FtueSeasonModule::Initialise() {
    BlockCafe();
    _hideBottomPanel = true;
    // From the second step on.
    _blockAdsAndBoosts = false;
}

bool FtueSeasonModule::IsSeason() {
    return TimedEventController::IsTimedEventActive(GlobalDefines::LAPLAND_CAFE_EVENT_ID);
}

bool FtueSeasonModule::CanStartIn(GameDefines::ECafe cafe) {
    if (!CafeController::_pExists() || !ScreenLayerLaplandTab::_pInstance()) return false;
    // Reads through the instance that the line above has found to exist.
    if (!CafeController::_pInstance()->_pIsInitialised() || GameController::_pCurrentCafe() != cafe) return false;
    if (CafeController::_pInstance()->_pTiles().empty() || !ScreenOverlayCafeMenu::_pInstance()) return false;
    return FtueConditions::IsAreasOverlayIdle() && FtueConditions::IsCafeInView() && IsSeason();
}
