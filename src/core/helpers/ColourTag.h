#pragma once

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <string>

#include "platform/base/Colour.h"

/// Begins a coloured stretch of rich text, which "</color>" ends: "<#F3D069FF>".
inline std::string ColourTag(Colour colour) {
    const auto byte = [](float part) { return std::lround(std::clamp(part, 0.0f, 1.0f) * 255); };
    return fmt::format("<#{:02X}{:02X}{:02X}{:02X}>", byte(colour.r), byte(colour.g), byte(colour.b), byte(colour.a));
}
