#pragma once

#include <span>
#include <vector>

#include "gamedata/GameDefines.h"
#include "platform/object/DataAsset.h"

/// What a café's tables cost, and the tracks along which they are upgraded. What does not exist is answered with 0.
class TableUpgradeData final : public DataAsset {
public:
    struct TableUpgrade {
        struct UpgradeLevel {
            double _pCostMoney() const { return _costMoney; }
            double _pCostGold() const { return _costGold; }
            double _pIncomeBoost() const { return _incomeBoost; }

            double _costMoney = 0;
            double _costGold = 0;
            double _incomeBoost = 0;

            RECORD(_costMoney, _costGold, _incomeBoost)
        };

        GameDefines::EAreaUpgradeType _pUpgradeType() const { return _upgradeType; }
        const std::vector<UpgradeLevel>& _pUpgradeLevels() const { return _upgradeLevels; }

        GameDefines::EAreaUpgradeType _upgradeType = GameDefines::EAreaUpgradeType::NULL_;
        /// The first is where the track begins.
        std::vector<UpgradeLevel> _upgradeLevels;

        RECORD(_upgradeType, _upgradeLevels)
    };

    double _pPremiumTableGoldCost() const { return _premiumTableGoldCost; }
    double _pPremiumTableIncomeBoost() const { return _premiumTableIncomeBoost; }
    /// Of the next table, when so many have been bought.
    double GetPurchaseCostMoney(int numTablesPurchased) const;

    /// The number of levels: the highest is one less.
    int GetMaxLevel(GameDefines::EAreaUpgradeType type) const;
    /// Of the track's level 0.
    double GetPurchaseCostMoney(GameDefines::EAreaUpgradeType type) const;
    /// Of the step from this level to the next.
    double GetUpgradeCostMoney(GameDefines::EAreaUpgradeType type, int level) const;
    double GetUpgradeCostGold(GameDefines::EAreaUpgradeType type, int level) const;
    double GetNextUpgradeIncome(GameDefines::EAreaUpgradeType type, int level) const;
    /// Of all levels up to this one.
    double GetUpgradeIncome(GameDefines::EAreaUpgradeType type, int level) const;

private:
    std::span<const TableUpgrade::UpgradeLevel> LevelsOf(GameDefines::EAreaUpgradeType type) const;
    TableUpgrade::UpgradeLevel LevelAfter(GameDefines::EAreaUpgradeType type, int level) const;

    std::vector<double> _purchaseCostsMoney;
    double _premiumTableGoldCost = 0;
    double _premiumTableIncomeBoost = 0;
    std::vector<TableUpgrade> _upgrades;

    FIELDS(DataAsset, _purchaseCostsMoney, _premiumTableGoldCost, _premiumTableIncomeBoost, _upgrades)
};
