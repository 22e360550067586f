/*
 * Sets the rectangle's size from its proportion when enabled, resized or edited. Two ways keep one
 * side and derive the other; the rest measure the parent, and do nothing without one.
 */
#include "platform/ui/AspectFitter.h"

#include "platform/object/Registration.h"

REGISTER(AspectFitter)

void AspectFitter::OnEnable() {
    UiPart::OnEnable();
    Fit();
}

void AspectFitter::Fit() {
    if (_aspect <= 0) return;
    UiRect& rect = Rectangle();
    const Vec2 size = rect.Size();
    if (_way == Way::WIDTH_DECIDES) {
        rect.SetHeight(size.x / _aspect);
    } else if (_way == Way::HEIGHT_DECIDES) {
        rect.SetWidth(size.y * _aspect);
    } else if (const UiRect* parent = rect.Parent()) {
        const Vec2 room = parent->Size();
        // In a room of 200 by 100 with aspect 1, INSIDE fills the height, 100 by 100, and AROUND
        // the width, 200 by 200.
        const bool isWidthFull = (room.x < room.y * _aspect) == (_way == Way::INSIDE);
        rect.SetAnchors(Vec2(0), Vec2(1));
        rect.SetSize(isWidthFull ? Vec2(room.x, room.x / _aspect) : Vec2(room.y * _aspect, room.y));
        rect.SetAnchoredPosition(Vec2(0));
    }
}
