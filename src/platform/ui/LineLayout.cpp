/*
 * Lays children out in a line. Measure adds up their wishes along it and takes the largest across
 * it; Arrange divides the room by the same wishes. Both ask WishOf, so that they agree on children
 * that keep their size.
 */
#include "platform/ui/LineLayout.h"

#include <algorithm>

#include "platform/object/Registration.h"

REGISTER(LineLayout)

LayoutWish LineLayout::WishOf(const UiRect& child, int axis) const {
    LayoutWish wish = child.Wish(axis);
    // A child that keeps its size wants exactly that, neither less nor more. If the layout fills,
    // it still gets greed below: its slot grows and the child is aligned within.
    if (!Sizes(axis)) wish = {child.Size()[axis], child.Size()[axis], 0};
    if (Fills(axis)) wish.greed = std::max(wish.greed, 1.0f);
    return wish;
}

void LineLayout::Measure(int axis, LayoutWish& wish) const {
    LayoutWish all;
    const std::vector<UiRect*>& children = Children();
    for (const UiRect* child : children) {
        const LayoutWish one = WishOf(*child, axis);
        const bool isAlong = axis == Axis();
        all.least = isAlong ? all.least + one.least : std::max(all.least, one.least);
        all.wished = isAlong ? all.wished + one.wished : std::max(all.wished, one.wished);
        all.greed = isAlong ? all.greed + one.greed : std::max(all.greed, one.greed);
    }
    // Three children have two gaps. Without the check for none, the unsigned size() - 1 would wrap
    // round.
    const float gaps = axis == Axis() && !children.empty() ? _spacing * static_cast<float>(children.size() - 1) : 0;
    const float around = Padding(axis) + gaps;
    wish.least = std::max(wish.least, all.least + around);
    wish.wished = std::max(wish.wished, all.wished + around);
    wish.greed = std::max(wish.greed, all.greed);
}

void LineLayout::Arrange(int axis) {
    const std::vector<UiRect*>& children = Children();
    if (children.empty()) return;
    const float room = Rectangle().Size()[axis] - Padding(axis), start = PaddingBefore(axis), share = AlignedAt(axis);
    const auto placeIn = [&](UiRect& child, float from, float slot) {
        const float length = Sizes(axis) ? slot : child.Size()[axis];
        PlaceChild(child, axis, from + (slot - length) * share, length);
    };
    if (axis != Axis()) {
        for (UiRect* child : children) {
            const LayoutWish wish = WishOf(*child, axis);
            // The upper bound is raised to the least size, since clamp needs its bounds in order.
            // A child that needs more than the room sticks out.
            const float length = wish.greed > 0 ? std::max(room, wish.least)
                                                : std::clamp(wish.wished, wish.least, std::max(room, wish.least));
            placeIn(*child, start + (room - length) * share, length);
        }
        return;
    }

    LayoutWish all;
    for (const UiRect* child : children) {
        const LayoutWish wish = WishOf(*child, axis);
        all = {all.least + wish.least, all.wished + wish.wished, all.greed + wish.greed};
    }
    const float free = room - _spacing * static_cast<float>(children.size() - 1);
    const float left = std::max(free - all.wished, 0.0f);
    // How far all go from least to wished: with 100 and 200 in sum and 150 free, each gets half of
    // its difference. Equal sums give 1 and avoid a division by zero.
    const float wishShare =
        all.wished > all.least ? std::clamp((free - all.least) / (all.wished - all.least), 0.0f, 1.0f) : 1;
    // With greed the slots use up what is left, so the line starts at the edge. Otherwise the rest
    // goes before it by alignment: 100 left over and a share of 0.5 give 50.
    float from = start + (all.greed > 0 ? 0 : (free - all.least - (all.wished - all.least) * wishShare) * share);
    for (UiRect* child : children) {
        const LayoutWish wish = WishOf(*child, axis);
        const float slot =
            wish.least + (wish.wished - wish.least) * wishShare + (all.greed > 0 ? left * wish.greed / all.greed : 0);
        // Greeds of 1 and 3 split 100 left over into 25 and 75.
        placeIn(*child, from, slot);
        from += slot + _spacing;
    }
}
