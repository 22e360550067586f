#pragma once

#include "platform/base/Enum.h"
#include "platform/base/Maths.h"

/// Nine places in a rectangle.
ENUM(Alignment, TOP_LEFT, TOP, TOP_RIGHT, LEFT, MIDDLE, RIGHT, BOTTOM_LEFT, BOTTOM, BOTTOM_RIGHT)

/// As shares of the rectangle, from its lower left corner.
inline Vec2 ShareOf(Alignment alignment) {
    const int place = static_cast<int>(alignment);
    return {static_cast<float>(place % 3) / 2, 1 - static_cast<float>(place / 3) / 2};
}
