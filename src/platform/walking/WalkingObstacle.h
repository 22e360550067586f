#pragma once

#include "platform/navigation/NavigationShape.h"
#include "platform/object/Component.h"

/// Something that people walk round: a box, or a round thing, that stands on the object's position and turns and scales
/// with it. It counts from the next scan on, and as long as it is switched on then.
class WalkingObstacle final : public Component {
public:
    NavigationShape Shape() const;

private:
    Vec3 _size{1};
    /// As wide as the size says along x.
    bool _isRound = false;

    FIELDS(Component, _size, _isRound)
};
