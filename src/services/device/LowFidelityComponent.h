#pragma once

#include "platform/object/Component.h"

/// The base of what makes its scene cheaper to draw on a weak device. It acts once, as it is created.
class LowFidelityComponent : public Component {
public:
    void OnCreate() final;

protected:
    virtual void OnLowFidelity() = 0;

    FIELDS(Component)
};
