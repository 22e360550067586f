/*
 * Loads a café's data once, as a run-time copy of the shipped asset, and answers for its name,
 * prices and items. Money prices have two sources: staff, offline earnings and attraction follow
 * tracks in GameData, scaled by the café's multiplier, and the store room asks GameData directly;
 * the remaining types go to TableUpgradeData. Gold prices of those four grow in a straight line
 * from a base cost in the café itself. Item lists are cloned when first asked for, so that changes
 * at run time stay off the shipped items.
 */
#include "gamedata/CafeData.h"

#include <algorithm>
#include <string_view>

#include "cafe/CafeController.h"
#include "cafe/decor/FloorItem.h"
#include "cafe/decor/WallPaperItem.h"
#include "cafe/tables/TableItem.h"
#include "flow/GameController.h"
#include "gamedata/CafeMenuItem.h"
#include "gamedata/GameData.h"
#include "gamedata/GlobalDefines.h"
#include "gamedata/LocalisedNode.h"
#include "gamedata/TableUpgradeData.h"
#include "online/RemoteConfigFacade.h"
#include "persistence/SaveManager.h"
#include "platform/base/Log.h"
#include "platform/io/Text.h"
#include "platform/object/Registration.h"
#include "platform/scene/Resources.h"

using GameDefines::EAreaType;
using GameDefines::EAreaUpgradeType;
using GameDefines::ECafe;
using TovixEngine::BaaS::RemoteConfigFacade;

REGISTER(CafeData)

namespace {
// Not a price: a caller must test for it before paying, since taking away -1 would add money.
constexpr double NO_NEXT_LEVEL = -1;
// A café that is missing here gets the warning in ProcessRemoteConfigData.
const std::map<ECafe, std::string_view> REMOTE_CONFIG_CAFE_IDS{
    {ECafe::VARI_REREDAR, "Rob"}, {ECafe::GOLDEN_DRAGON, "Chin"}, {ECafe::MEXICAN, "Mex"}};

/// Japanese and Chinese keyboards type a blank of their own.
bool IsBlank(std::string_view text) {
    // Text::Next moves on by a whole character, as U+3000 takes three bytes in UTF-8. An empty
    // text counts as blank.
    for (std::size_t at = 0; at < text.size();) {
        if (!Text::IsOneOf(Text::Next(text, at), U" \u00A0\u3000")) return false;
    }
    return true;
}

/// Makes the copies when they are first asked for.
template <class Item>
const std::vector<Ref<Item>>& CopiesOf(const std::vector<Ref<Item>>& items, std::vector<Ref<Item>>& copies) {
    // An empty list means "not made yet". Once made, the copies do not follow later changes to the
    // source.
    if (copies.empty()) {
        // An empty entry stays as an empty entry, so that an index means the same item in both
        // lists.
        for (const Ref<Item>& item : items) copies.push_back(item ? Resources::Clone(*item) : Ref<Item>());
    }
    return copies;
}
}  // namespace

Ref<CafeData> CafeData::LoadCafeData(ECafe cafe) {
    // Callers share one copy, and with it the item copies it has made. A failed load is not
    // stored, so the next call tries again.
    if (const auto loaded = _sRuntimeCafeData->find(cafe); loaded != _sRuntimeCafeData->end()) return loaded->second;

    const Ref<CafeData> shipped = Resources::Asset<CafeData>(EnumText(cafe));
    if (!shipped) {
        Log::Error("[CafeData] LoadCafeData: Failed to load resource: " + EnumText(cafe));
        return {};
    }
    const Ref<CafeData> copy = Resources::Clone(*shipped);
    _sRuntimeCafeData->emplace(cafe, copy);
    // A café may be loaded before the config has arrived; its copy then waits for the event.
    if (RemoteConfigFacade::_pIsConfigDataReady()) {
        copy->ProcessRemoteConfigData();
    } else {
        RemoteConfigFacade::_OnConfigDataReady->Add<&CafeData::ProcessRemoteConfigData>(*copy);
    }
    return copy;
}

// No field of a café is tuned remotely at present: this only tells what would stand in the way.
void CafeData::ProcessRemoteConfigData() {
    const std::string prefix = "[CafeData] ProcessRemoteConfigData: ";
    const auto id = REMOTE_CONFIG_CAFE_IDS.find(_cafe);
    if (id == REMOTE_CONFIG_CAFE_IDS.end()) {
        Log::Warning(prefix + "No remote config ID for cafe: " + EnumText(_cafe));
    } else if (id->second.empty()) {
        Log::Error(prefix + "Null or empty remote config ID for cafe: " + EnumText(_cafe));
    } else if (!RemoteConfigFacade::_pIsConfigDataReady()) {
        Log::Error(prefix + "Remote config data not ready");
    }
}

std::string CafeData::_pName() const {
    // The player's name is saved under a key made of the café's enum text and a common ending. A
    // name of nothing but blanks counts as none.
    const auto name = SaveManager::LoadField<std::string>(EnumText(_cafe) + GlobalDefines::SK_CAFE_NAME);
    return IsBlank(name) ? LocalisedNodeText(_nameNode) : name;
}

bool CafeData::HasUpgradeCosts(EAreaUpgradeType upgradeType) const {
    // Guards both price methods below, which use the two data objects without a further test. The
    // range relies on the order of the enum: a new type between SEAT and PLANTS is let through.
    return _tableUpgradeData && GameController::_pGameData() && upgradeType >= EAreaUpgradeType::SEAT &&
           upgradeType <= EAreaUpgradeType::PLANTS && upgradeType != EAreaUpgradeType::INTERIOR_DESIGN;
}

double CafeData::GetUpgradeCostMoney(EAreaUpgradeType upgradeType, int level, EAreaType areaType) const {
    // 0 stands for "no such price here", unlike the -1 past the end of a track.
    if (!HasUpgradeCosts(upgradeType)) return 0;
    const Ref<GameData> gameData = GameController::_pGameData();
    switch (upgradeType) {
        case EAreaUpgradeType::EXTRA_STAFF:
            return GetExtraStaffUpgradeCostMoney(level, areaType);
        case EAreaUpgradeType::STORE_ROOM:
            // Any area other than the kitchen gets the price of the drink store.
            return areaType == EAreaType::KITCHEN ? gameData->GetFoodStoreUpgradeCostMoney(level)
                                                  : gameData->GetDrinkStoreUpgradeCostMoney(level);
        case EAreaUpgradeType::OFFLINE_EARNINGS:
            return GetOfflineEarningsUpgradeCostMoney(level);
        case EAreaUpgradeType::ATTRACT:
            return GetAttractUpgradeCostMoney(level);
        default:
            // The café's multiplier is not applied here.
            return _tableUpgradeData->GetUpgradeCostMoney(upgradeType, level);
    }
}

double CafeData::GetUpgradeCostGold(EAreaUpgradeType upgradeType, int level, EAreaType /*areaType*/) const {
    if (!HasUpgradeCosts(upgradeType)) return 0;
    // With a base of 5, the step from level 2 costs 5 * 3 = 15. These gold prices have no last
    // level, so the end of a track shows in the money price alone. Adding 1.0 makes the sum a
    // double, which cannot overflow as an int could.
    const double nextLevel = level + 1.0;
    switch (upgradeType) {
        case EAreaUpgradeType::EXTRA_STAFF:
            return _staffGoldUpgradeBaseCost * nextLevel;
        case EAreaUpgradeType::STORE_ROOM:
            return _storeRoomGoldUpgradeBaseCost * nextLevel;
        case EAreaUpgradeType::OFFLINE_EARNINGS:
            return _offlineEarningsGoldUpgradeBaseCost * nextLevel;
        case EAreaUpgradeType::ATTRACT:
            return _attractGoldBaseUpgradeCost * nextLevel;
        default:
            return _tableUpgradeData->GetUpgradeCostGold(upgradeType, level);
    }
}

double CafeData::GetExtraStaffUpgradeCostMoney(int level, EAreaType areaType) const {
    // The area decides who is hired: a chef, a barista or, for management, a waiter. Other areas
    // cost 0.
    switch (areaType) {
        case EAreaType::KITCHEN:
            return GetExtraChefUpgradeCostMoney(level);
        case EAreaType::BAR:
            return GetExtraBaristaUpgradeCostMoney(level);
        case EAreaType::MANAGEMENT:
            return GetExtraWaiterUpgradeCostMoney(level);
        default:
            return 0;
    }
}

double CafeData::GetExtraWaiterUpgradeCostMoney(int level) const {
    // Needs the game data to be there, as do the four methods after it. GetUpgradeCostMoney has
    // tested that; a direct caller has to do so itself.
    return GetCostAfter(GameController::_pGameData()->_pExtraWaiterUpgrades(), level);
}

double CafeData::GetExtraChefUpgradeCostMoney(int level) const {
    return GetCostAfter(GameController::_pGameData()->_pExtraChefUpgrades(), level);
}

double CafeData::GetExtraBaristaUpgradeCostMoney(int level) const {
    return GetCostAfter(GameController::_pGameData()->_pExtraBaristaUpgrades(), level);
}

double CafeData::GetOfflineEarningsUpgradeCostMoney(int level) const {
    return GetCostAfter(GameController::_pGameData()->_pOfflineEarningsUpgrades(), level);
}

double CafeData::GetAttractUpgradeCostMoney(int level) const {
    return GetCostAfter(GameController::_pGameData()->_pAttractUpgrades(), level);
}

double CafeData::GetCostAfter(const AreaUpgrade& track, int level) const {
    const std::vector<double>& costs = track._pValues();
    level = std::max(level, 0);
    // The price at an index is that of reaching the level, so the step from a level reads the
    // entry after it. With {1e4, 1e6, 1e8, 1e10} and a multiplier of 2, level 0 costs 2e6, level 2
    // costs 2e10, and level 3 gives -1. A level below 0 counts as 0.
    return level < std::ssize(costs) - 1 ? costs[level + 1] * _cafeDataMultiplier : NO_NEXT_LEVEL;
}

double CafeData::GetTablePurchaseCost() const {
    // Counts the tables bought in the running café, whichever café this data belongs to.
    return _tableUpgradeData ? _tableUpgradeData->GetPurchaseCostMoney(CafeController::NumOfTablesPurchased()) : 0;
}

double CafeData::GetPremiumTableGoldCost() const {
    return _tableUpgradeData ? _tableUpgradeData->_pPremiumTableGoldCost() : 0;
}

double CafeData::GetPremiumTableIncomeBoost() const {
    return _tableUpgradeData ? _tableUpgradeData->_pPremiumTableIncomeBoost() : 0;
}

int CafeData::GetMaxLevel(EAreaUpgradeType upgradeType) const {
    return _tableUpgradeData ? _tableUpgradeData->GetMaxLevel(upgradeType) : 0;
}

double CafeData::GetPurchaseCostMoney(EAreaUpgradeType upgradeType) const {
    return _tableUpgradeData ? _tableUpgradeData->GetPurchaseCostMoney(upgradeType) : 0;
}

double CafeData::GetUpgradeIncome(EAreaUpgradeType upgradeType, int level) const {
    return _tableUpgradeData ? _tableUpgradeData->GetUpgradeIncome(upgradeType, level) : 0;
}

double CafeData::GetNextUpgradeIncome(EAreaUpgradeType upgradeType, int level) const {
    return _tableUpgradeData ? _tableUpgradeData->GetNextUpgradeIncome(upgradeType, level) : 0;
}

const std::vector<Ref<TableItem>>& CafeData::_pTableData() const { return CopiesOf(_tableData, _runtimeTableData); }

const std::vector<Ref<FloorItem>>& CafeData::_pFloorData() const { return CopiesOf(_floorData, _runtimeFloorData); }

const std::vector<Ref<WallPaperItem>>& CafeData::_pWallPaperData() const {
    return CopiesOf(_wallPaperData, _runtimeWallPaperData);
}

const std::vector<Ref<FloorItem>>& CafeData::_pCarpetData() const { return CopiesOf(_carpetData, _runtimeCarpetData); }

Ref<TableItem> CafeData::GetTablePrefabData(int level) const {
    // Testing against the source list is enough, for the copies have the same length.
    return level >= 0 && level < std::ssize(_tableData) ? _pTableData()[level] : Ref<TableItem>();
}

Ref<TableItem> CafeData::GetTablePrefabData(GameDefines::EInventoryItem item) const {
    // The first match wins when two tables share an item type.
    for (const Ref<TableItem>& table : _pTableData()) {
        if (table && table->_pItemType() == item) return table;
    }
    return {};
}

Ref<CafeMenuItem> CafeData::GetCafeMenuItem(int index) const {
    const std::vector<Ref<CafeMenuItem>>& menu = CopiesOf(_menuData, _runtimeTableMegaUpgradeItems);
    // Of three items, index 7 gives the last and -1 the first. The empty menu must be caught
    // first: std::clamp is undefined when its upper bound, here -1, lies below the lower.
    return menu.empty() ? Ref<CafeMenuItem>() : menu[std::clamp(index, 0, static_cast<int>(menu.size()) - 1)];
}

GameDefines::EMenuItemType CafeData::GetMenuItemTypeFromItem(const Ref<CafeMenuItem>& item) const {
    // Searches the list that _pMenuData answers, not the run-time copies. An empty reference or an
    // item from elsewhere gives NULL_.
    const bool isOnMenu = item && std::ranges::find(_menuData, item) != _menuData.end();
    return isOnMenu ? item->_pMenuType() : GameDefines::EMenuItemType::NULL_;
}
