#pragma once

#include "ui/widgets/ScrollingPooledListBase.h"

namespace TovixEngine {

/// Index 0 is at the left.
class HorizontalScrollingPooledList final : public ScrollingPooledListBase {
    Axis _pScrollAxis() const override { return Axis::HORIZONTAL; }
};

}  // namespace TovixEngine
