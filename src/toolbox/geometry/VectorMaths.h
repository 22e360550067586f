#pragma once

#include "platform/base/Maths.h"
#include "platform/base/Plane.h"
#include "platform/render/Mesh.h"

class SceneObject;
class SimpleTransform;

/// The geometric side of the helper. Angles are in radians here, and extents are half sizes. Nothing is checked: a
/// division by zero gives an infinity or not-a-number.
namespace MathHelper {

// ---- vectors; an axis is taken as it is, so it should have length 1

Vec3 ProjectVector3(Vec3 v, Vec3 axis);
Vec2 ProjectVector2(Vec2 v, Vec2 axis);
/// The part of v across the axis.
Vec3 ClipVector3(Vec3 v, Vec3 axis);
Vec2 ClipVector2(Vec2 v, Vec2 axis);
Vec3 RotateVector3(Vec3 v, Vec3 axis, float angle);
Vec2 RotateVector2(Vec2 v, float angle);
/// Of the upright box round a turned one.
Vec2 RotateExtents2(Vec2 e, float angle);
float Vector2Cross(Vec2 a, Vec2 b);
Vec2 Vector2Perp(Vec2 a);
/// Some unit vector across it; zero for zero.
Vec3 GeneratePerpVector3(Vec3 a);
/// a x (b x c)
Vec3 TripleProduct(Vec3 a, Vec3 b, Vec3 c);
/// The steepest way up along the ground; zero on flat ground.
Vec3 GetUphillVector(Vec3 groundNormal);
float ExtentInDirection(Vec2 extents, Vec2 direction);
float ExtentInDirection(Vec3 extents, Vec3 direction);

// ---- rotations and poses

void GetAxesFromQuaternion(Quat q, Vec3& rightOut, Vec3& upOut, Vec3& forwardOut);
/// The corner of a turned box that lies furthest along the direction, as three signs in the box's own space.
Vec3 GetBoxMaxCorner(Quat boxRot, Vec3 direction);
/// B is given in the space of A.
void CombineTransforms(Vec3 posA, Quat rotA, Vec3 posB, Quat rotB, Vec3& posR, Quat& rotR);
void InvertTransform(Vec3 pos, Quat rot, Vec3& invPos, Quat& invRot);

// ---- boxes and planes, out of a space and into it

Vec3 TransformExtents(const SceneObject& tm, Vec3 extents);
Vec3 TransformExtents(const Mat4& m, Vec3 extents);
Vec3 TransformExtents(const SimpleTransform& tm, Vec3 extents);
Bounds TransformBounds(const SceneObject& tm, const Bounds& bounds);
Bounds TransformBounds(const Mat4& m, const Bounds& bounds);
Bounds TransformBounds(const SimpleTransform& tm, const Bounds& bounds);
/// Exact for rotations only: a scale is applied once more, not taken out.
Vec3 InverseTransformExtents(const SceneObject& tm, Vec3 extents);
Vec3 InverseTransformExtents(const SimpleTransform& tm, Vec3 extents);
Bounds InverseTransformBounds(const SceneObject& tm, const Bounds& bounds);
Bounds InverseTransformBounds(const SimpleTransform& tm, const Bounds& bounds);
/// Without an object the plane stays as it is.
Plane TransformPlane(const SceneObject* tm, const Plane& plane);
Plane InverseTransformPlane(const SceneObject* tm, const Plane& plane);

// ---- driving on a circle, from a place and a heading towards a destination

/// A measure for steering, not the circle through both places: it shrinks to 0 for a destination at the side, and is
/// infinite for one straight ahead or behind.
float GetCircleRadius(Vec3 originPosition, Quat originRotation, Vec3 destinationPosition);
/// That far to the side of the origin which faces away from the destination. The arc is measured as seen from there.
Vec3 GetCircleCenter(Vec3 originPosition, Quat originRotation, Vec3 destinationPosition);
float GetArcDistance(Vec3 originPosition, Quat originRotation, Vec3 destinationPosition);
/// The tightest circle that the grip holds at this speed.
float GetCircleRadius(float maxSpeed, float grip, float gravity);
float GetMaxSpeed(float radius, float grip, float gravity);
/// What the grip holds and what still leaves room to brake; at least 1.
float GetMaxSpeed(Vec3 originPosition, Quat originRotation, Vec3 destinationPosition, float destinationSpeed,
                  float grip, float deceleration, float gravity);

}  // namespace MathHelper
