#pragma once

#include "gamedata/GameDefines.h"
#include "platform/object/Ref.h"

class CafeAreaBase;
class Tile;

/// Builds up the open café as a player would, but for nothing and at once.
namespace CafeSetUp {

constexpr int ALL_TABLES = 15, MOST_SEATS = 4;

void SkipLessons();
/// Goals are still completed, but their popup stays away until the café is loaded again. Buying for nothing does this.
void SilenceGoals();
/// The next free place, in a zone that is opened for it if need be. The expansion offer is ended, or its popup would
/// cover the café after the fourth table.
Ref<Tile> BuyTable(int seats = 1);
/// Up to the last level that is for sale.
void BuyTrack(CafeAreaBase& area, GameDefines::EAreaUpgradeType track);
/// Every table with all its seats and things, all staff, and all areas at their last level.
void BuyEverything();
/// The tab comes up now, in place of any other. Its boost must not be running.
void BringAdvertTab(GameDefines::EBoostType type);

}  // namespace CafeSetUp
