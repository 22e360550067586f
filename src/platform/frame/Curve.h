#pragma once

#include <optional>
#include <vector>

#include "platform/base/Ease.h"
#include "platform/base/Maths.h"

class ValueType;
template <class T>
const ValueType& ValueTypeOf();

/// A value over time, drawn smoothly through keys; it is a field type. In files a list of times and values, where a key
/// may say how it is reached: [[0, 0], [0.3, 1.2], [1, 1, "OUT_BOUNCE"]].
template <class Value>
struct CurveOf {
    struct Key {
        float time = 0;
        Value value{0};
        std::optional<Ease> ease = {};
    };
    /// In the order of their times.
    std::vector<Key> keys;

    /// Before the first key and after the last one their values hold. Without keys it is 0.
    Value At(float time) const;
};

using Curve = CurveOf<float>;
extern template struct CurveOf<float>;
template <>
const ValueType& ValueTypeOf<Curve>();

/// Up to four numbers: [[0, [0, 90, 0]], ...]; a single number counts for all of them, "#FFD56B" is a colour.
using WideCurve = CurveOf<Vec4>;
extern template struct CurveOf<Vec4>;
template <>
const ValueType& ValueTypeOf<WideCurve>();
