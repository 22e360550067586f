/*
 * Finds an element's rectangle through its canvas, or else from the box around its world corners.
 */
#include "core/helpers/RectExtensions.h"

#include "platform/input/Screen.h"
#include "platform/render/Mesh.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/UiRect.h"

namespace {
Rect WorldRectOf(const UiRect& rt) {
    Bounds box;
    for (const Vec3 corner : rt.WorldCorners()) box.Add(corner);
    return {box.low.x, box.low.y, box.Size().x, box.Size().y};
}
}  // namespace

Rect Extensions::GetScreenSpaceRect(const UiRect& rt, bool isZeroBottom) {
    Rect rect = rt.FindCanvas() ? rt.ScreenRect() : WorldRectOf(rt);
    // Measures from the top instead: height 1080, y 100 and a rectangle 50 high give 930.
    if (!isZeroBottom) rect.y = Screen::Size().y - rect.y - rect.height;
    return rect;
}
