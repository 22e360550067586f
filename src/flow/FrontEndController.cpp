#include "flow/FrontEndController.h"

#include <algorithm>
#include <string>

#include "core/jobs/EnumUtils.h"
#include "flow/GameController.h"
#include "flow/map/MapController.h"
#include "gamedata/GameData.h"
#include "gamedata/GlobalDefines.h"
#include "persistence/SaveManager.h"
#include "platform/base/Log.h"
#include "platform/object/Registration.h"

using GameDefines::ECafe;

REGISTER(FrontEndController)

namespace {
ECafe LoadLastCafePlayed() {
    const auto saved = SaveManager::LoadField<std::string>(GlobalDefines::SK_CAFE_LAST_SESSION);
    ECafe cafe = ECafe::NULL_;
    TovixEngine::EnumUtils::ToEnum(saved, cafe);
    if (std::ranges::find(GlobalDefines::CAFES, cafe) != GlobalDefines::CAFES.end()) return cafe;
    Log::Warning("[FrontEndController] The saved café is unknown: " + saved);
    return ECafe::VARI_REREDAR;
}
}  // namespace

void FrontEndController::OnCreate() {
    Component::OnCreate();
    MapController::LoadCafeDataAndScene(ChooseCafe());
}

ECafe FrontEndController::ChooseCafe() const {
    if (!SaveManager::HasKey(GlobalDefines::SK_CAFE_LAST_SESSION)) return _firstPlayCafe;
    const ECafe cafe = LoadLastCafePlayed();
    if (cafe == ECafe::VARI_REREDAR || !GameController::_pGameData()->_pForceDedoDuzizir()) return cafe;
    GameController::_pInstance()->_pShowApologeticFreeGoldScreenWhenCan(true);
    return ECafe::VARI_REREDAR;
}
