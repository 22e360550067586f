/*
 * Rounds, interpolates, smooths, wraps and measures numbers, vectors and rotations in plain
 * functions that hold no state between calls. The smoothing functions share one idea: LambdaDecay
 * turns a half-life and a time step into the part of a gap to close, and each LambdaApproach
 * scales its gap by that part. EaseTowards does the same with a straight line in place of the
 * power. The wrapping functions take a remainder and then repair its sign, as a C++ remainder
 * follows the sign of the dividend.
 */
#include "core/maths/MathHelper.h"

#include <cmath>
#include <stdexcept>

#include <fmt/format.h>

#include "platform/base/Log.h"
#include "platform/base/Random.h"

namespace MathHelper {
namespace {

/// The slope of the straight line that stands in for 0.5 to a power.
constexpr float _halfToPowerGradient = -0.6852006f;

// Exact at p = 0 and 0 at about p = 1.46; at p = 1 it gives 0.315 where the power is 0.5.
float HalfToPowerApprox(float p) { return 1 + _halfToPowerGradient * p; }

float WrapAngle(float angle) {
    // For -190 the remainder of -10 is -10, which makes -190 again; the next line lifts it to 170.
    // 540 gives -180, the closed end.
    const float wrapped = std::fmod(angle + 180, 360.0f) - 180;
    return wrapped < -180 ? wrapped + 360 : wrapped;
}

}  // namespace

float RoundToPrecision(float n, int decimalPlaces) {
    const ExponentInfo& e = _exponents.at(decimalPlaces);
    // The half is added away from zero because the cast below cuts towards zero: -1.26 to one
    // place is -12.6 - 0.5 = -13.1, then -13, then -1.3.
    const float scaled = e._exp * n + (n >= 0 ? 0.5f : -0.5f);
    // So large a number has no decimal places left to round.
    if (!(std::abs(scaled) < 0x1p31f)) return n;
    return e._rec * static_cast<float>(static_cast<int>(scaled));
}

double RoundToPrecision(double n, int decimalPlaces) {
    static constexpr std::array<double, 16> POWERS{1,   1e1, 1e2,  1e3,  1e4,  1e5,  1e6,  1e7,
                                                   1e8, 1e9, 1e10, 1e11, 1e12, 1e13, 1e14, 1e15};
    const double power = POWERS.at(decimalPlaces);
    // Written as a negated comparison so that not-a-number also returns here. Doubles this large
    // have no fraction to round.
    if (!(std::abs(n) < 1e16)) return n;
    // Under the default rounding mode 2.5 to 0 places gives 2 and 3.5 gives 4.
    return std::nearbyint(n * power) / power;
}

Vec3 RoundVector3ToPrecision(Vec3 v, int decimalPlaces) {
    return {RoundToPrecision(v.x, decimalPlaces), RoundToPrecision(v.y, decimalPlaces),
            RoundToPrecision(v.z, decimalPlaces)};
}

bool ApproxEquals(float a, float b, float tolerance) { return std::abs(a - b) <= tolerance; }
bool ApproxEquals(Vec2 a, Vec2 b, float tolerance) { return glm::length(a - b) <= tolerance; }
bool ApproxEquals(Vec3 a, Vec3 b, float tolerance) { return glm::length(a - b) <= tolerance; }

// Slope times distance from x1: for (0, 10) and (4, 30), x = 1 gives 5 * 1 + 10 = 15 and x = 6
// gives 40. The two x must differ.
float Lerp(float x1, float y1, float x2, float y2, float x) { return (y2 - y1) / (x2 - x1) * (x - x1) + y1; }
double Lerp(double x1, double y1, double x2, double y2, double x) { return (y2 - y1) / (x2 - x1) * (x - x1) + y1; }
Vec2 LerpVector2(float x1, Vec2 y1, float x2, Vec2 y2, float x) { return y1 + (y2 - y1) / (x2 - x1) * (x - x1); }
Vec3 LerpVector3(float x1, Vec3 y1, float x2, Vec3 y2, float x) { return y1 + (y2 - y1) / (x2 - x1) * (x - x1); }

// With lambda 0.5 and dt 1, two half-lives pass and 1 - 2^-2 = 0.75 of the gap closes. The early
// answer also keeps a lambda of 0 out of the division.
float LambdaDecay(float lambda, float dt) { return lambda <= 0 ? 1 : 1 - std::exp2(-dt / lambda); }
// Answers the amount by which a gap of this size shrinks, not what is left of it.
float LambdaDecay(float value, float lambda, float dt) { return value * LambdaDecay(lambda, dt); }

float LambdaApproach(float value, float target, float lambda, float dt) {
    // The clamp matters for a negative dt, whose negative fraction would push the value away from
    // the target.
    return value + (target - value) * glm::clamp(LambdaDecay(lambda, dt), 0.0f, 1.0f);
}
Vec3 LambdaApproach(Vec3 value, Vec3 target, float lambda, float dt) {
    return value + (target - value) * glm::clamp(LambdaDecay(lambda, dt), 0.0f, 1.0f);
}
Quat LambdaApproach(Quat value, Quat target, float lambda, float dt) {
    const float factor = glm::clamp(LambdaDecay(lambda, dt), 0.0f, 1.0f);
    // q and -q are the same rotation; the nearer one gives the short way round.
    const Quat near = glm::dot(value, target) < 0 ? -target : target;
    // A weighted sum of two unit quaternions is in general shorter than 1, so it must be
    // normalised to remain a rotation.
    return glm::normalize(value * (1 - factor) + near * factor);
}

float EaseTowards(float value, float to, float lambda, float dt) {
    // The factor comes to 0.685 * dt / lambda, without a clamp. Unlike LambdaDecay, this needs a
    // lambda other than 0.
    return value + (to - value) * (1 - HalfToPowerApprox(dt / lambda));
}
void EaseTowards(float* value, float to, float lambda, float dt) { *value = EaseTowards(*value, to, lambda, dt); }

float StepSpring(float& pos, float& vel, float spring, float damping, float extForce, float mass, float dt) {
    // The old state is copied first, as pos and vel are overwritten below while the energy
    // difference still needs both.
    const float p = pos;
    const float v = vel;
    const float a = (extForce - p * spring - v * damping) / mass;
    pos = p + (v * dt + a * 0.5f * dt * dt);
    vel = v + a * dt;
    // Spring plus kinetic energy, new minus old. From pos 1, vel 0, spring 2, mass 1, no damping
    // or force and dt 0.1, pos becomes 0.99, vel -0.2 and the answer is about 0.0001.
    return (pos * pos * spring + vel * vel * mass) * 0.5f - (v * v * mass + p * p * spring) * 0.5f;
}

float Wrap(float val, float closedMin, float openMax) {
    const float span = openMax - closedMin;
    const float wrapped = std::fmod(val - closedMin, span) + closedMin;
    return wrapped < closedMin ? wrapped + span : wrapped;
}
int Wrap(int val, int closedMin, int openMax) {
    // An integer remainder by zero is undefined, whereas the float version merely yields
    // not-a-number.
    if (openMax == closedMin) throw std::domain_error("Wrap: the range is empty");
    // 64 bits, as the differences of two ints need them.
    const long long min = closedMin;
    const long long rest = (val - min) % (openMax - min);
    // A negative rest needs one more span, and rest + min + span is rest + openMax: -2 in [2, 7)
    // has rest -4 and gives 3.
    return static_cast<int>(rest + min < min ? rest + openMax : rest + min);
}
float Wrap01(float val) {
    const float rest = std::fmod(val, 1.0f);
    return rest < 0 ? rest + 1 : rest;
}
Vec3 WrapAngles(Vec3 angles) { return {WrapAngle(angles.x), WrapAngle(angles.y), WrapAngle(angles.z)}; }

bool IsInOpenRange(float val, float min, float max) { return min < val && val < max; }
bool IsInClosedRange(float val, float min, float max) { return min <= val && val <= max; }
bool IsBetween01(float val) { return IsInOpenRange(val, 0, 1); }
float Square(float n) { return n * n; }
bool SameSideOfZero(float a, float b) { return (a < 0 && b < 0) || (a > 0 && b > 0); }
bool OppositeSidesOfZero(float a, float b) { return (a < 0 && b > 0) || (a > 0 && b < 0); }

float GetAngle(Vec3 v1, Vec3 v2, Vec3 normal) {
    // Both arguments carry the product of the two lengths, which cancels, so v1 and v2 may have
    // any length but the normal must have length 1. From x to y about z this is atan2(1, 0), or 90
    // degrees.
    return std::atan2(glm::dot(glm::cross(v1, v2), normal), glm::dot(v1, v2)) * 57.29578f;
}

float GetAxisAndAngle(Vec3 fromVecA, Vec3 toVecB, Vec3& axis) {
    const float c = std::sqrt(glm::dot(fromVecA, fromVecA) * glm::dot(toVecB, toVecB));
    // Divided by both lengths, the cross product has the sine of the angle as its length, and the
    // dot product below becomes the cosine.
    const Vec3 w = glm::cross(fromVecA, toVecB) * (1 / c);
    const float m = glm::length(w);
    if (m == 0) {
        axis = {1, 0, 0};
        return 0;
    }
    axis = w * (1 / m);
    return std::atan2(m, 1 / c * glm::dot(fromVecA, toVecB));
}

// The order matters: from * result equals to, so the difference is expressed in the axes of
// "from".
Quat GetRelativeQuaternion(Quat from, Quat to) { return glm::inverse(from) * to; }

void QuaternionToAxisAngleRad(Quat q, Vec3& axis, float& angle) {
    // Rounding can push w just past 1, where acos has no answer.
    if (std::abs(q.w) > 1) q = glm::normalize(q);
    angle = 2 * std::acos(q.w);
    // The sine of half the angle, by which x, y and z are scaled. Near 0 there is hardly any
    // rotation and the axis is arbitrary, so x stands in.
    const float s = std::sqrt(1 - q.w * q.w);
    axis = s > 0.0001f ? Vec3(q.x, q.y, q.z) / s : Vec3(1, 0, 0);
}

Vec3 RandomOnUnitCircle() {
    const float angle = Random::Value() * TAU;
    return {std::sin(angle), std::cos(angle), 0};
}

void CheckNan(float num, std::string_view message) {
    // Infinities are reported as well, under the same "NaN" text. The caller carries on either
    // way.
    if (!std::isfinite(num)) Log::Error(fmt::format("NaN: {}", message));
}
void CheckNan(Vec2 vec, std::string_view message) {
    // The label is built on each call, even for a finite number, which costs time in hot code.
    CheckNan(vec.x, fmt::format("vec.x: {}", message));
    CheckNan(vec.y, fmt::format("vec.y: {}", message));
}
void CheckNan(Vec3 vec, std::string_view message) {
    CheckNan(Vec2(vec), message);
    CheckNan(vec.z, fmt::format("vec.z: {}", message));
}

}  // namespace MathHelper
