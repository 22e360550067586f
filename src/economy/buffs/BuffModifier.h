#pragma once

#include <algorithm>

#include "gamedata/GameDefines.h"
#include "platform/object/DataAsset.h"

/// How strong one buff is and, for a timed boost, how long it lasts.
class BuffModifier final : public DataAsset {
public:
    GameDefines::EBuffModifierType _pType() const { return _type; }
    /// Percentage points of earnings, or seconds of the offline cap.
    double _pAddition() const { return _addition; }
    double _pMultiplier() const { return _multiplier; }
    void _pMultiplier(double value) { _multiplier = value; }
    /// The seconds that one grant adds.
    double _pDuration() const { return _duration; }
    void _pDuration(double value) { _duration = value; }
    /// The seconds up to which grants stack; never less than one grant.
    double _pMax() const { return std::max(_duration, _max); }
    void _pMax(double value) { _max = value; }

private:
    GameDefines::EBuffModifierType _type = GameDefines::EBuffModifierType::NULL_;
    double _addition = 0;
    double _multiplier = 0;
    double _duration = 0;
    double _max = 0;

    FIELDS(DataAsset, _type, _addition, _multiplier, _duration, _max)
};
