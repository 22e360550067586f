#pragma once

#include <algorithm>

#include "platform/base/Maths.h"

namespace Extensions {

/// The smallest rectangle that holds both.
inline Rect Combine(const Rect& thisRect, const Rect& otherRect) {
    const float x = std::min(thisRect.x, otherRect.x), y = std::min(thisRect.y, otherRect.y);
    return {x, y, std::max(thisRect.x + thisRect.width, otherRect.x + otherRect.width) - x,
            std::max(thisRect.y + thisRect.height, otherRect.y + otherRect.height) - y};
}

}  // namespace Extensions
