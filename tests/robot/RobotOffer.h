#pragma once

#include <optional>
#include <string>

#include "gamedata/GameDefines.h"
#include "platform/object/Ref.h"

class CafeAreaBase;
class TableZone;

/// Something that the open café sells for money: a zone, an area's next level, or the next step of one of its tracks.
struct RobotOffer {
    using Track = GameDefines::EAreaUpgradeType;

    /// The one with the lowest weighted price, whether or not the money is there. None in a finished café.
    static std::optional<RobotOffer> Best();

    bool IsTableLevel() const;
    std::string Describe() const;
    bool operator==(const RobotOffer&) const = default;

    Ref<TableZone> zone;
    Ref<CafeAreaBase> area;
    /// NULL_ for the area's level.
    Track track = Track::NULL_;
    double price = 0;
    double weight = 1;
};
