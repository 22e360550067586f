#include "gamedata/TableUpgradeData.h"

#include <algorithm>

#include "platform/object/Registration.h"

using GameDefines::EAreaUpgradeType;

REGISTER(TableUpgradeData)

double TableUpgradeData::GetPurchaseCostMoney(int numTablesPurchased) const {
    const bool isListed = numTablesPurchased >= 0 && numTablesPurchased < std::ssize(_purchaseCostsMoney);
    return isListed && !_upgrades.empty() ? _purchaseCostsMoney[numTablesPurchased] : 0;
}

int TableUpgradeData::GetMaxLevel(EAreaUpgradeType type) const { return static_cast<int>(LevelsOf(type).size()); }

double TableUpgradeData::GetPurchaseCostMoney(EAreaUpgradeType type) const { return LevelAfter(type, -1)._costMoney; }

double TableUpgradeData::GetUpgradeCostMoney(EAreaUpgradeType type, int level) const {
    return LevelAfter(type, level)._costMoney;
}

double TableUpgradeData::GetUpgradeCostGold(EAreaUpgradeType type, int level) const {
    return LevelAfter(type, level)._costGold;
}

double TableUpgradeData::GetNextUpgradeIncome(EAreaUpgradeType type, int level) const {
    return LevelAfter(type, level)._incomeBoost;
}

double TableUpgradeData::GetUpgradeIncome(EAreaUpgradeType type, int level) const {
    const auto levels = LevelsOf(type);
    double income = 0;
    for (int i = 0; i <= level && i < std::ssize(levels); ++i) income += levels[i]._incomeBoost;
    return income;
}

std::span<const TableUpgradeData::TableUpgrade::UpgradeLevel> TableUpgradeData::LevelsOf(EAreaUpgradeType type) const {
    const auto track = std::ranges::find(_upgrades, type, &TableUpgrade::_upgradeType);
    if (track == _upgrades.end()) return {};
    return track->_upgradeLevels;
}

TableUpgradeData::TableUpgrade::UpgradeLevel TableUpgradeData::LevelAfter(EAreaUpgradeType type, int level) const {
    const auto levels = LevelsOf(type);
    return level >= -1 && level < std::ssize(levels) - 1 ? levels[level + 1] : TableUpgrade::UpgradeLevel();
}
