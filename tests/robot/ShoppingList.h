#pragma once

#include <string>
#include <vector>

#include "gamedata/GameDefines.h"
#include "platform/object/Ref.h"

class CafeAreaBase;
class TableZone;

/// Something that the robot can buy for money: a zone, a table, levels of an area, a step of a track, or a café.
struct Purchase {
    using Track = GameDefines::EAreaUpgradeType;

    std::string Describe() const;

    Ref<TableZone> zone;
    Ref<CafeAreaBase> area;
    /// NULL_ for the area itself and its levels.
    Track track = Track::NULL_;
    /// The area's level afterwards.
    int level = 0;
    GameDefines::ECafe cafe = GameDefines::ECafe::NULL_;
    /// What it takes of the open café's money.
    double price = 0;
    /// The price, weighted by how little the robot cares for such things. The lowest is bought first.
    double rank = 0;
};

/// How the robot spends money: it buys by rank, and saves for the first thing that it cannot pay.
namespace ShoppingList {

/// What it can buy now, best first. It may fetch these in any order, since the money covers them all.
std::vector<Purchase> Make();
/// The open café has nothing left to sell.
bool IsCafeMaxed();

}  // namespace ShoppingList
