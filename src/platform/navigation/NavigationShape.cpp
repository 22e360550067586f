/*
 * Turns floors, boxes and cylinders into outlines in world positions. The other makers end in
 * Polygon, which works out the height range from the points. Floor, Box and Cylinder list their
 * points in the same direction round the shape.
 */
#include "platform/navigation/NavigationShape.h"

#include <algorithm>
#include <numbers>

NavigationShape NavigationShape::Floor(Vec3 corner, Vec3 oppositeCorner, int tag) {
    // Sorting the corners lets callers give either diagonal in any order. The floor is flat, at
    // the lower of the two heights.
    const Vec3 a = glm::min(corner, oppositeCorner), b = glm::max(corner, oppositeCorner);
    return Polygon(Kind::FLOOR, {{a.x, a.y, a.z}, {a.x, a.y, b.z}, {b.x, a.y, b.z}, {b.x, a.y, a.z}}, 0, tag);
}

NavigationShape NavigationShape::Polygon(Kind kind, std::vector<Vec3> outline, float height, int tag) {
    NavigationShape shape{kind, std::move(outline), 0, 0, tag};
    if (!shape.outline.empty()) {
        const auto [low, high] = std::ranges::minmax(shape.outline, {}, [](const Vec3& p) { return p.y; });
        shape.bottom = low.y;
        // The height counts from the highest point: an outline sloping from 0 to 1 with height 2
        // spans 0 to 3. An empty outline keeps both at 0.
        shape.top = high.y + height;
    }
    return shape;
}

NavigationShape NavigationShape::Box(Kind kind, Vec3 base, Vec3 size, float turnDegrees, int tag) {
    const Quat turn = glm::angleAxis(glm::radians(turnDegrees), UP);
    std::vector<Vec3> outline;
    for (const Vec2 side : {Vec2(-1, -1), Vec2(-1, 1), Vec2(1, 1), Vec2(1, -1)})
        outline.push_back(base + turn * Vec3(side.x * size.x / 2, 0, side.y * size.z / 2));
    return Polygon(kind, std::move(outline), size.y, tag);
}

NavigationShape NavigationShape::Cylinder(Kind kind, Vec3 base, float radius, float height, int tag) {
    constexpr int SIDES = 16;
    // The sides touch the circle, so that nothing of it sticks out.
    const float reach = radius / std::cos(std::numbers::pi_v<float> / SIDES);
    std::vector<Vec3> outline;
    for (int i = 0; i < SIDES; ++i) {
        // The minus sign keeps the direction that Floor and Box use.
        const float angle = -2 * std::numbers::pi_v<float> * static_cast<float>(i) / SIDES;
        outline.push_back(base + Vec3(std::cos(angle) * reach, 0, std::sin(angle) * reach));
    }
    return Polygon(kind, std::move(outline), height, tag);
}
