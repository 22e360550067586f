#pragma once

#include "platform/object/Component.h"

/// What screen canvases are seen through. It looks straight at them, so the depth of a place does not matter.
class UiCamera final : public Component {
public:
    /// In pixels from the window's lower left corner.
    static Vec2 ToPixels(Vec3 world);
    /// On the plane of the screen canvases.
    static Vec3 ToWorld(Vec2 pixels);
    /// How large one unit of a screen canvas is.
    static float PixelsPerUnit();

    FIELDS(Component)
};
