#pragma once

#include <optional>

#include "economy/goals/Goal.h"
#include "gamedata/GameDefines.h"
#include "platform/object/Ref.h"

class TableZone;
class Tile;

/// The tables of the open café, and their tracks, as goals name them.
namespace GoalTables {

/// None for a goal that is not about one of a table's tracks.
std::optional<GameDefines::EAreaUpgradeType> TrackOf(Goal::EGoalType type);
/// None for a track that no goal is about.
std::optional<Goal::EGoalType> GoalTypeOf(GameDefines::EAreaUpgradeType track);

bool IsTableOf(const Goal& goal, const Tile& tile);
/// Whether the goal's track has reached its target on this table.
bool HasReachedTarget(const Goal& goal, const Tile& tile);

/// Empty while it has not been bought.
Ref<Tile> FindTableOf(const Goal& goal);
Ref<Tile> FirstBought();
Ref<Tile> FirstForSale();
/// It has to be opened before there are more tables for sale.
Ref<TableZone> FirstLockedZone();

}  // namespace GoalTables
