#pragma once

#include "platform/ui/LayoutGroup.h"

/// Children in rows of cells of one size, from the upper left.
class GridLayout final : public LayoutGroup {
public:
    void Measure(int axis, LayoutWish& wish) const override;
    void Arrange(int axis) override;

private:
    int Columns() const;

    Vec2 _cellSize{100};
    Vec2 _spacing{0};
    /// 0: as many as the width holds.
    int _columns = 0;

    FIELDS(LayoutGroup, _cellSize, _spacing, _columns)
};
