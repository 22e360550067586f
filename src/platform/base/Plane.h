#pragma once

#include <optional>

#include "platform/base/Maths.h"

/// All points p with dot(normal, p) + distance = 0. The normal has length 1.
struct Plane {
    Vec3 normal{0, 1, 0};
    float distance = 0;

    static Plane Through(Vec3 point, Vec3 normal) {
        const Vec3 unit = glm::normalize(normal);
        return {unit, -glm::dot(unit, point)};
    }
    /// Above 0 on the side that the normal points to.
    float DistanceTo(Vec3 point) const { return glm::dot(normal, point) + distance; }
    /// How far along a ray the plane lies; none when the ray runs beside it or away from it.
    std::optional<float> Raycast(Vec3 origin, Vec3 direction) const {
        const float along = -DistanceTo(origin) / glm::dot(normal, direction);
        return std::isfinite(along) && along > 0 ? std::optional(along) : std::nullopt;
    }
};
