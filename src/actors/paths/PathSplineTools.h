#pragma once

#include <algorithm>

#include "platform/base/Maths.h"

/// Bézier curves of three and of four points; t runs from 0 to 1.
namespace TovixActor::PathSplineTools {

inline Vec3 GetPoint(Vec3 p0, Vec3 p1, Vec3 p2, float t) {
    t = std::clamp(t, 0.0f, 1.0f);
    const float u = 1 - t;
    return u * u * p0 + 2 * u * t * p1 + t * t * p2;
}

/// The only one that goes on beyond the ends.
inline Vec3 GetFirstDerivative(Vec3 p0, Vec3 p1, Vec3 p2, float t) {
    return 2 * (1 - t) * (p1 - p0) + 2 * t * (p2 - p1);
}

inline Vec3 GetPoint(Vec3 p0, Vec3 p1, Vec3 p2, Vec3 p3, float t) {
    t = std::clamp(t, 0.0f, 1.0f);
    const float u = 1 - t;
    return u * u * u * p0 + 3 * u * u * t * p1 + 3 * u * t * t * p2 + t * t * t * p3;
}

inline Vec3 GetFirstDerivative(Vec3 p0, Vec3 p1, Vec3 p2, Vec3 p3, float t) {
    t = std::clamp(t, 0.0f, 1.0f);
    const float u = 1 - t;
    return 3 * u * u * (p1 - p0) + 6 * u * t * (p2 - p1) + 3 * t * t * (p3 - p2);
}

}  // namespace TovixActor::PathSplineTools
