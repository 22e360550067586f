#pragma once

#include <limits>

#include "platform/object/Component.h"

class RigidBody;

/// Ties the body on its object to another body, or without one to the world.
class PhysicsJoint final : public Component {
public:
    static constexpr float UNBREAKABLE = std::numeric_limits<float>::infinity();

    /// While one of these lives, nothing breaks the joint. The joint's own limits are never touched, so any number of
    /// them may come and go in any order.
    class Protection {
    public:
        explicit Protection(PhysicsJoint& joint) : _joint(joint) { ++joint._protections; }
        ~Protection();
        Protection(const Protection&) = delete;
        Protection& operator=(const Protection&) = delete;

    private:
        Ref<PhysicsJoint> _joint;
    };

    Ref<RigidBody> ConnectedBody() const { return _connectedBody; }
    void SetConnectedBody(Ref<RigidBody> body) { _connectedBody = body; }

    // More than this breaks it.
    float BreakForce() const { return _protections > 0 ? UNBREAKABLE : _breakForce; }
    void SetBreakForce(float force) { _breakForce = force; }
    float BreakTorque() const { return _protections > 0 ? UNBREAKABLE : _breakTorque; }
    void SetBreakTorque(float torque) { _breakTorque = torque; }

private:
    Ref<RigidBody> _connectedBody;
    float _breakForce = UNBREAKABLE;
    float _breakTorque = UNBREAKABLE;
    int _protections = 0;

    FIELDS(Component, _connectedBody, _breakForce, _breakTorque)
};
