#pragma once

#include "platform/object/Component.h"
#include "platform/object/SceneObject.h"

/// What joints hold on to. Nothing is simulated: a body is wherever its object is.
class RigidBody final : public Component {
public:
    Quat Rotation() const { return Object().Rotation(); }

    FIELDS(Component)
};
