#pragma once

#include <vector>

#include "platform/base/Maths.h"

/// A convex outline on the ground with a height: a floor to walk on, a part of one that carries a tag of its own, or
/// something that stands in the way.
struct NavigationShape {
    enum class Kind { FLOOR, TAGGED, BLOCK };
    /// Tags are numbers from 0; a set of them is a mask with one bit for each.
    static constexpr int MAX_TAGS = 16;
    static constexpr unsigned ALL_TAGS = 0xffff;

    Kind kind = Kind::FLOOR;
    /// World positions in order round the shape. A floor may slope; of the others only x and z count.
    std::vector<Vec3> outline;
    float bottom = 0;
    float top = 0;
    int tag = 0;

    static NavigationShape Floor(Vec3 corner, Vec3 oppositeCorner, int tag = 0);
    static NavigationShape Polygon(Kind kind, std::vector<Vec3> outline, float height = 0, int tag = 0);
    /// A box that stands on a point, turned about the vertical.
    static NavigationShape Box(Kind kind, Vec3 base, Vec3 size, float turnDegrees = 0, int tag = 0);
    static NavigationShape Cylinder(Kind kind, Vec3 base, float radius, float height, int tag = 0);
};
