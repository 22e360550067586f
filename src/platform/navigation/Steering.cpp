/*
 * Works out a walker's change of velocity, and limits a velocity by speed and facing. Both work on
 * plain vectors and keep no state between calls.
 */
#include "platform/navigation/Steering.h"

namespace {
constexpr float BACK_SPEED = 0.2f;  // of the top speed, when going backwards
constexpr float LEAN = 0.25f;       // of the angle between velocity and facing
}  // namespace

Vec2 Steering::Acceleration(Vec2 to, Vec2 wanted, Vec2 velocity, const Limits& limits, float seconds) {
    if (seconds <= 0) return Vec2(0);
    const float speed = glm::length(velocity), distance = glm::length(to);
    // Going round a circle at speed v while turning at rate w takes a sideways acceleration of v *
    // w.
    const float sideways = std::min(limits.acceleration, glm::radians(limits.turningRate) * limits.speed);
    Vec2 change = wanted - velocity;
    if (speed > 1e-5f && distance > 1e-5f) {
        // The circle that leaves along the velocity and leads through the target. What lies behind takes a tighter one.
        const Vec2 heading = velocity / speed;
        const float cosine = glm::dot(heading, to) / distance;
        const float sine = cosine > 0 ? std::sqrt(std::max(0.0f, 1 - cosine * cosine)) : 1;
        // With the target 2 away at a right angle, the radius is 1; straight behind, it is 0.1.
        // The lower bound on the sine avoids dividing by zero when the target is dead ahead.
        const float radius = distance / 2 * std::clamp(1 + cosine, 0.1f, 1.0f) / std::max(sine, 1e-3f);
        // A circle of this radius can be held up to the speed whose square is sideways * radius.
        change = Shortened(wanted, std::sqrt(sideways * radius)) - velocity;
    }
    return Shortened(change / seconds, limits.acceleration);
}

Vec2 Steering::Clamp(Vec2 velocity, float topSpeed, float slowdown, const Vec2* facing) {
    const float speed = glm::length(velocity);
    float limit = topSpeed * slowdown;
    if (facing && speed > 1e-5f) {
        const Vec2 heading = velocity / speed;
        const float cosine = std::clamp(glm::dot(heading, *facing), -1.0f, 1.0f);
        // Facing at a right angle to the movement leaves 0.6 of the limit, facing backwards 0.2.
        limit *= Blend(BACK_SPEED, 1.0f, (1 + cosine) / 2);
        // The signed angle from heading to facing, so that the rotation below goes the shorter way
        // round.
        const float off = std::atan2(heading.x * facing->y - heading.y * facing->x, cosine);
        const float turn = off * LEAN * TurningShare(slowdown);
        velocity = Vec2(velocity.x * std::cos(turn) - velocity.y * std::sin(turn),
                        velocity.x * std::sin(turn) + velocity.y * std::cos(turn));
    }
    return Shortened(velocity, limit);
}
