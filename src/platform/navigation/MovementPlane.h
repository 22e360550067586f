#pragma once

#include "platform/base/Maths.h"

/// The plane that somebody walks in. Turns world vectors into planar ones and back; without a turn it is the floor,
/// with x to the right, y of the planar vector along the world's z, and y up.
class MovementPlane {
public:
    MovementPlane() = default;
    explicit MovementPlane(Quat turn) : _turn(turn), _isFloor(AngleBetween(turn, NO_TURN) < 0.01f) {}

    Vec2 ToPlane(Vec3 world) const {
        const Vec3 v = _isFloor ? world : glm::conjugate(_turn) * world;
        return {v.x, v.z};
    }
    Vec2 ToPlane(Vec3 world, float& elevation) const {
        const Vec3 v = _isFloor ? world : glm::conjugate(_turn) * world;
        elevation = v.y;
        return {v.x, v.z};
    }
    Vec3 ToWorld(Vec2 planar, float elevation = 0) const {
        const Vec3 v(planar.x, elevation, planar.y);
        return _isFloor ? v : _turn * v;
    }
    /// What is up for those who walk here.
    Vec3 Normal() const { return _isFloor ? UP : _turn * UP; }

private:
    Quat _turn = NO_TURN;
    bool _isFloor = true;
};
