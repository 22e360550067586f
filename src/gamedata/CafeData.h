/*
 * Describes one café as a data asset, with the rules for reading it. Its fields fall into two
 * groups: those named in FIELDS, which hold the café's own data, and the mutable lists at the end,
 * which cache clones of its items. Callers get a café from LoadCafeData, which shares one copy
 * among them, and then ask it for prices and items. Money prices also draw on GameData and
 * TableUpgradeData, so they can be had once those are there.
 */
#pragma once

#include <map>
#include <string>
#include <vector>

#include "gamedata/GameDefines.h"
#include "platform/base/Colour.h"
#include "platform/base/PerRun.h"
#include "platform/object/DataAsset.h"
#include "platform/ui/Sprite.h"

// Named but not defined: this header handles them through Ref or by reference. Code that looks
// inside one needs its own include.
class CafeMenuItem;
class FloorItem;
class SceneObject;
class TableItem;
class TableUpgradeData;
class WallPaperItem;
struct AreaUpgrade;

// Two colours that are kept and handed out together, one pair for each part of the café and state
// of upgrade.
struct WallAndTrimColour {
    Colour _wallColour;
    Colour _trimColour;

    RECORD(_wallColour, _trimColour)
};

/// One café: its look, its prices and what can be collected there. The file has the name of its ECafe.
class CafeData final : public DataAsset {
public:
    /// The café's run-time copy, the same every time. None, with an error line, when there is no such file.
    static Ref<CafeData> LoadCafeData(GameDefines::ECafe cafe);

    // ---- name, look and staff

    /// The player's own name for it, or else the localised one.
    std::string _pName() const;
    GameDefines::ECafe _pCafe() const { return _cafe; }
    // The key of the localised name, which _pName falls back on when the player has saved none.
    const std::string& _pNameNode() const { return _nameNode; }
    Sprite _pFlag() const { return _flag; }
    Sprite _pCafeRender() const { return _cafeRender; }
    Ref<SceneObject> _pWaiterPrefab() const { return _waiterPrefab; }
    Ref<SceneObject> _pChefPrefab() const { return _chefPrefab; }
    Ref<SceneObject> _pBaristaPrefab() const { return _baristaPrefab; }
    Ref<SceneObject> _pManagerPrefab() const { return _managerPrefab; }
    const std::string& _pMusic() const { return _music; }
    const WallAndTrimColour& _pMiddleColours() const { return _middleColours; }
    const WallAndTrimColour& _pLeftColours() const { return _leftColours; }
    const WallAndTrimColour& _pRightColours() const { return _rightColours; }
    const WallAndTrimColour& _pMiddleColoursUpgrade() const { return _middleColoursUpgrade; }
    const WallAndTrimColour& _pLeftColoursUpgrade() const { return _leftColoursUpgrade; }
    const WallAndTrimColour& _pRightColoursUpgrade() const { return _rightColoursUpgrade; }

    // ---- prices

    double _pCost() const { return _cost; }
    double _pCostGold() const { return _costGold; }
    double _pWelcomeBonus() const { return _welcomeBonus; }
    // Scales the money prices taken from the GameData tracks; the gold prices computed in this
    // class leave it out.
    int _pCafeDataMultiplier() const { return _cafeDataMultiplier; }
    // The base for level 0. The step from a level costs the base times level + 1, as with the
    // three bases below.
    int _pStaffGoldUpgradeBaseCost() const { return _staffGoldUpgradeBaseCost; }
    int _pOfflineEarningsGoldUpgradeBaseCost() const { return _offlineEarningsGoldUpgradeBaseCost; }
    int _pStoreRoomGoldUpgradeBaseCost() const { return _storeRoomGoldUpgradeBaseCost; }
    int _pAttractGoldBaseUpgradeCost() const { return _attractGoldBaseUpgradeCost; }
    const std::vector<double>& _pExpandableAreaCosts() const { return _expandableAreaCosts; }
    double _pLeftTableZoneCost() const { return _leftTableZoneCost; }
    double _pLeftTableZoneGoldCost() const { return _leftTableZoneGoldCost; }
    double _pRightTableZoneCost() const { return _rightTableZoneCost; }
    double _pRightTableZoneGoldCost() const { return _rightTableZoneGoldCost; }
    double _pPartyRoomCost() const { return _partyRoomCost; }
    double _pPartyRoomGoldCost() const { return _partyRoomGoldCost; }

    /// Of the step from this level to the next. Past the last level it is -1, for a table's tracks 0.
    double GetUpgradeCostMoney(GameDefines::EAreaUpgradeType upgradeType, int level,
                               GameDefines::EAreaType areaType) const;
    // The area makes no difference here. For staff, store room, offline earnings and attraction
    // the price goes on rising past the last level, so ask the money price whether there is a next
    // one.
    double GetUpgradeCostGold(GameDefines::EAreaUpgradeType upgradeType, int level,
                              GameDefines::EAreaType areaType) const;
    // This and the next four read a track of GameData, which must be loaded. They answer -1 past
    // the last level and treat a level below 0 as 0.
    double GetExtraWaiterUpgradeCostMoney(int level) const;
    double GetExtraChefUpgradeCostMoney(int level) const;
    double GetExtraBaristaUpgradeCostMoney(int level) const;
    double GetOfflineEarningsUpgradeCostMoney(int level) const;
    double GetAttractUpgradeCostMoney(int level) const;

    // ---- tables: as in TableUpgradeData, and 0 without one

    /// Of the next table in the running café.
    double GetTablePurchaseCost() const;
    // The same for the whole café, however many tables have been bought.
    double GetPremiumTableGoldCost() const;
    double GetPremiumTableIncomeBoost() const;
    int GetMaxLevel(GameDefines::EAreaUpgradeType upgradeType) const;
    double GetPurchaseCostMoney(GameDefines::EAreaUpgradeType upgradeType) const;
    double GetUpgradeIncome(GameDefines::EAreaUpgradeType upgradeType, int level) const;
    double GetNextUpgradeIncome(GameDefines::EAreaUpgradeType upgradeType, int level) const;

    // ---- items. All but _pMenuData answer run-time copies, made on first use.

    const std::vector<Ref<CafeMenuItem>>& _pMenuData() const { return _menuData; }
    // The reference is to a list kept in this object, so it lasts as long as the café's copy does.
    // Entries may be empty where the source has an empty one.
    const std::vector<Ref<TableItem>>& _pTableData() const;
    const std::vector<Ref<FloorItem>>& _pFloorData() const;
    const std::vector<Ref<WallPaperItem>>& _pWallPaperData() const;
    const std::vector<Ref<FloorItem>>& _pCarpetData() const;
    // The level is the position in the table list. Outside the list the answer is an empty
    // reference.
    Ref<TableItem> GetTablePrefabData(int level) const;
    // Looks for the first table of this item type, and answers an empty reference when there is
    // none.
    Ref<TableItem> GetTablePrefabData(GameDefines::EInventoryItem item) const;
    /// The last one for an index beyond it.
    Ref<CafeMenuItem> GetCafeMenuItem(int index) const;
    // Expects an item from _pMenuData; for others it answers NULL_.
    GameDefines::EMenuItemType GetMenuItemTypeFromItem(const Ref<CafeMenuItem>& item) const;

private:
    // Called by LoadCafeData at once, or by the config's event when that comes later.
    void ProcessRemoteConfigData();
    // Must be true before a price is looked up: it covers both the data objects and the type.
    bool HasUpgradeCosts(GameDefines::EAreaUpgradeType upgradeType) const;
    // Picks the track by the kind of staff that works in the area, and answers 0 for an area
    // without one.
    double GetExtraStaffUpgradeCostMoney(int level, GameDefines::EAreaType areaType) const;
    // The price of the level after this one, times the café's multiplier.
    double GetCostAfter(const AreaUpgrade& track, int level) const;

    // Holds a reference to each café loaded so far, which is why a second LoadCafeData finds the
    // same copy, with its caches filled.
    static inline PerRun<std::map<GameDefines::ECafe, Ref<CafeData>>> _sRuntimeCafeData;

    // Forms the save key of the player's name and picks the remote ID. LoadCafeData finds the file
    // by its argument and not by this field, so the two have to agree.
    GameDefines::ECafe _cafe = GameDefines::ECafe::NULL_;
    std::string _name;
    std::string _nameNode;
    Sprite _flag;
    Sprite _cafeRender;
    Ref<SceneObject> _waiterPrefab;
    Ref<SceneObject> _chefPrefab;
    Ref<SceneObject> _baristaPrefab;
    Ref<SceneObject> _managerPrefab;
    std::string _music;
    WallAndTrimColour _middleColours;
    WallAndTrimColour _leftColours;
    WallAndTrimColour _rightColours;
    WallAndTrimColour _middleColoursUpgrade;
    WallAndTrimColour _leftColoursUpgrade;
    WallAndTrimColour _rightColoursUpgrade;

    double _cost = 0;
    double _costGold = 0;
    double _welcomeBonus = 0;
    /// Counts twice in some prices, and in gold prices too: keep it small.
    int _cafeDataMultiplier = 1;
    /// Gold for each level.
    int _staffGoldUpgradeBaseCost = 0;
    int _offlineEarningsGoldUpgradeBaseCost = 0;
    int _storeRoomGoldUpgradeBaseCost = 0;
    int _attractGoldBaseUpgradeCost = 0;
    std::vector<double> _expandableAreaCosts;
    double _leftTableZoneCost = 0;
    double _leftTableZoneGoldCost = 0;
    double _rightTableZoneCost = 0;
    double _rightTableZoneGoldCost = 0;
    double _partyRoomCost = 0;
    double _partyRoomGoldCost = 0;
    std::vector<double> _expandableAreaGoldCosts;

    // Position is meaning here: the entry at index 2 is the table for level 2, so reordering the
    // list changes what a level shows.
    std::vector<Ref<TableItem>> _tableData;
    std::vector<Ref<FloorItem>> _floorData;
    std::vector<Ref<WallPaperItem>> _wallPaperData;
    std::vector<Ref<FloorItem>> _carpetData;
    // Handed out as it is by _pMenuData, but cloned for GetCafeMenuItem.
    std::vector<Ref<CafeMenuItem>> _menuData;
    // May be empty. Then the table methods answer 0, and so do both upgrade price methods, even
    // for staff and store room.
    Ref<TableUpgradeData> _tableUpgradeData;

    // These five are mutable because const getters fill them on first use; empty means not made
    // yet. This first one holds the copies of _menuData.
    mutable std::vector<Ref<CafeMenuItem>> _runtimeTableMegaUpgradeItems;
    mutable std::vector<Ref<TableItem>> _runtimeTableData;
    mutable std::vector<Ref<FloorItem>> _runtimeFloorData;
    mutable std::vector<Ref<WallPaperItem>> _runtimeWallPaperData;
    mutable std::vector<Ref<FloorItem>> _runtimeCarpetData;

    // Names the stored fields and leaves out the run-time caches, which are made anew from them. A
    // new stored field has to be added here as well as above.
    FIELDS(DataAsset, _cafe, _nameNode, _flag, _cafeRender, _waiterPrefab, _chefPrefab, _baristaPrefab, _managerPrefab,
           _music, _name, _middleColours, _leftColours, _rightColours, _middleColoursUpgrade, _leftColoursUpgrade,
           _rightColoursUpgrade, _cost, _costGold, _welcomeBonus, _cafeDataMultiplier, _staffGoldUpgradeBaseCost,
           _offlineEarningsGoldUpgradeBaseCost, _storeRoomGoldUpgradeBaseCost, _attractGoldBaseUpgradeCost,
           _expandableAreaCosts, _leftTableZoneCost, _leftTableZoneGoldCost, _rightTableZoneCost,
           _rightTableZoneGoldCost, _partyRoomCost, _partyRoomGoldCost, _expandableAreaGoldCosts, _tableData,
           _floorData, _wallPaperData, _carpetData, _menuData, _tableUpgradeData)
};
