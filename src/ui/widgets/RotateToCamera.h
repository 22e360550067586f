#pragma once

#include "platform/object/Component.h"

/// Turns its object, once, to the heading of the main camera.
class RotateToCamera final : public Component {
public:
    void OnCreate() override;
    void OnStart() override;

private:
    void Turn();

    bool _hasTurned = false;

    FIELDS(Component)
};
