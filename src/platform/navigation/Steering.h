#pragma once

#include <algorithm>

#include "platform/base/Maths.h"

/// How a walker's velocity changes. All vectors lie in the plane of movement.
class Steering {
public:
    struct Limits {
        float acceleration;
        /// Degrees a second, at top speed.
        float turningRate;
        float speed;
    };

    /// The acceleration for the coming step of so many seconds, towards the wanted velocity and never past it. Slows
    /// down where the walker could only circle round the target, which lies at "to" from where it stands.
    static Vec2 Acceleration(Vec2 to, Vec2 wanted, Vec2 velocity, const Limits& limits, float seconds);

    /// The velocity, no faster than the top speed times the slowdown (0..1). With a facing, whoever does not face where
    /// it is going is slower and goes more where it faces. Not so in the last steps to a goal, where nobody turns
    /// any more.
    static Vec2 Clamp(Vec2 velocity, float topSpeed, float slowdown, const Vec2* facing);
    /// How much of the turning rate is left at this slowdown.
    static float TurningShare(float slowdown) { return std::max(0.0f, (slowdown - 0.3f) / 0.7f); }
};
