#pragma once

#include "platform/ui/LayoutGroup.h"

/// Children in a line. Each keeps its size, unless the layout gives them the sizes that they wish for.
class LineLayout : public LayoutGroup {
public:
    float Spacing() const { return _spacing; }

    void Measure(int axis, LayoutWish& wish) const override;
    void Arrange(int axis) override;

    FIELDS(LayoutGroup, _spacing, _sizesWidth, _sizesHeight, _fillsWidth, _fillsHeight)

protected:
    /// Along which the children follow each other.
    virtual int Axis() const = 0;

private:
    bool Sizes(int axis) const { return axis == 0 ? _sizesWidth : _sizesHeight; }
    bool Fills(int axis) const { return axis == 0 ? _fillsWidth : _fillsHeight; }
    LayoutWish WishOf(const UiRect& child, int axis) const;

    float _spacing = 0;
    /// Gives the children the width or height that their content or layout element asks for.
    bool _sizesWidth = false, _sizesHeight = false;
    /// Shares all the room that is left among them.
    bool _fillsWidth = false, _fillsHeight = false;
};
