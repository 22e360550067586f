/*
 * Answers questions about goals by searching the open café's tables and zones in their listed
 * order, and by translating between goal types and upgrade tracks. It keeps no state, so each
 * answer reflects the café at the time of the call. Without a café the searches come back empty.
 */
#include "economy/goals/GoalTables.h"

#include <utility>

#include "cafe/CafeController.h"
#include "cafe/areas/CafeAreaUpgrade.h"
#include "cafe/tables/TableZone.h"
#include "cafe/tables/Tile.h"

namespace {

// Read in both directions, so a goal type and a track may each appear once: the first match wins.
constexpr std::pair<Goal::EGoalType, GameDefines::EAreaUpgradeType> TRACKS_OF_GOALS[] = {
    {Goal::EGoalType::UPGRADE_SEATING, GameDefines::EAreaUpgradeType::SEAT},
    {Goal::EGoalType::UPGRADE_DECOR, GameDefines::EAreaUpgradeType::DECOR},
    {Goal::EGoalType::UPGRADE_CUTLERY, GameDefines::EAreaUpgradeType::CONDIMENT},
    {Goal::EGoalType::UPGRADE_LIGHTING, GameDefines::EAreaUpgradeType::LIGHTING},
    {Goal::EGoalType::UPGRADE_INTERIOR_DESIGN, GameDefines::EAreaUpgradeType::INTERIOR_DESIGN},
};

template <class Test>
Ref<Tile> FirstTileThat(Test test) {
    if (!CafeController::_pExists()) return {};
    for (const Ref<Tile>& tile : CafeController::_pInstance()->_pTiles()) {
        if (tile && test(*tile)) return tile;
    }
    return {};
}

}  // namespace

std::optional<GameDefines::EAreaUpgradeType> GoalTables::TrackOf(Goal::EGoalType type) {
    for (const auto& [goalType, track] : TRACKS_OF_GOALS) {
        if (goalType == type) return track;
    }
    return std::nullopt;
}

std::optional<Goal::EGoalType> GoalTables::GoalTypeOf(GameDefines::EAreaUpgradeType track) {
    for (const auto& [goalType, goalTrack] : TRACKS_OF_GOALS) {
        if (goalTrack == track) return goalType;
    }
    return std::nullopt;
}

bool GoalTables::IsTableOf(const Goal& goal, const Tile& tile) {
    // Tiles count from 0 and goals from 1: the tile numbered 2 is table 3 to a goal.
    return goal._pTableNumber() == tile._pTableNumber() + 1;
}

bool GoalTables::HasReachedTarget(const Goal& goal, const Tile& tile) {
    const auto type = TrackOf(goal._pType());
    const auto track = type ? tile.GetAreaUpgrade(*type) : nullptr;
    // Levels are stored from 0 as well, so a target of 3 is reached at a stored level of 2. A goal
    // type without a track, or a table that lacks the track, counts as not reached.
    return track && goal._pTargetValue() <= track->_pLevel() + 1;
}

Ref<Tile> GoalTables::FindTableOf(const Goal& goal) {
    return FirstTileThat([&](const Tile& tile) { return tile.IsBought() && IsTableOf(goal, tile); });
}

Ref<Tile> GoalTables::FirstBought() {
    return FirstTileThat([](const Tile& tile) { return tile.IsBought(); });
}

Ref<Tile> GoalTables::FirstForSale() {
    return FirstTileThat([](const Tile& tile) { return !tile.IsBought(); });
}

Ref<TableZone> GoalTables::FirstLockedZone() {
    if (!CafeController::_pExists()) return {};
    for (const Ref<TableZone>& zone : CafeController::_pInstance()->_pTableZones()) {
        if (zone && !zone->_pIsUnlocked()) return zone;
    }
    return {};
}
