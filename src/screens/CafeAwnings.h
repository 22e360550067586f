#pragma once

#include <vector>

#include "gamedata/GameDefines.h"
#include "platform/base/Colour.h"
#include "platform/object/DataAsset.h"

/// The stripes of each café's awnings: the asset "cafe-awnings".
class CafeAwnings final : public DataAsset {
public:
    struct Stripes {
        GameDefines::ECafe _cafe = GameDefines::ECafe::NULL_;
        Colour _top, _bottom;
        RECORD(_cafe, _top, _bottom)
    };

    /// For all awnings, from now on.
    static void Use(GameDefines::ECafe cafe);

private:
    std::vector<Stripes> _awnings;

    FIELDS(DataAsset, _awnings)
};
