#pragma once

#include "platform/base/Maths.h"

/// Each of these answers false, with all results 0, when there is no answer.
namespace MathHelper {

/// The real roots of a x^2 + b x + c, in order when a is above 0. An a of 0 has no answer.
bool SolveQuadratic(float a, float b, float c, float& r1, float& r2);
/// pointB + coeffB * dirB is the point of that line nearest to pointA.
bool ClosestPointOnLine(Vec3 pointA, Vec3 pointB, Vec3 dirB, float& coeffB);
/// The same for the closest pair of points on two lines; parallel ones have none. Main thread only.
bool ClosestPointOnLines(Vec3 pointA, Vec3 dirA, Vec3 pointB, Vec3 dirB, float& coeffA, float& coeffB);

}  // namespace MathHelper
