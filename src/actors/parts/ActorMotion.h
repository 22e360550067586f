#pragma once

#include "platform/base/Maths.h"
#include "platform/object/SceneObject.h"

namespace TovixActor {

/// How an object moves, measured from where it was a frame ago.
class ActorMotion {
public:
    Vec3 Velocity() const { return _actorVelocity; }
    float Speed() const { return glm::length(_actorVelocity); }
    bool IsMoving() const { return glm::any(glm::greaterThanEqual(glm::abs(_actorVelocity), Vec3(SLOWEST_MOVE))); }
    Vec3 LastPosition() const { return _actorLastPos; }
    Vec3 LastForward() const { return _actorLastForward; }

    /// While time is frozen nothing moves.
    void Measure(Vec3 position, float seconds) {
        _actorVelocity = seconds > 0 ? (position - _actorLastPos) / seconds : Vec3(0);
    }
    /// What the next measurement starts from.
    void Remember(const SceneObject& object) {
        _actorLastPos = object.Position();
        _actorLastForward = object.Forward();
    }

private:
    static constexpr float SLOWEST_MOVE = 0.00001f;

    Vec3 _actorLastForward{0};
    Vec3 _actorLastPos{0};
    Vec3 _actorVelocity{0};
};

}  // namespace TovixActor
