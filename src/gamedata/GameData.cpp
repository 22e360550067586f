#include "gamedata/GameData.h"

#include <algorithm>

#include "gamedata/GlobalDefines.h"
#include "platform/object/Registration.h"
#include "tutorial/FtueController.h"

REGISTER(GameData)

namespace {
constexpr int NO_SUCH_LEVEL = -1;

double StoreRoomValue(const std::vector<StoreRoomUpgrade>& levels, int level, float StoreRoomUpgrade::*value) {
    level = std::max(level, 0);
    return level < std::ssize(levels) ? levels[level].*value : NO_SUCH_LEVEL;
}

double NextStoreRoomPrice(const std::vector<StoreRoomUpgrade>& levels, int level) {
    level = std::max(level, 0);
    return level < std::ssize(levels) - 1 ? levels[level + 1]._costMoney : NO_SUCH_LEVEL;
}

double StoreRoomGoldPrice(const std::vector<StoreRoomUpgrade>& levels, int level) {
    level = std::max(level, 0);
    return level < std::ssize(levels) - 1 ? levels[level]._costGold : NO_SUCH_LEVEL;
}

int HighestLevelOf(const AreaUpgrade& track) { return static_cast<int>(track._pValues().size()) - 1; }

int HighestLevelOfFirst(const std::vector<AreaUpgrade>& tracks) {
    return tracks.empty() ? NO_SUCH_LEVEL : HighestLevelOf(tracks.front());
}
}  // namespace

float GameData::_pEatingTime() const { return FtueController::_pIsFtueModuleActive() ? FTUE_EATING_TIME : _eatingTime; }

bool GameData::IsFTUEModuleDisabled(FtueModuleBase::EModuleType module) const {
    return std::ranges::find(_disabledFtueModules, module) != _disabledFtueModules.end();
}

double GameData::GetSpeedReversed(int level, int maxLevel, float minTime, float maxTime) {
    if (level <= 0) return maxTime;
    if (level >= maxLevel - 1) return minTime;
    return minTime + (maxTime - minTime) / static_cast<float>(maxLevel) * static_cast<float>(maxLevel - level);
}

double GameData::GetTableEatSpeed(int level) const {
    return GetSpeedReversed(level, GlobalDefines::MAX_TABLE_LEVEL, _tableEatTimeMin, _tableEatTimeMax);
}

double GameData::GetTableOrderSpeed(int level) const {
    return GetSpeedReversed(level, GlobalDefines::MAX_TABLE_LEVEL, _tableOrderTimeMin, _tableOrderTimeMax);
}

double GameData::GetKitchenPrepSpeed(int level) const {
    return GetSpeedReversed(level, GlobalDefines::MAX_KITCHEN_LEVEL, _kitchenPrepTimeMin, _kitchenPrepTimeMax);
}

double GameData::GetBarPrepSpeed(int level) const {
    return GetSpeedReversed(level, GlobalDefines::MAX_BAR_LEVEL, _barPrepTimeMin, _barPrepTimeMax);
}

double GameData::GetFrontOfHouseSeatingSpeed(int level) const {
    return GetSpeedReversed(level, GlobalDefines::MAX_FRONTOFHOUSE_LEVEL, _frontOfHouseSeatSpeedMin,
                            _frontOfHouseSeatSpeedMax);
}

double GameData::GetManagerMoveSpeed(int level) const {
    constexpr int LEVELS = GlobalDefines::MAX_MANAGEMENT_LEVEL;
    if (level <= 0) return _managerMoveSpeedMin;
    if (level >= LEVELS - 1) return _managerMoveSpeedMax;
    return _managerMoveSpeedMin + (_managerMoveSpeedMax - _managerMoveSpeedMin) / LEVELS * static_cast<float>(level);
}

int GameData::GetAreaUpgradeMaxLevel(GameDefines::EAreaUpgradeType type) const {
    using enum GameDefines::EAreaUpgradeType;
    switch (type) {
        case SEAT:
            return HighestLevelOfFirst(_tableSeatUpgrades);
        case DECOR:
            return HighestLevelOfFirst(_tableServiceUpgrades);
        case EXTRA_STAFF:
            return HighestLevelOf(_extraWaiterUpgrades);
        case OFFLINE_EARNINGS:
            return HighestLevelOf(_offlineEarningsUpgrades);
        case ATTRACT:
            return HighestLevelOf(_attractUpgrades);
        case STORE_ROOM:
            return static_cast<int>(_foodStoreUpgrades.size()) - 1;
        default:
            return NO_SUCH_LEVEL;
    }
}

double GameData::GetFoodStoreUpgradeCostMoney(int level) const { return NextStoreRoomPrice(_foodStoreUpgrades, level); }

double GameData::GetDrinkStoreUpgradeCostMoney(int level) const {
    return NextStoreRoomPrice(_drinkStoreUpgrades, level);
}

double GameData::GetFoodStoreUpgradeGoldCost(int level) const { return StoreRoomGoldPrice(_foodStoreUpgrades, level); }

double GameData::GetDrinkStoreUpgradeGoldCost(int level) const {
    return StoreRoomGoldPrice(_drinkStoreUpgrades, level);
}

double GameData::GetFoodStoreDeliveySpeed(int level) const {
    return StoreRoomValue(_foodStoreUpgrades, level, &StoreRoomUpgrade::_deliverySpeed);
}

double GameData::GetDrinkStoreDeliveySpeed(int level) const {
    return StoreRoomValue(_drinkStoreUpgrades, level, &StoreRoomUpgrade::_deliverySpeed);
}

double GameData::GetFoodStoreUnloadSpeed(int level) const {
    return StoreRoomValue(_foodStoreUpgrades, level, &StoreRoomUpgrade::_unloadSpeed);
}

double GameData::GetDrinkStoreUnloadSpeed(int level) const {
    return StoreRoomValue(_drinkStoreUpgrades, level, &StoreRoomUpgrade::_unloadSpeed);
}

double GameData::GetFoodStoreFillPercentage(int level) const {
    return StoreRoomValue(_foodStoreUpgrades, level, &StoreRoomUpgrade::_fillPercentage);
}

double GameData::GetDrinkStoreFillPercentage(int level) const {
    return StoreRoomValue(_drinkStoreUpgrades, level, &StoreRoomUpgrade::_fillPercentage);
}
