/*
 * Measures and places children in equal cells, one axis at a time. The number of columns follows
 * from the current width unless it is fixed, so the width must be settled before the height is
 * measured or arranged.
 */
#include "platform/ui/GridLayout.h"

#include <algorithm>
#include <cmath>

#include "platform/object/Registration.h"

REGISTER(GridLayout)

int GridLayout::Columns() const {
    if (_columns > 0) return _columns;
    // One spacing is added because the last column has none after it: 320 wide with cells of 100
    // and gaps of 10 gives 330 / 110, which is 3.
    const float room = Rectangle().Width() - Padding(0) + _spacing.x;
    // A little more than needed counts: sizes are rounded.
    return std::max(static_cast<int>(std::floor(room / std::max(_cellSize.x + _spacing.x, 1.0f) + 0.001f)), 1);
}

void GridLayout::Measure(int axis, LayoutWish& wish) const {
    const int count = static_cast<int>(Children().size());
    // As wide as all in one row, when it may choose; as high as the rows in the width that it has.
    int cells = axis == 0 ? (_columns > 0 ? _columns : count) : (count + Columns() - 1) / Columns();
    const auto length = [&](int number) {
        return Padding(axis) + static_cast<float>(number) * _cellSize[axis] +
               static_cast<float>(std::max(number - 1, 0)) * _spacing[axis];
    };
    wish.wished = std::max(wish.wished, length(cells));
    // A free grid can shrink to one column, a fixed one cannot.
    wish.least = std::max(wish.least, length(axis == 0 && _columns == 0 ? std::min(count, 1) : cells));
}

void GridLayout::Arrange(int axis) {
    const std::vector<UiRect*>& children = Children();
    const int count = static_cast<int>(children.size());
    if (count == 0) return;
    // Rows are rounded up: 7 children in 3 columns need 9 / 3 = 3.
    const int columns = Columns(), cells = axis == 0 ? std::min(columns, count) : (count + columns - 1) / columns;
    const float used = static_cast<float>(cells) * (_cellSize[axis] + _spacing[axis]) - _spacing[axis];
    // The block of cells is aligned as a whole, so a last row that is not full still starts at the
    // first column.
    const float start = PaddingBefore(axis) + (Rectangle().Size()[axis] - Padding(axis) - used) * AlignedAt(axis);
    for (int i = 0; i < count; ++i) {
        const int place = axis == 0 ? i % columns : i / columns;
        PlaceChild(*children[static_cast<std::size_t>(i)], axis,
                   start + static_cast<float>(place) * (_cellSize[axis] + _spacing[axis]), _cellSize[axis]);
    }
}
