/*
 * Works out scroll positions that bring an element to the middle of a view. CentredPosition
 * measures how far apart the two middles are in the viewport's space, NormalizeScrollDistance
 * turns that into a share of the scrollable way, and the two public scroll methods apply the
 * result.
 */
#include "ui/UIExtensions.h"

#include "platform/ui/ScrollView.h"

Rect UIExtensions::TransformBoundsTo(const UiRect* source, const SceneObject& target) {
    return source ? source->BoundsIn(target) : Rect();
}

float UIExtensions::NormalizeScrollDistance(const ScrollView& scrollView, int axis, float distance) {
    const UiRect& view = scrollView.Viewport();
    const Rect content = TransformBoundsTo(scrollView.Content().Get(), view.Object());
    const float hidden = axis == 0 ? content.width - view.Width() : content.height - view.Height();
    // Content of 1000 in a view of 400 hides 600, so a distance of 150 gives 0.25. Almost nothing
    // hidden would mean dividing by about zero, hence the 0.
    return std::abs(hidden) < 0.01f ? 0 : distance / hidden;
}

float UIExtensions::CentredPosition(const ScrollView& scrollView, int axis, const UiRect& target) {
    const UiRect& view = scrollView.Viewport();
    const auto middle = [axis](const Rect& rect) {
        return axis == 0 ? rect.x + rect.width / 2 : rect.y + rect.height / 2;
    };
    const float offset = middle(view.LocalRect()) - middle(target.BoundsIn(view.Object()));
    const float position = axis == 0 ? scrollView.HorizontalPosition() : scrollView.VerticalPosition();
    // With the view's middle at 200 and the element's at 350, offset is -150; in the sizes above,
    // a position of 0.2 becomes 0.45. The clamp stops at the content's ends.
    return glm::clamp(position - NormalizeScrollDistance(scrollView, axis, offset), 0.0f, 1.0f);
}

void UIExtensions::ScrollToCenterVertical(ScrollView& scrollView, const UiRect& target) {
    scrollView.SetVerticalPosition(CentredPosition(scrollView, 1, target));
}

void UIExtensions::ScrollToCenterHorizontal(ScrollView& scrollView, const UiRect& target) {
    scrollView.SetHorizontalPosition(CentredPosition(scrollView, 0, target));
}
