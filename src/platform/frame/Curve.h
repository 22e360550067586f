#pragma once

#include <optional>
#include <vector>

#include "platform/base/Ease.h"

class ValueType;

/// A number over time, drawn smoothly through keys; it is a field type. In files a list of times and values, where a key
/// may say how it is reached: [[0, 0], [0.3, 1.2], [1, 1, "OUT_BOUNCE"]].
struct Curve {
    struct Key {
        float time = 0;
        float value = 0;
        std::optional<Ease> ease = {};
    };
    /// In the order of their times.
    std::vector<Key> keys;

    /// Before the first key and after the last one their values hold. Without keys it is 0.
    float At(float time) const;
};

template<class T> const ValueType& ValueTypeOf();
template<> const ValueType& ValueTypeOf<Curve>();
