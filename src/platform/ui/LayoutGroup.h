#pragma once

#include <vector>

#include "platform/ui/Alignment.h"
#include "platform/ui/UiPart.h"

/// Places the children of its object, active ones only, in their order.
class LayoutGroup : public UiPart {
public:
    Role GetRole() const override { return Role::LAYOUT; }
    void Measure(int axis, LayoutWish& wish) const override = 0;
    void Arrange(int axis) override = 0;
    void OnSizeChanged() override { Rectangle().AskForLayout(); }
    void OnFieldsChanged() override { Rectangle().AskForLayout(); }

    FIELDS(UiPart, _padding, _alignment)

protected:
    /// Those that take part.
    const std::vector<UiRect*>& Children() const;
    /// So far from the left or upper edge.
    static void PlaceChild(UiRect& child, int axis, float from, float length) { child.SetAlong(axis, from, length); }
    float PaddingBefore(int axis) const { return axis == 0 ? _padding.x : _padding.y; }
    float Padding(int axis) const { return axis == 0 ? _padding.x + _padding.z : _padding.y + _padding.w; }
    /// Where things lie that do not fill the room: 0 at the left or upper end, 1 at the other.
    float AlignedAt(int axis) const;

    /// Left, top, right, bottom.
    Vec4 _padding{0};
    Alignment _alignment = Alignment::TOP_LEFT;

private:
    mutable std::vector<UiRect*> _children;
};
