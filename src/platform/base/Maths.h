#pragma once

#include <algorithm>
#include <cmath>
#include <limits>
#include <type_traits>
#include <utility>

#define GLM_FORCE_XYZW_ONLY
#define GLM_ENABLE_EXPERIMENTAL
#include <glm/glm.hpp>
#include <glm/gtc/matrix_transform.hpp>
#include <glm/gtc/quaternion.hpp>
#include <glm/gtx/quaternion.hpp>

// The world is left-handed: x right, y up, z forward. Angles are in degrees.

using Vec2 = glm::vec2;
using Vec3 = glm::vec3;
using Vec4 = glm::vec4;
using Mat3 = glm::mat3;
using Mat4 = glm::mat4;
using Quat = glm::quat;

inline constexpr Vec3 FORWARD{0, 0, 1};
inline constexpr Vec3 UP{0, 1, 0};
inline constexpr Vec3 RIGHT{1, 0, 0};
inline constexpr Quat NO_TURN{1, 0, 0, 0};

/// Turns about z first, then x, then y.
inline Quat FromEuler(Vec3 degrees) {
    return glm::angleAxis(glm::radians(degrees.y), UP) * glm::angleAxis(glm::radians(degrees.x), RIGHT) *
           glm::angleAxis(glm::radians(degrees.z), FORWARD);
}

/// The angles, each in [0, 360), that FromEuler turns back into this rotation.
Vec3 ToEuler(Quat rotation);

/// A vector of length 1, or zero when the given one is (nearly) zero.
inline Vec3 Normalised(Vec3 v) {
    const float length = glm::length(v);
    return length > 1e-5f ? v / length : Vec3(0);
}

/// The rotation that looks along a direction. A zero direction gives no turn.
Quat LookRotation(Vec3 direction, Vec3 up = UP);

/// The angle between two rotations, or two directions, in degrees.
float AngleBetween(Quat from, Quat to);
float AngleBetween(Vec3 from, Vec3 to);
Quat TurnTowards(Quat from, Quat to, float maxDegrees);
Vec3 MoveTowards(Vec3 from, Vec3 to, float maxDistance);

/// The same direction, and no longer than this.
template <class T>
T Shortened(const T& v, float longest) {
    const float length = glm::length(v);
    return length > longest ? v * (longest / length) : v;
}

/// One step of a value that a target draws to itself: it sets off gently and does not swing past. It is nearly there
/// after so many seconds. Whoever moves it keeps its velocity, which begins with 0.
template <class T>
T SmoothTowards(const T& from, const T& to, T& velocity, float arrivalSeconds, float seconds) {
    const float pull = 2 / std::max(arrivalSeconds, 1e-4f);
    const float left = std::exp(-pull * seconds);
    const T way = from - to, change = (velocity + way * pull) * seconds;
    velocity = (velocity - change * pull) * left;
    return to + (way + change) * left;
}

/// Equal for the eye: closer than a hundredth of a millimetre.
inline bool IsSamePoint(Vec3 a, Vec3 b) {
    const Vec3 d = a - b;
    return glm::dot(d, d) < 1e-10f;
}

/// Blends two values; the factor is clamped to 0..1.
template <class T>
T Blend(const T& from, const T& to, float factor) {
    return from + (to - from) * glm::clamp(factor, 0.0f, 1.0f);
}
inline Quat Blend(Quat from, Quat to, float factor) { return glm::slerp(from, to, glm::clamp(factor, 0.0f, 1.0f)); }

/// Converts a number to an integer type without undefined results: what lies outside becomes
/// the nearest value of the type, not-a-number becomes 0. The fraction is cut off.
template <class To, class From>
constexpr To SaturatingCast(From value) {
    static_assert(std::is_integral_v<To>);
    if constexpr (std::is_floating_point_v<From>) {
        if (value != value) return 0;
        // The largest value of a 64-bit type is rounded up here, so ">=" keeps the cast in range.
        if (value >= static_cast<From>(std::numeric_limits<To>::max())) return std::numeric_limits<To>::max();
        if (value <= static_cast<From>(std::numeric_limits<To>::min())) return std::numeric_limits<To>::min();
        return static_cast<To>(value);
    } else {
        if (std::cmp_greater(value, std::numeric_limits<To>::max())) return std::numeric_limits<To>::max();
        if (std::cmp_less(value, std::numeric_limits<To>::min())) return std::numeric_limits<To>::min();
        return static_cast<To>(value);
    }
}

struct Rect {
    float x = 0, y = 0, width = 0, height = 0;

    bool Contains(Vec2 p) const { return p.x >= x && p.x < x + width && p.y >= y && p.y < y + height; }
    bool operator==(const Rect&) const = default;
};
