/*
 * Sets the rectangle's length along one axis to what its layout wish holds, and leaves a free axis
 * as it is.
 */
#include "platform/ui/ContentFitter.h"

#include "platform/object/Registration.h"

REGISTER(ContentFitter)

void ContentFitter::Fit(int axis) const {
    const Length length = axis == 0 ? _width : _height;
    if (length == Length::FREE) return;
    UiRect& rect = Rectangle();
    Vec2 size = rect.Size();
    size[axis] = length == Length::LEAST ? rect.Wish(axis).least : rect.Wish(axis).wished;
    rect.SetSize(size);
}
