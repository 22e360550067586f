#pragma once

#include "ui/widgets/ScrollingPooledListBase.h"

namespace TovixEngine {

/// Index 0 is at the top.
class VerticalScrollingPooledList final : public ScrollingPooledListBase {
    Axis _pScrollAxis() const override { return Axis::VERTICAL; }
};

}  // namespace TovixEngine
