#include "tutorial/FtueData.h"

#include "flow/CafeSceneBridge.h"
#include "flow/GameController.h"
#include "gamedata/GameData.h"
#include "platform/object/Registration.h"

REGISTER(FtueData)

bool FtueData::IsLargeCafe() {
    const Ref<CafeSceneBridge> scenes = GameController::_pCafeSceneBridge();
    return scenes && scenes->GetSceneName(GameDefines::ECafe::VARI_REREDAR) == "VARI_REREDAR_Large";
}

FtueData::CameraData FtueData::Choose(CameraData small, CameraData large, CameraData perspective,
                                      CameraData orthographic) {
    if (!IsLargeCafe()) return small;
    const GameData& data = *GameController::_pGameData();
    if (data._pUseAngledPerspectiveLargeCafe()) return perspective;
    return data._pUseOrthographicCamera() ? orthographic : large;
}

FtueData::CameraData FtueData::GetTileCameraData() const {
    return Choose(_smallTile, _largeTile, _largeTilePerspective, _largeTileOrthographic);
}

FtueData::CameraData FtueData::GetAttractCameraData() const {
    return Choose(_smallAttract, _largeAttract, _largeAttractPerspective, _largeAttractOrthographic);
}

FtueData::CameraData FtueData::GetFrontOfHouseCameraData() const {
    return Choose(_smallFrontOfHouse, _largeFrontOfHouse, _largeFrontOfHousePerspective,
                  _largeFrontOfHouseOrthographic);
}

FtueData::CameraData FtueData::GetKitchenCameraData() const {
    return Choose(_smallKitchen, _largeKitchen, _largeKitchenPerspective, _largeKitchenOrthographic);
}

FtueData::CameraData FtueData::GetBarCameraData() const {
    return Choose(_smallBar, _largeBar, _largeBarPerspective, _largeBarOrthographic);
}

FtueData::CameraData FtueData::GetManagementCameraData() const {
    return Choose(_smallManagement, _largeManagement, _largeManagementPerspective, _largeManagementOrthographic);
}
