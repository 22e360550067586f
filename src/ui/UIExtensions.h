#pragma once

#include "platform/base/Maths.h"

class ScrollView;
class SceneObject;
class UiRect;

/// Helps screens to scroll to an element.
class UIExtensions {
public:
    /// The upright box round a rectangle, in the space of another object.
    static Rect TransformBoundsTo(const UiRect* source, const SceneObject& target);
    /// A distance as a share of the way that can be scrolled; 0 when all is seen anyway. Axis 0 is across, 1 is down.
    static float NormalizeScrollDistance(const ScrollView& scrollView, int axis, float distance);
    /// The element gets into the middle of the view, as far as the content reaches.
    static void ScrollToCenterVertical(ScrollView& scrollView, const UiRect& target);
    static void ScrollToCenterHorizontal(ScrollView& scrollView, const UiRect& target);

private:
    static float CentredPosition(const ScrollView& scrollView, int axis, const UiRect& target);
};
