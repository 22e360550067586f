#pragma once

#include "platform/ui/UiPart.h"

/// Cuts off what lies below its object and outside its rectangle, for the eye and for presses.
class Mask final : public UiPart {
public:
    float Radius() const { return _radius; }
    Role GetRole() const override { return Role::MASK; }

private:
    /// Of its round corners.
    float _radius = 0;

    FIELDS(UiPart, _radius)
};
