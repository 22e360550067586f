#pragma once

#include "platform/ui/LineLayout.h"

/// Children below each other, from top to bottom.
class ColumnLayout final : public LineLayout {
    int Axis() const override { return 1; }
    FIELDS(LineLayout)
};
