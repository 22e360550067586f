#include "tutorial/FtueConditions.h"

#include "cafe/CafeController.h"
#include "cafe/tables/Tile.h"
#include "flow/GameController.h"
#include "gamedata/FeatureController.h"
#include "platform/base/Log.h"
#include "screens/ScreenQueries.h"
#include "screens/hud/ScreenCafeRoot.h"
#include "screens/hud/ScreenLayerMainHUD.h"
#include "screens/hud/ScreenLayerTopMain.h"
#include "screens/hud/panels/ScreenOverlayAreas.h"
#include "tutorial/FtueController.h"

bool FtueConditions::IsFirstCafeReady() {
    return CafeController::_pExists() && CafeController::_pInstance()->_pIsInitialised() &&
           GameController::_pInstance() && GameController::_pCurrentCafe() == GameDefines::ECafe::VARI_REREDAR;
}

bool FtueConditions::HasCafeScreens() { return ScreenCafeRoot::_pInstance() && ScreenLayerMainHUD::_pInstance(); }

bool FtueConditions::IsCafeScreenOnTop() { return IsScreenOnTop<ScreenCafeRoot>(); }

bool FtueConditions::IsCafeInView() {
    return IsCafeScreenOnTop() && !ScreenCafeRoot::_pInstance()->_pIsShowingLoadingScreen();
}

bool FtueConditions::IsAreasOverlayIdle() {
    const Ref<ScreenOverlayAreas> areas = ScreenOverlayAreas::_pInstance();
    return areas && !areas->_pIsShowing() && !areas->_pIsPlayingAnimation();
}

Ref<Tile> FtueConditions::FindFtueTile() {
    for (const Ref<Tile>& tile : CafeController::_pInstance()->_pTiles()) {
        if (tile->_pIsFtueTile()) return tile;
    }
    Log::Error("Ftue Tile not found!");
    return {};
}

bool FtueConditions::CanTeachHappiness() {
    return IsCafeScreenOnTop() && IsFirstCafeReady() && ScreenLayerTopMain::_pInstance() && IsAreasOverlayIdle() &&
           FtueController::IsFtueModuleComplete(FtueModuleBase::EModuleType::UPGRADE_TABLE) &&
           FeatureController::IsFeatureHappiness();
}
