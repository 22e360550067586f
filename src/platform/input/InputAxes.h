#pragma once

#include <string_view>

/// Sticks by name, each from -1 to 1. The arrow keys and W, A, S, D push "Horizontal" and "Vertical" all the way; right
/// and up are positive. An axis that nothing moves is at 0.
class InputAxes {
public:
    static float Value(std::string_view axis);
    /// For whoever reads or shows a stick. It holds until it is set again, and counts while no key pushes the axis.
    static void SetStick(std::string_view axis, float value);
};
