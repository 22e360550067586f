/*
 * Replaces the wish that the other parts worked out, number by number, and leaves it alone where
 * its own number is below 0.
 */
#include "platform/ui/LayoutElement.h"

#include "platform/object/Registration.h"

REGISTER(LayoutElement)

void LayoutElement::Measure(int axis, LayoutWish& wish) const {
    if (_minSize[axis] >= 0) wish.least = _minSize[axis];
    if (_preferredSize[axis] >= 0) wish.wished = _preferredSize[axis];
    if (_flexibleSize[axis] >= 0) wish.greed = _flexibleSize[axis];
    // A least size of 80 lifts a wished 50 to 80.
    wish.wished = glm::max(wish.wished, wish.least);
}
