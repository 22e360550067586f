/*
 * Converts and compares rotations and directions, and moves values towards a target by a limited
 * step. The functions keep no state, and the step functions return the target itself once it is
 * within reach, so repeated calls arrive exactly.
 */
#include "platform/base/Maths.h"

Vec3 ToEuler(Quat rotation) {
    const Mat3 m = glm::mat3_cast(rotation);  // m[column][row]
    // Rounding can push the sine just past 1, where asin would give not-a-number.
    const float sinX = glm::clamp(-m[2][1], -1.0f, 1.0f);
    Vec3 angles;
    angles.x = std::asin(sinX);
    if (std::abs(sinX) < 0.99999f) {
        angles.y = std::atan2(m[2][0], m[2][2]);
        angles.z = std::atan2(m[0][1], m[1][1]);
    } else {  // looking straight up or down: only the sum of y and z is known
        angles.y = std::atan2(-m[0][2], m[0][0]);
        angles.z = 0;
    }
    angles = glm::degrees(angles);
    for (int i = 0; i < 3; ++i) {
        if (angles[i] < 0) angles[i] += 360;
        // A tiny negative angle such as -0.000001 becomes exactly 360 when 360 is added, so this
        // must follow the line above.
        if (angles[i] >= 360) angles[i] = 0;
    }
    return angles;
}

Quat LookRotation(Vec3 direction, Vec3 up) {
    const Vec3 forward = Normalised(direction);
    if (forward == Vec3(0)) return NO_TURN;
    Vec3 right = Normalised(glm::cross(up, forward));
    // Up and forward are parallel here, so another axis has to give the right side.
    if (right == Vec3(0)) right = Normalised(glm::cross(std::abs(forward.y) > 0.9f ? FORWARD : UP, forward));
    return glm::normalize(glm::quat_cast(Mat3(right, glm::cross(forward, right), forward)));
}

float AngleBetween(Quat from, Quat to) {
    // A quaternion and its negative are the same rotation, hence the absolute value.
    const float dot = std::min(std::abs(glm::dot(from, to)), 1.0f);
    return dot > 0.999999f ? 0 : glm::degrees(2 * std::acos(dot));
}

float AngleBetween(Vec3 from, Vec3 to) {
    return glm::degrees(std::atan2(glm::length(glm::cross(from, to)), glm::dot(from, to)));
}

Quat TurnTowards(Quat from, Quat to, float maxDegrees) {
    const float angle = AngleBetween(from, to);
    // With 90 degrees to go and 30 allowed, this goes a third of the way.
    return angle <= maxDegrees || angle == 0 ? to : glm::slerp(from, to, maxDegrees / angle);
}

Vec3 MoveTowards(Vec3 from, Vec3 to, float maxDistance) {
    const Vec3 way = to - from;
    const float distance = glm::length(way);
    return distance <= maxDistance || distance == 0 ? to : from + way / distance * maxDistance;
}
