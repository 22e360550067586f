#pragma once

#include <vector>

#include "platform/base/Colour.h"
#include "platform/object/ClassRegistry.h"

/// Colours along a way from 0 to 1, as a field: {"keys": [{"at": 0, "colour": "#FFD56B"}, {"at": 1, ...}]}.
struct ColourGradient {
    struct Key {
        float at = 0;
        Colour colour;
        RECORD(at, colour)
    };
    /// In rising order.
    std::vector<Key> keys;

    /// Before the first key and after the last, their colour. White without keys.
    Colour At(float place) const;

    RECORD(keys)
};
