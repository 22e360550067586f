#include "flow/CafeSceneBridge.h"

#include <algorithm>

#include "flow/GameController.h"
#include "gamedata/GameData.h"
#include "platform/object/Registration.h"

REGISTER(CafeSceneBridge)

std::optional<std::string> CafeSceneBridge::GetSceneName(GameDefines::ECafe cafe) const {
    const Ref<GameData> gameData = GameController::_pGameData();
    if (cafe == GameDefines::ECafe::VARI_REREDAR && gameData && gameData->_pUseLargeCafe()) return LARGE_CAFE_SCENE;
    const auto row = std::ranges::find(_sceneData, cafe, &SceneLoadData::_cafe);
    if (row == _sceneData.end()) return {};
    return row->_sceneName;
}
