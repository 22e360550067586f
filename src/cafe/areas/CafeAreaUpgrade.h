#pragma once

#include <string>

#include "gamedata/GameDefines.h"
#include "platform/base/PerRun.h"
#include "platform/object/Event.h"
#include "platform/object/Ref.h"

class CafeAreaBase;

/// One track of improvements that can be bought for an area, such as its chairs or its staff.
class CafeAreaUpgrade {
public:
    using EAreaUpgradeType = GameDefines::EAreaUpgradeType;

    /// After every purchase, on any track.
    static inline PerRun<Event<EAreaUpgradeType, CafeAreaBase&>> _OnAreaUpgrade;

    /// Starts at level 0, or at -1 when even the first level has a price.
    CafeAreaUpgrade(CafeAreaBase& area, std::string saveKey, EAreaUpgradeType upgradeType);

    int _pLevel() const { return _level; }
    /// The number of levels, not the highest one.
    int _pMaxLevel() const { return _maxLevel; }
    EAreaUpgradeType _pUpgradeType() const { return _upgradeType; }

    /// Loads the level and has the area apply it, also when nothing was saved.
    void Restore();
    /// One level up. The caller checks the cap and takes the price first.
    void Upgrade();

    /// Of the next level. A negative money price means that there is none.
    double GetUpgradeCostMoney() const { return CostMoneyAfter(_level); }
    double GetUpgradeCostGold() const;
    /// The highest level that can be bought, at most the given one: an area's price list may end before the cap.
    int HighestLevelForSale(int cap) const;

    double GetUpgradeIncome() const;
    double GetNextUpgradeIncome() const;

private:
    double CostMoneyAfter(int level) const;
    int HighestLevel() const;
    std::string LevelKey() const;

    Ref<CafeAreaBase> _area;
    EAreaUpgradeType _upgradeType;
    int _level = 0;
    std::string _saveKey;
    int _maxLevel = 0;
};
