#pragma once

#include <gmock/gmock.h>

#include <ostream>

#include "platform/base/Maths.h"
#include "toolbox/geometry/VectorParts.h"

namespace glm {
inline void PrintTo(const Vec2& v, std::ostream* out) { *out << VectorParts::ToString(v); }
inline void PrintTo(const Vec3& v, std::ostream* out) { *out << VectorParts::ToString(v); }
}  // namespace glm

MATCHER_P(IsNear, wanted, "") { return glm::length(arg - wanted) < 1e-3f; }
inline auto IsAt(float x, float y) { return IsNear(Vec2(x, y)); }
inline auto IsAt(float x, float y, float z) { return IsNear(Vec3(x, y, z)); }
