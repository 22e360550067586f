#pragma once

#include <algorithm>

#include "platform/base/Maths.h"

class UiRect;

namespace Extensions {

/// The smallest rectangle that holds both.
inline Rect Combine(const Rect& thisRect, const Rect& otherRect) {
    const float x = std::min(thisRect.x, otherRect.x), y = std::min(thisRect.y, otherRect.y);
    return {x, y, std::max(thisRect.x + thisRect.width, otherRect.x + otherRect.width) - x,
            std::max(thisRect.y + thisRect.height, otherRect.y + otherRect.height) - y};
}

/// In pixels, with y counted from the window's lower edge or from its upper one. Without a canvas, world units count as
/// pixels.
Rect GetScreenSpaceRect(const UiRect& rt, bool isZeroBottom = false);

}  // namespace Extensions
