#include "platform/walking/WalkingArea.h"

#include "platform/object/Registration.h"

REGISTER(WalkingArea)

NavigationShape WalkingArea::Shape() const {
    std::vector<Vec3> outline;
    for (const Vec2 corner : {Vec2(-1, -1), Vec2(-1, 1), Vec2(1, 1), Vec2(1, -1)})
        outline.push_back(Object().ToWorld({corner.x * _size.x / 2, 0, corner.y * _size.y / 2}));
    return NavigationShape::Polygon(_isMark ? NavigationShape::Kind::TAGGED : NavigationShape::Kind::FLOOR,
                                    std::move(outline), 0, _tag);
}
