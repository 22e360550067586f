#pragma once

#include <numbers>

#include "platform/base/Maths.h"

/// Meshes are built in double precision.
namespace mesh_maths {

using V3 = glm::dvec3;
inline constexpr double RADIANS = std::numbers::pi / 180;

inline V3 Unit(V3 v) {
    const double length = glm::length(v);
    return length == 0 ? v : v / length;
}

}  // namespace mesh_maths
