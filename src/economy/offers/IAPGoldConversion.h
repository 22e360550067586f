#pragma once

#include <vector>

#include "gamedata/GameDefines.h"
#include "platform/object/DataAsset.h"

/// The gold that a bundle gives in place of a modifier that the player owns already.
class IAPGoldConversion final : public DataAsset {
public:
    struct GoldConversion {
        GameDefines::EBuffModifierType _pType() const { return _type; }
        double _pGold() const { return _gold; }

        GameDefines::EBuffModifierType _type = GameDefines::EBuffModifierType::NULL_;
        double _gold = 0;
        RECORD(_type, _gold)
    };

    /// 0 for a modifier without a row.
    double GetGold(GameDefines::EBuffModifierType type) const;

private:
    std::vector<GoldConversion> _goldConversions;

    FIELDS(DataAsset, _goldConversions)
};
