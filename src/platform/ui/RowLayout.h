#pragma once

#include "platform/ui/LineLayout.h"

/// Children side by side, from left to right.
class RowLayout final : public LineLayout {
    int Axis() const override { return 0; }
    FIELDS(LineLayout)
};
