#include "gamedata/FeatureController.h"

#include "flow/GameController.h"
#include "gamedata/GameData.h"

namespace {
bool IsSwitchedOn(bool (GameData::*flag)() const) {
    const Ref<GameData> gameData = GameController::_pGameData();
    return gameData && (*gameData.*flag)();
}
}  // namespace

bool FeatureController::IsFeatureHappiness() { return IsSwitchedOn(&GameData::_pUseHappinessSystem); }
bool FeatureController::IsFeatureMoneyBags() { return IsSwitchedOn(&GameData::_pUseMoneyBags); }
bool FeatureController::IsFeatureInstantMoney() { return IsSwitchedOn(&GameData::_pUseInstantMoney); }
