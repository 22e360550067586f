/*
 * Converts between world places and window pixels, with the world's origin in the middle of the
 * window.
 */
#include "platform/ui/UiCamera.h"

#include "platform/input/Screen.h"
#include "platform/object/Registration.h"
#include "platform/ui/Canvas.h"

REGISTER(UiCamera)

float UiCamera::PixelsPerUnit() {
    const Vec2 pixels = Screen::Size() / Canvas::LEAST_SIZE;
    // The tighter direction decides: ratios of 2 and 1.5 give 1.5. The lower bound keeps ToWorld
    // from dividing by zero.
    return glm::max(glm::min(pixels.x, pixels.y), 1e-4f);
}

Vec2 UiCamera::ToPixels(Vec3 world) {
    return Vec2(world) * Canvas::UNITS_PER_METRE * PixelsPerUnit() + Screen::Size() / 2.0f;
}

Vec3 UiCamera::ToWorld(Vec2 pixels) {
    return {(pixels - Screen::Size() / 2.0f) / (Canvas::UNITS_PER_METRE * PixelsPerUnit()), 0};
}
