#pragma once

#include "platform/base/Maths.h"
#include "platform/object/Ref.h"

class SceneObject;

/// A touch, or the held mouse button, as the hooks OnPointer... and OnDrag... get it.
struct PointerEvent {
    /// The touch's number; 0 for the mouse.
    long long pointer = 0;
    /// In pixels from the lower left corner of the window.
    Vec2 position{0};
    Vec2 delta{0};
    Vec2 pressPosition{0};
    /// What was pressed at first, until the touch ends.
    Ref<SceneObject> pressed;
    /// What is under the touch now.
    Ref<SceneObject> over;
    /// The point in the world that was hit.
    Vec3 worldPosition{0};
    bool isDragging = false;
};
