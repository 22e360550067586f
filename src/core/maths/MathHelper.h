#pragma once

#include <array>
#include <string_view>

#include "platform/base/Maths.h"
#include "platform/frame/Clock.h"

/// Scalar maths in single precision; angles are in degrees unless a name says radians. Nothing is checked:
/// a division by zero gives an infinity or not-a-number.
namespace MathHelper {

inline constexpr float TAU = 6.2831855f;

struct ExponentInfo {
    float _exp;
    float _rec;
};
/// 10^d and 10^-d by the number d of decimal places.
inline constexpr std::array<ExponentInfo, 10> _exponents{{{1, 1},
                                                          {10, 0.1f},
                                                          {100, 0.01f},
                                                          {1000, 0.001f},
                                                          {10000, 0.0001f},
                                                          {1e5f, 1e-5f},
                                                          {1e6f, 1e-6f},
                                                          {1e7f, 1e-7f},
                                                          {1e8f, 1e-8f},
                                                          {1e9f, 1e-9f}}};

/// Halves go away from zero. Throws std::out_of_range outside 0 to 9 decimal places.
float RoundToPrecision(float n, int decimalPlaces);
/// Halves go to the even digit. Throws std::out_of_range outside 0 to 15 decimal places.
double RoundToPrecision(double n, int decimalPlaces);
Vec3 RoundVector3ToPrecision(Vec3 v, int decimalPlaces);

bool ApproxEquals(float a, float b, float tolerance);
bool ApproxEquals(Vec2 a, Vec2 b, float tolerance);
bool ApproxEquals(Vec3 a, Vec3 b, float tolerance);

// The straight line through two points, beyond them too.
float Lerp(float x1, float y1, float x2, float y2, float x);
double Lerp(double x1, double y1, double x2, double y2, double x);
Vec2 LerpVector2(float x1, Vec2 y1, float x2, Vec2 y2, float x);
Vec3 LerpVector3(float x1, Vec3 y1, float x2, Vec3 y2, float x);

/// The part of a gap that closes within dt seconds when half of it closes every lambda seconds, whatever the
/// frame rate. A lambda of 0 or less closes all of it.
float LambdaDecay(float lambda, float dt);
float LambdaDecay(float value, float lambda, float dt);
float LambdaApproach(float value, float target, float lambda, float dt = Clock::Delta());
Vec3 LambdaApproach(Vec3 value, Vec3 target, float lambda, float dt = Clock::Delta());
Quat LambdaApproach(Quat value, Quat target, float lambda, float dt = Clock::Delta());
/// A cheaper approach that depends on the frame rate and overshoots when dt is longer than about 1.46 lambda.
float EaseTowards(float value, float to, float lambda, float dt = Clock::Delta());
void EaseTowards(float* value, float to, float lambda, float dt = Clock::Delta());
/// One step of a damped spring about 0. Answers the change of energy.
float StepSpring(float& pos, float& vel, float spring, float damping, float extForce, float mass, float dt);

/// The value moved by whole spans into [closedMin, openMax).
float Wrap(float val, float closedMin, float openMax);
int Wrap(int val, int closedMin, int openMax);
float Wrap01(float val);
/// Each angle in [-180, 180).
Vec3 WrapAngles(Vec3 angles);

bool IsInOpenRange(float val, float min, float max);
bool IsInClosedRange(float val, float min, float max);
/// Both ends excluded.
bool IsBetween01(float val);
float Square(float n);
// A zero is on no side.
bool SameSideOfZero(float a, float b);
bool OppositeSidesOfZero(float a, float b);

/// The angle from v1 to v2 in (-180, 180], positive when their cross product points along the normal.
float GetAngle(Vec3 v1, Vec3 v2, Vec3 normal);
/// Answers the angle in radians.
float GetAxisAndAngle(Vec3 fromVecA, Vec3 toVecB, Vec3& axis);
/// The rotation that, applied after "from", gives "to".
Quat GetRelativeQuaternion(Quat from, Quat to);
void QuaternionToAxisAngleRad(Quat q, Vec3& axis, float& angle);
Vec3 RandomOnUnitCircle();

/// Logs an error for a number that is infinite or none.
void CheckNan(float num, std::string_view message);
void CheckNan(Vec2 vec, std::string_view message);
void CheckNan(Vec3 vec, std::string_view message);

}  // namespace MathHelper
