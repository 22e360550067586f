/*
 * Gathers what the open café still sells and picks the offer whose price times weight is lowest.
 * An unbought area gives one offer, a bought one its next level and a step for each unfinished
 * track, and locked zones come last. Weights steer only the choice; the price in the offer stays
 * what the game asks. Nothing is kept between calls, so prices are as fresh as the call.
 */
#include "tests/robot/RobotOffer.h"

#include <fmt/format.h>

#include <algorithm>
#include <vector>

#include "cafe/CafeController.h"
#include "cafe/areas/CafeAreaUpgrade.h"
#include "cafe/areas/FrontOfHouse.h"
#include "cafe/areas/Management.h"
#include "cafe/kitchen/Bar.h"
#include "cafe/kitchen/Kitchen.h"
#include "cafe/tables/TableZone.h"
#include "cafe/tables/Tile.h"
#include "gamedata/CafeData.h"
#include "gamedata/GlobalDefines.h"

namespace {
using Offers = std::vector<RobotOffer>;
using AreaType = GameDefines::EAreaType;

// A higher weight makes a thing look dearer. At a price of 10, a table's level counts as 3000,
// another area's level as 100, a track's step as 10 and a new table as 5.
constexpr double TABLE_LEVEL_WEIGHT = 300, AREA_LEVEL_WEIGHT = 10;
/// Tables, zones and waiters.
constexpr double GROWTH_WEIGHT = 0.5;

void AddArea(Offers& offers, Ref<CafeAreaBase> area, int levels, double levelWeight) {
    if (!area->IsBought()) {
        offers.push_back({.area = area, .price = area->GetAreaUpgradeCost(), .weight = GROWTH_WEIGHT});
        return;
    }
    // Levels count from 0, so with 5 levels the last is 4 and nothing more is offered there.
    if (area->_pLevel() < levels - 1)
        offers.push_back({.area = area, .price = area->GetAreaUpgradeCost(), .weight = levelWeight});
    for (const auto& upgrade : area->_pUpgrades()) {
        const RobotOffer::Track track = upgrade->_pUpgradeType();
        int level = 0, highest = 0;
        area->GetAreaUpgradeLevels(track, level, highest);
        // The game as a whole sets no limit to the tracks of a table: the café does.
        if (area->_pAreaType() == AreaType::TABLE) highest = upgrade->_pMaxLevel() - 1;
        if (level >= highest) continue;
        const bool isWaiter = area->_pAreaType() == AreaType::MANAGEMENT && track == RobotOffer::Track::EXTRA_STAFF;
        offers.push_back({.area = area,
                          .track = track,
                          .price = upgrade->GetUpgradeCostMoney(),
                          .weight = isWaiter ? GROWTH_WEIGHT : 1});
    }
}

void AddZones(Offers& offers, const CafeController& cafe) {
    const CafeData& data = *cafe._pCafeData();
    for (const Ref<TableZone>& zone : cafe._pTableZones()) {
        if (zone->_pIsUnlocked()) continue;
        const bool isLeft = zone->_pPosition() == TableZone::EPosition::LEFT;
        const double price = isLeft ? data._pLeftTableZoneCost() : data._pRightTableZoneCost();
        offers.push_back({.zone = zone, .price = price, .weight = GROWTH_WEIGHT});
    }
}
}  // namespace

std::optional<RobotOffer> RobotOffer::Best() {
    const CafeController& cafe = *CafeController::_pInstance();
    Offers offers;
    for (const Ref<Tile>& place : cafe._pTiles()) {
        if (!place->_pIshidden()) AddArea(offers, place, GlobalDefines::MAX_TABLE_LEVEL, TABLE_LEVEL_WEIGHT);
    }
    AddArea(offers, Kitchen::_pInstance(), GlobalDefines::MAX_KITCHEN_LEVEL, AREA_LEVEL_WEIGHT);
    AddArea(offers, Bar::_pInstance(), GlobalDefines::MAX_BAR_LEVEL, AREA_LEVEL_WEIGHT);
    AddArea(offers, FrontOfHouse::_pInstance(), GlobalDefines::MAX_FRONTOFHOUSE_LEVEL, AREA_LEVEL_WEIGHT);
    AddArea(offers, Management::_pInstance(), GlobalDefines::MAX_MANAGEMENT_LEVEL, AREA_LEVEL_WEIGHT);
    AddZones(offers, cafe);
    if (offers.empty()) return {};
    // Of equal offers the first one in the list wins, so tables come before the kitchen and zones
    // come last. An empty list has no minimum, hence the return above.
    return std::ranges::min(offers, {}, [](const RobotOffer& offer) { return offer.price * offer.weight; });
}

bool RobotOffer::IsTableLevel() const {
    // An offer for an unbought place has the track NULL_ as well, so only IsBought tells a level
    // from a new table. It is asked at the time of this call, not when the offer was made.
    return area && area->_pAreaType() == AreaType::TABLE && area->IsBought() && track == Track::NULL_;
}

std::string RobotOffer::Describe() const {
    // Zones and unbought areas have no track either, and so also read as "level".
    return fmt::format("{} of {} for {:.0f}", track == Track::NULL_ ? "level" : EnumText(track),
                       zone ? zone->Name() : area->Name(), price);
}
