/*
 * Turns what is for sale in the open café, plus one further café, into Purchase entries, ranks
 * them and cuts the list where the money ends. The Add functions append to one shared vector; Make
 * sorts it by rank and then takes the prices off the money in that order. Rank only decides the
 * order, while price is what gets paid. IsCafeMaxed uses the same gathering without the further
 * café.
 */
#include "tests/robot/ShoppingList.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "cafe/CafeController.h"
#include "cafe/areas/CafeAreaUpgrade.h"
#include "cafe/areas/FrontOfHouse.h"
#include "cafe/areas/Management.h"
#include "cafe/kitchen/Bar.h"
#include "cafe/kitchen/Kitchen.h"
#include "cafe/tables/TableZone.h"
#include "cafe/tables/Tile.h"
#include "economy/currency/CurrencyController.h"
#include "flow/GameController.h"
#include "gamedata/CafeData.h"
#include "gamedata/GameData.h"
#include "gamedata/GlobalDefines.h"

namespace {
using Purchases = std::vector<Purchase>;
using AreaType = GameDefines::EAreaType;

// Factors on the price, so a low one means keen: a table level at 2 ranks 600, behind a new table
// at 1000, which ranks 500.
constexpr double TABLE_LEVEL_WEIGHT = 300, AREA_LEVEL_WEIGHT = 10, CAFE_WEIGHT = 0.1;
/// Tables, zones and waiters.
constexpr double GROWTH_WEIGHT = 0.5;
/// Nobody opens a table's panel for one of its hundreds of levels.
constexpr int TABLE_LEVELS_AT_A_TIME = 50;

struct Levels {
    int count;
    /// Of the price, from one level to the next.
    double growth;
    double weight = AREA_LEVEL_WEIGHT;
    int atATime = 1;
};

// Lists the levels still to come in batches of atATime, each priced as if those before it had been
// bought. From level 0 with a count of 6, a growth of 2, a next price of 10 and batches of 3, this
// gives level 3 for 10 + 20 + 40 = 70, then level 5 for 80 + 160 = 240. The last level is count -
// 1, so the final batch may be shorter.
void AddLevels(Purchases& purchases, Ref<CafeAreaBase> area, const Levels& levels) {
    double nextPrice = area->GetAreaUpgradeCost();
    for (int level = area->_pLevel(); level < levels.count - 1;) {
        const int from = level;
        double price = 0;
        for (; level < std::min(from + levels.atATime, levels.count - 1); ++level) {
            price += nextPrice;
            nextPrice *= levels.growth;
        }
        // The rank uses the average price of a level, so a batch of 50 is not put back for its
        // size. As long as growth is at least 1, a batch does not rank ahead of the one it builds
        // on.
        purchases.push_back(
            {.area = area, .level = level, .price = price, .rank = price / (level - from) * levels.weight});
    }
}

// Unlike levels, only the next step of each track is listed. The one after it turns up when the
// list is made again.
void AddTracks(Purchases& purchases, Ref<CafeAreaBase> area) {
    for (const auto& upgrade : area->_pUpgrades()) {
        const Purchase::Track track = upgrade->_pUpgradeType();
        int level = 0, highest = 0;
        area->GetAreaUpgradeLevels(track, level, highest);
        // The game as a whole sets no limit to the tracks of a table: the café does.
        if (area->_pAreaType() == AreaType::TABLE) highest = upgrade->_pMaxLevel() - 1;
        if (level >= highest) continue;
        const bool isWaiter = area->_pAreaType() == AreaType::MANAGEMENT && track == Purchase::Track::EXTRA_STAFF;
        const double price = upgrade->GetUpgradeCostMoney();
        purchases.push_back(
            {.area = area, .track = track, .price = price, .rank = price * (isWaiter ? GROWTH_WEIGHT : 1)});
    }
}

void AddArea(Purchases& purchases, Ref<CafeAreaBase> area, const Levels& levels) {
    AddLevels(purchases, area, levels);
    AddTracks(purchases, area);
}

/// Places are taken in the order in which guests are seated.
void AddNextTable(Purchases& purchases, const CafeController& cafe) {
    // Only the first unbought tile is offered, so a cheaper one further on has to wait.
    const auto place = std::ranges::find_if(cafe._pTiles(), [](const Ref<Tile>& tile) { return !tile->IsBought(); });
    if (place == cafe._pTiles().end()) return;
    const double price = (*place)->GetAreaUpgradeCost();
    purchases.push_back({.area = *place, .price = price, .rank = price * GROWTH_WEIGHT});
}

void AddZones(Purchases& purchases, const CafeController& cafe) {
    const CafeData& data = *cafe._pCafeData();
    for (const Ref<TableZone>& zone : cafe._pTableZones()) {
        if (zone->_pIsUnlocked()) continue;
        // A position other than LEFT is charged as the right zone.
        const bool isLeft = zone->_pPosition() == TableZone::EPosition::LEFT;
        const double price = isLeft ? data._pLeftTableZoneCost() : data._pRightTableZoneCost();
        purchases.push_back({.zone = zone, .price = price, .rank = price * GROWTH_WEIGHT});
    }
}

Purchases AllInOpenCafe() {
    const CafeController& cafe = *CafeController::_pInstance();
    const GameData& data = *GameController::_pGameData();
    Purchases purchases;
    // The order of gathering settles ties, because the sort in Make is stable: at equal rank a new
    // table goes before a zone, and a zone before upgrades.
    AddNextTable(purchases, cafe);
    AddZones(purchases, cafe);
    for (const Ref<Tile>& table : cafe.SortedTileList()) {
        AddArea(purchases, table,
                {GlobalDefines::MAX_TABLE_LEVEL, data._pTableUpgradeCostMultiplier(), TABLE_LEVEL_WEIGHT,
                 TABLE_LEVELS_AT_A_TIME});
    }
    AddArea(purchases, Kitchen::_pInstance(),
            {GlobalDefines::MAX_KITCHEN_LEVEL, data._pKitchenUpgradeCostMultiplier()});
    AddArea(purchases, Bar::_pInstance(), {GlobalDefines::MAX_BAR_LEVEL, data._pBarUpgradeCostMultiplier()});
    AddArea(purchases, FrontOfHouse::_pInstance(),
            {GlobalDefines::MAX_FRONTOFHOUSE_LEVEL, data._pFrontOfHouseUpgradeCostMultiplier()});
    AddArea(purchases, Management::_pInstance(),
            {GlobalDefines::MAX_MANAGEMENT_LEVEL, data._pManagementUpgradeCostMultiplier()});
    return purchases;
}

/// The money of all cafés counts towards it. With enough gold it takes none, and comes before everything else.
void AddCafeForSale(Purchases& purchases) {
    constexpr auto CAFE = GameDefines::ECafe::GOLDEN_DRAGON;
    if (GameController::IsCafeUnlocked(CAFE)) return;
    const CafeData& data = *GameController::_pInstance()->GetCafeDataFromCafeName(CAFE);
    CurrencyController& purse = *CurrencyController::_pInstance();
    if (purse._pGold() >= data._pCostGold()) return purchases.push_back({.cafe = CAFE});
    // Money in the open café is not deducted, since price is what must still come out of it. With
    // a cost of 1000 and 700 in all cafés, 300 of it here, 600 is missing.
    const double missing = data._pCost() - (purse.GetTotalMoney() - purse._pMoney());
    // A negative price would add to the money in Make, hence the lower limit of 0. The rank uses
    // the full cost, so it does not improve as other cafés save up.
    purchases.push_back({.cafe = CAFE, .price = std::max(0.0, missing), .rank = data._pCost() * CAFE_WEIGHT});
}
}  // namespace

std::string Purchase::Describe() const {
    // The order of these tests matters: a zone purchase has no area either, and only a café
    // purchase has neither.
    if (zone) return "zone " + zone->Name();
    if (!area) return EnumText(cafe);
    const Ref<Tile> table = area.As<Tile>();
    // Here the table itself is the purchase, with no level or track to name.
    if (table && !table->IsBought()) return "a table";
    const std::string name = table ? table->_pName() : area->Name();
    return track == Track::NULL_ ? fmt::format("level {} of {}", level, name)
                                 : fmt::format("{} of {}", EnumText(track), name);
}

std::vector<Purchase> ShoppingList::Make() {
    Purchases purchases = AllInOpenCafe();
    AddCafeForSale(purchases);
    std::ranges::stable_sort(purchases, {}, &Purchase::rank);
    double money = CurrencyController::_pInstance()->_pMoney();
    // The predicate takes off each price as the search moves along, so it must run once per entry,
    // in order. With 100 and prices of 30, 50, 40 and 5 it stops at the 40, as only 20 is left.
    // The 5 is dropped as well, and the 20 is saved. Spending down to exactly 0 is allowed.
    const auto tooDear =
        std::ranges::find_if(purchases, [&](const Purchase& next) { return (money -= next.price) < 0; });
    purchases.erase(tooDear, purchases.end());
    return purchases;
}

bool ShoppingList::IsCafeMaxed() { return AllInOpenCafe().empty(); }
