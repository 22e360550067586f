#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "gamedata/GameDefines.h"
#include "platform/base/PerRun.h"
#include "platform/object/Component.h"
#include "platform/object/Event.h"

class CafeAreaUpgrade;
class ParticleEffect;

/// A place of the café that the player taps and improves: a table, the kitchen, the bar, the office.
///
/// It has a level, a new look every few levels (a mega upgrade), and tracks of further things to buy.
class CafeAreaBase : public Component {
public:
    using EAreaType = GameDefines::EAreaType;
    using EAreaUpgradeType = GameDefines::EAreaUpgradeType;

    /// The level of an area or a track that the player does not own.
    static constexpr int NOT_BOUGHT = -1;

    static inline PerRun<Event<>> _OnUpgrade;
    /// Any area has reached its next look.
    static inline PerRun<Event<>> _OnMegaUpgrade;

    CafeAreaBase();

    int _pLevel() const { return _level; }
    bool IsBought() const { return _level != NOT_BOUGHT; }
    int _pMegaUpgradeLevel() const { return _megaUpgradeLevel; }
    EAreaType _pAreaType() const { return _areaType; }
    Ref<SceneObject> _pFocusPoint() const { return _focusPoint; }
    Vec3 _pTapPosition() const;
    const std::vector<std::shared_ptr<CafeAreaUpgrade>>& _pUpgrades() const { return _upgrades; }
    /// The area's own income, plus what the café's interior design adds.
    double _pIncome() const;

    // ---- opening the café

    /// Subclasses set _maxLevel and _saveKey, call Load and add their tracks.
    virtual void Initialise() {}
    /// After all areas were initialised: the tracks load their levels.
    virtual void Restore();
    virtual void RestoreAreaUpgrade(EAreaUpgradeType /*upgradeType*/, int /*level*/) {}

    // ---- levels

    /// Buys the area, or its next level. The caller takes the price.
    virtual void LevelUp();
    virtual double GetAreaUpgradeCost() const { return 0; }
    virtual bool IsUpgradeBoostAvailable() const { return false; }
    /// The last level of the present step.
    virtual int GetNextMegaUpgradeLevel() const;
    /// Jumps there, without the effects of the levels in between.
    virtual void BoostToNextMegaUpgrade();
    /// How far the present step is, 0 to 1.
    float LevelProgressNormalised() const;

    // ---- tracks

    /// Buys the track's next level. The caller takes the price.
    void UpgradeAreaItem(EAreaUpgradeType upgradeType);
    /// Applies a level that was just bought.
    virtual void ProcessAreaUpgrade(EAreaUpgradeType /*upgradeType*/, int /*level*/) {}
    std::shared_ptr<CafeAreaUpgrade> GetAreaUpgrade(EAreaUpgradeType upgradeType) const;
    /// The track's level and the highest one that can be bought; -1 for what there is not.
    void GetAreaUpgradeLevels(EAreaUpgradeType upgradeType, int& level, int& maxLevel) const;
    double GetAreaItemUpgradeCostMoney(EAreaUpgradeType upgradeType) const;
    double GetAreaItemUpgradeCostGold(EAreaUpgradeType upgradeType) const;
    /// The same in whole coins.
    int GetAreaItemUpgradeGoldCost(EAreaUpgradeType upgradeType) const;

    /// Selects the area and opens its panel. A TapTarget calls it.
    virtual void OnPressed();

protected:
    static constexpr std::string_view LOG_PREFIX = "[CafeAreaBase] ";
    static constexpr std::string_view SK_MEGA_UPLOAD_SUFFIX = "_MEGA_UPGRADE_LEVEL";

    /// "AREA_ITEM_LEVEL_", the café and the kind of area: the _saveKey of an area of which there is only one.
    static std::string MakeSaveKey(GameDefines::ECafe cafe, EAreaType areaType);
    /// In the open café.
    std::string MakeSaveKey() const;
    /// Appends a track that is saved under _saveKey.
    void AddUpgrade(EAreaUpgradeType upgradeType);
    void Load();
    void Save() const;
    /// The price of the next level, in whole money. A multiplier that is not above 0 does not count.
    double LevelUpCost(double baseCost, double multiplierPerLevel, double megaMultiplier) const;

    virtual void SetIncome() {}
    virtual void ProcessMegaUpgrade();
    virtual void OnMegaUpgradeLevelUp();
    virtual void OnLevelUp() {}
    /// Shows the look of the present mega upgrade.
    virtual void SetAreaUpgradeObjs();
    /// Switches the object at the index on, and all others off.
    static void ShowOnly(const std::vector<Ref<SceneObject>>& objects, int index);

    EAreaType _areaType = EAreaType::TABLE;
    Ref<SceneObject> _focusPoint;
    bool _isInitUnlocked = false;
    Ref<SceneObject> _tapPoint;
    Ref<ParticleEffect> _upgradePfx, _areaUpgradePfx, _megaUpgradePfx;
    /// One look for each mega upgrade.
    std::vector<Ref<SceneObject>> _areaUpgradeObjs;

    std::vector<std::shared_ptr<CafeAreaUpgrade>> _upgrades;
    int _level = 0;
    /// The number of levels, not the highest one.
    int _maxLevel = 0;
    int _megaUpgradeLevel = 0;
    int _megaUpgradeStep;
    std::string _saveKey;
    double _income = 0;

private:
    std::string MegaUpgradeKey() const;
    int MaxMegaUpgradeLevel() const { return _maxLevel / _megaUpgradeStep; }

    FIELDS(Component, _areaType, _focusPoint, _isInitUnlocked, _tapPoint, _upgradePfx, _areaUpgradePfx, _megaUpgradePfx,
           _areaUpgradeObjs)
    HANDLERS(OnPressed)
};
