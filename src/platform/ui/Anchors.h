#pragma once

#include "platform/base/Maths.h"

class ValueType;
template <class T>
const ValueType& ValueTypeOf();

/// The part of its parent that a rectangle holds on to: shares from the parent's lower left corner.
/// Where both are equal, it keeps its size; where they differ, it grows with the parent.
///
/// In files four numbers, [left, bottom, right, top], or a name: one of the nine places ("TOP_LEFT", "MIDDLE", ...),
/// "ACROSS_TOP", "ACROSS", "ACROSS_BOTTOM" (as wide as the parent), "DOWN_LEFT", "DOWN", "DOWN_RIGHT" (as high), or
/// "ALL".
struct Anchors {
    Vec2 min{0, 1}, max{0, 1};

    bool operator==(const Anchors&) const = default;
};

template <>
const ValueType& ValueTypeOf<Anchors>();
