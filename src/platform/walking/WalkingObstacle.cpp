#include "platform/walking/WalkingObstacle.h"

#include "platform/object/Registration.h"

REGISTER(WalkingObstacle)

NavigationShape WalkingObstacle::Shape() const {
    using enum NavigationShape::Kind;
    const Vec3 scale = Object().Scale();
    if (_isRound) {
        const float radius = _size.x * std::max(std::abs(scale.x), std::abs(scale.z)) / 2;
        return NavigationShape::Cylinder(BLOCK, Position(), radius, _size.y * scale.y);
    }
    std::vector<Vec3> outline;
    for (const Vec2 corner : {Vec2(-1, -1), Vec2(-1, 1), Vec2(1, 1), Vec2(1, -1)})
        outline.push_back(Object().ToWorld({corner.x * _size.x / 2, 0, corner.y * _size.z / 2}));
    return NavigationShape::Polygon(BLOCK, std::move(outline), _size.y * scale.y);
}
