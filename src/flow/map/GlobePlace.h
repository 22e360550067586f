#pragma once

#include "platform/base/Maths.h"
#include "platform/object/Component.h"

/// Stands its object on the globe, whose centre is the parent's origin.
class GlobePlace final : public Component {
public:
    void OnCreate() override;

private:
    /// Latitude, longitude and the turn about its own upright, in degrees. Longitude 0 faces the player at first.
    Vec3 _on{0};
    /// From the centre; the sea's unless set.
    float _radius = 13;
    /// How far it straightens towards the pole, so that a house shows its front and not its roof.
    float _lean = 0.45f;

    FIELDS(Component, _on, _radius, _lean)
};
