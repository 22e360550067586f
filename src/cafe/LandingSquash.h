#pragma once

#include "platform/frame/Tween.h"

/// A crate, bag or dish gives a little as it lands, and springs back. For things of scale 1.
inline Tween SquashOnLanding(SceneObject& thing) {
    constexpr Vec3 SQUASHED{1.1f, 0.85f, 1.1f};
    constexpr float SECONDS_EACH_WAY = 0.06f;
    return Tween::Scale(thing, SQUASHED, SECONDS_EACH_WAY).Repeat(2, Tween::Loop::BACK_AND_FORTH);
}
