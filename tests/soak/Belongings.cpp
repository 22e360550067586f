/*
 * Turns the state of the running game into maps from names to numbers, so that two moments can be
 * compared without knowing what a number means. Things gathers unlocks, levels and claimed
 * rewards, and leaves the open café to AddOpenCafe; Balances does the same for gold, money and
 * happiness. Both ask controllers that may not be ready while a scene starts, so AreLoaded has to
 * be asked first.
 */
#include "tests/soak/Belongings.h"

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
#include "core/startup/InitialisationFacade.h"
#include "economy/buffs/BuffModifierController.h"
#include "economy/currency/CurrencyController.h"
#include "economy/happiness/HappinessController.h"
#include "economy/inventory/InteriorDesignController.h"
#include "economy/inventory/InventoryController.h"
#include "economy/inventory/ResearchController.h"
#include "flow/GameController.h"
#include "gamedata/GlobalDefines.h"
#include "tests/soak/Trial.h"
#include "tutorial/FtueController.h"

namespace {
using Belongings::Counts;

/// Sums of money are rounded on their way.
constexpr double ROUNDING = 1e-9;

void AddArea(Counts& things, const std::string& name, const CafeAreaBase& area) {
    things[name] = area._pLevel();
    for (const auto& track : area._pUpgrades())
        things[name + " " + EnumText(track->_pUpgradeType())] = track->_pLevel();
}

void AddRoad(Counts& things, const std::string& cafe) {
    const HappinessController& road = *HappinessController::_pInstance();
    things[cafe + " road stage"] = road._pCurrentHappinessIndex();
    // The reference stays valid while the map grows. It starts at 0 and each claimed reward adds
    // 1, so three claimed stages give 3.
    double& vipRewards = things[cafe + " road rewards for VIPs"];
    for (int stage = 0; stage < road._pMaxHappinesStage(); ++stage) vipRewards += road.HasClaimedReward(stage, true);
}

void AddOpenCafe(Counts& things) {
    const std::string cafe = EnumText(GameController::_pCurrentCafe());
    for (const Ref<TableZone>& zone : CafeController::_pInstance()->_pTableZones()) {
        const std::string name = cafe + " " + EnumText(zone->_pPosition());
        things[name] = zone->_pIsUnlocked();
        // Tables are named by their place in the zone, so counts can only be compared while the
        // order of the tiles stays the same.
        for (int place = 0; const Ref<Tile>& table : zone->Tiles()) {
            const std::string tableName = fmt::format("{} table {}", name, place++);
            // Entered even in a locked zone, so that the name is known before the table is bought.
            // The auditor sees no gain in a name that is new to it. In an unlocked zone AddArea
            // replaces the value with the real level.
            things[tableName] = CafeAreaBase::NOT_BOUGHT;
            if (zone->_pIsUnlocked()) AddArea(things, tableName, *table);
        }
    }
    const Ref<CafeAreaBase> areas[] = {Kitchen::_pInstance(), Bar::_pInstance(), Management::_pInstance(),
                                       FrontOfHouse::_pInstance()};
    for (const Ref<CafeAreaBase>& area : areas) AddArea(things, cafe + " " + EnumText(area->_pAreaType()), *area);
    AddRoad(things, cafe);

    // A research is as good as its item.
    things[cafe + " items"] =
        InventoryController::_pNumCurrentCafeInventoryItems() +
        (ResearchController::_pInstance()->_pResearchState() != ResearchController::EResearchState::WAITING);
    // From here on the names carry no café, so these values are compared from one café to the next
    // as well.
    things["interior design"] = InteriorDesignController::_pLevel();
    things["lessons"] = FtueController::_pCompletedModulesCount();
    for (const auto& [name, value] : TableOf<GameDefines::EBuffModifierType>().Members()) {
        things[std::string(name)] =
            BuffModifierController::IsBuffModifierActive(static_cast<GameDefines::EBuffModifierType>(value));
    }
}
}  // namespace

bool Belongings::AreLoaded() {
    const bool isStarting = InitialisationFacade::_pExists() && !InitialisationFacade::_pInstance()->_pHasFinished();
    // Without a startup facade nothing counts as starting. A café controller without an open café
    // means that the café is not ready; with no such controller, only what lies outside a café is
    // asked for.
    return CurrencyController::_pExists() && !isStarting && (Trial::IsCafeOpen() || !CafeController::_pExists());
}

Counts Belongings::Things() {
    Counts things;
    for (const GameDefines::ECafe cafe : GlobalDefines::CAFES)
        things[EnumText(cafe) + " unlocked"] = GameController::IsCafeUnlocked(cafe);
    if (Trial::IsCafeOpen()) AddOpenCafe(things);
    return things;
}

Counts Belongings::Balances() {
    const CurrencyController::Balances purse = CurrencyController::_pInstance()->BalancesOnceLanded();
    Counts balances{{"gold", purse.gold}};
    for (const auto& [cafe, money] : purse.money) balances[EnumText(cafe) + " money"] = money;
    if (Trial::IsCafeOpen()) {
        balances[EnumText(GameController::_pCurrentCafe()) + " happiness"] =
            static_cast<double>(HappinessController::_pInstance()->_pCurrentHappinessValue());
    }
    return balances;
}

std::vector<std::string> Belongings::Differences(const Counts& before, const Counts& after) {
    std::vector<std::string> lines;
    for (const auto& [name, count] : after) {
        const auto old = before.find(name);
        // The tolerance grows with the old value: 2e9 may differ by 2, while any change from 0 is
        // shown. Names that only one side has are passed over, such as those of a café that has
        // been left.
        if (old == before.end() || std::abs(count - old->second) <= ROUNDING * std::abs(old->second)) continue;
        lines.push_back(fmt::format("{}: {} for {}", name, count, old->second));
    }
    return lines;
}
