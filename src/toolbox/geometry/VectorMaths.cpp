/*
 * Works out vectors, poses, boxes, planes and the speeds of a drive along an arc, as free
 * functions that keep no state. Boxes and planes held in a SimpleTransform or a scene object are
 * mostly brought to a matrix or to a point and a direction first, and rebuilt afterwards. The
 * driving functions build on one another: the radius leads to the centre, both lead to the arc's
 * length, and radius and length together limit the speed.
 */
#include "toolbox/geometry/VectorMaths.h"

#include "core/maths/MathHelper.h"
#include "platform/object/SceneObject.h"
#include "toolbox/geometry/GeometryExtensions.h"
#include "toolbox/geometry/SimpleTransform.h"

namespace {
// Stands in where the radius is not finite: with grip 1 and gravity 10 the speed is then limited
// to about 316.
constexpr float RADIUS_OF_A_STRAIGHT_ROAD = 10000;
constexpr float LOWEST_ARC_SPEED = 1;

// The columns are the axes and the position. The last component is 0 for an axis and 1 for the
// position, so that only points are moved along.
Mat4 MatrixOf(const SimpleTransform& tm) {
    return {Vec4(tm.right(), 0), Vec4(tm.up(), 0), Vec4(tm.forward(), 0), Vec4(tm.position(), 1)};
}

// A plane holds the points where dot(normal, p) + distance is 0: normal (0, 1, 0) with distance -3
// gives (0, 3, 0). This needs a normal of length 1.
Vec3 PointOn(const Plane& plane) { return plane.normal * -plane.distance; }

/// Unlike Plane::Through, this takes a zero normal.
Plane PlaneThrough(Vec3 point, Vec3 normal) {
    const Vec3 unit = Normalised(normal);
    return {unit, -glm::dot(unit, point)};
}
}  // namespace

namespace MathHelper {

Vec3 ProjectVector3(Vec3 v, Vec3 axis) { return glm::dot(v, axis) * axis; }
Vec2 ProjectVector2(Vec2 v, Vec2 axis) { return glm::dot(v, axis) * axis; }
Vec3 ClipVector3(Vec3 v, Vec3 axis) { return v - ProjectVector3(v, axis); }
Vec2 ClipVector2(Vec2 v, Vec2 axis) { return v - ProjectVector2(v, axis); }

// Rodrigues' formula: the part along the axis stays and the rest turns. The cross product has its
// factors swapped, hence the minus. A quarter turn of (1, 0, 0) about (0, 1, 0) gives (0, 0, -1).
Vec3 RotateVector3(Vec3 v, Vec3 axis, float angle) {
    const float cos = std::cos(angle);
    return v * cos + axis * (glm::dot(v, axis) * (1 - cos)) - glm::cross(v, axis) * std::sin(angle);
}

Vec2 RotateVector2(Vec2 v, float angle) { return v * std::cos(angle) + Vector2Perp(v) * std::sin(angle); }

// Half sizes (2, 1) become (1, 2) after a quarter turn, and about (2.12, 2.12) after an eighth.
// The absolute values keep the sizes from cancelling out at other angles.
Vec2 RotateExtents2(Vec2 e, float angle) {
    return e * std::abs(std::cos(angle)) + Vec2(e.y, e.x) * std::abs(std::sin(angle));
}

float Vector2Cross(Vec2 a, Vec2 b) { return a.x * b.y - a.y * b.x; }
Vec2 Vector2Perp(Vec2 a) { return {-a.y, a.x}; }

// The cross product needs a second vector that is not parallel to a, so the axis of a's one
// largest component is avoided. For (0, 5, 0) that is RIGHT, because UP would give zero.
Vec3 GeneratePerpVector3(Vec3 a) {
    const Vec3 size = glm::abs(a);
    Vec3 other = UP;
    if (size.x > size.y && size.x > size.z) other = FORWARD;
    if (size.x <= size.y && size.y > size.z) other = RIGHT;
    return Normalised(glm::cross(other, a));
}

Vec3 TripleProduct(Vec3 a, Vec3 b, Vec3 c) { return b * glm::dot(a, c) - c * glm::dot(a, b); }
Vec3 GetUphillVector(Vec3 groundNormal) { return Normalised(ClipVector3(UP, groundNormal)); }
// Taking absolute values picks the corner furthest along the direction: (2, 1) along (0.6, -0.8)
// reaches 1.2 + 0.8 = 2.
float ExtentInDirection(Vec2 extents, Vec2 direction) { return glm::dot(glm::abs(extents), glm::abs(direction)); }
float ExtentInDirection(Vec3 extents, Vec3 direction) { return glm::dot(glm::abs(extents), glm::abs(direction)); }

// ---- rotations and poses

void GetAxesFromQuaternion(Quat q, Vec3& rightOut, Vec3& upOut, Vec3& forwardOut) {
    const Mat3 axes = glm::mat3_cast(q);
    rightOut = axes[0];
    upOut = axes[1];
    forwardOut = axes[2];
}

// The direction is turned into the box's space, where the sign of each component chooses a side. A
// component of 0 chooses the positive side.
Vec3 GetBoxMaxCorner(Quat boxRot, Vec3 direction) {
    const Vec3 local = TovixEngine::Rotation3d(boxRot).InverseRotateVector(direction);
    const auto side = [](float along) { return along >= 0 ? 1.0f : -1.0f; };
    return {side(local.x), side(local.y), side(local.z)};
}

// The inputs are copies, so the results may be written to the very variables that were passed in.
void CombineTransforms(Vec3 posA, Quat rotA, Vec3 posB, Quat rotB, Vec3& posR, Quat& rotR) {
    posR = posA + rotA * posB;
    rotR = rotA * rotB;
}

// The inverse rotation must come first: undoing p' = rot * p + pos also turns the negated position
// back.
void InvertTransform(Vec3 pos, Quat rot, Vec3& invPos, Quat& invRot) {
    invRot = glm::inverse(rot);
    invPos = invRot * -pos;
}

// ---- boxes and planes

Vec3 TransformExtents(const SceneObject& tm, Vec3 extents) { return TransformExtents(tm.WorldMatrix(), extents); }
Vec3 TransformExtents(const Mat4& m, Vec3 extents) { return Extensions::TransformExtents(m, extents); }
Vec3 TransformExtents(const SimpleTransform& tm, Vec3 extents) { return TransformExtents(MatrixOf(tm), extents); }

Bounds TransformBounds(const SceneObject& tm, const Bounds& bounds) { return bounds.Moved(tm.WorldMatrix()); }
Bounds TransformBounds(const Mat4& m, const Bounds& bounds) { return bounds.Moved(m); }
Bounds TransformBounds(const SimpleTransform& tm, const Bounds& bounds) { return bounds.Moved(MatrixOf(tm)); }

Vec3 InverseTransformExtents(const SceneObject& tm, Vec3 extents) {
    // For a pure rotation the transpose is the inverse.
    return TransformExtents(glm::transpose(tm.WorldMatrix()), extents);
}

Vec3 InverseTransformExtents(const SimpleTransform& tm, Vec3 extents) {
    return TransformExtents(glm::transpose(MatrixOf(tm)), extents);
}

Bounds InverseTransformBounds(const SceneObject& tm, const Bounds& bounds) {
    return Extensions::BoundsAround(tm.ToLocal(bounds.Centre()),
                                    InverseTransformExtents(tm, Extensions::Extents(bounds)));
}

Bounds InverseTransformBounds(const SimpleTransform& tm, const Bounds& bounds) {
    return Extensions::BoundsAround(tm.InverseTransformPoint(bounds.Centre()),
                                    InverseTransformExtents(tm, Extensions::Extents(bounds)));
}

// A point on the plane and the normal are moved separately, then the distance is worked out anew.
// Under an object raised by 2 without a turn, the plane at height 3 passes through (0, 5, 0) and
// its distance becomes -5.
Plane TransformPlane(const SceneObject* tm, const Plane& plane) {
    return tm ? PlaneThrough(tm->ToWorld(PointOn(plane)), tm->Rotation() * plane.normal) : plane;
}

Plane InverseTransformPlane(const SceneObject* tm, const Plane& plane) {
    return tm ? PlaneThrough(tm->ToLocal(PointOn(plane)), glm::inverse(tm->Rotation()) * plane.normal) : plane;
}

// ---- driving on a circle

float GetCircleRadius(Vec3 originPosition, Quat originRotation, Vec3 destinationPosition) {
    // With heading (0, 0, 1) and a destination 3 to the side and 4 ahead, this is 5 * 4 / 3, about
    // 6.67. A destination at the origin itself gives not-a-number.
    const Vec3 heading = originRotation * FORWARD, toDest = destinationPosition - originPosition;
    // The cotangent as a quotient of the two products: the sine of a rounded half turn would not be 0.
    return std::abs(glm::length(toDest) * glm::dot(heading, toDest) / glm::length(glm::cross(heading, toDest)));
}

Vec3 GetCircleCenter(Vec3 originPosition, Quat originRotation, Vec3 destinationPosition) {
    const float radius = GetCircleRadius(originPosition, originRotation, destinationPosition);
    // Only the sign of the angle counts, taken about the origin's own up axis: from 0 on the
    // centre lies towards -RIGHT, below 0 towards RIGHT.
    const float angle = GetAngle(originRotation * FORWARD, destinationPosition - originPosition, originRotation * UP);
    return originPosition + (originRotation * -RIGHT) * (angle >= 0 ? radius : -radius);
}

float GetArcDistance(Vec3 originPosition, Quat originRotation, Vec3 destinationPosition) {
    const float radius = GetCircleRadius(originPosition, originRotation, destinationPosition);
    // Must come before the centre, which has no usable place at an infinite radius. Not-a-number
    // is caught here too.
    if (!std::isfinite(radius)) return std::numeric_limits<float>::infinity();
    const Vec3 centre = GetCircleCenter(originPosition, originRotation, destinationPosition);
    // The angle is in degrees, so this is a share of the circumference: 90 degrees at radius 10
    // make about 15.7.
    return radius * TAU * AngleBetween(originPosition - centre, destinationPosition - centre) / 360;
}

// Speed 20 with grip 1 and gravity 10 needs a radius of 40. The absolute value lets gravity be
// given as negative.
float GetCircleRadius(float maxSpeed, float grip, float gravity) {
    return std::abs(maxSpeed * maxSpeed / (grip * gravity));
}

// Reverses the radius for a speed: radius 40, grip 1 and gravity 10 give 20 again.
float GetMaxSpeed(float radius, float grip, float gravity) {
    return std::sqrt(std::abs((std::isfinite(radius) ? radius : RADIUS_OF_A_STRAIGHT_ROAD) * grip * gravity));
}

float GetMaxSpeed(Vec3 originPosition, Quat originRotation, Vec3 destinationPosition, float destinationSpeed,
                  float grip, float deceleration, float gravity) {
    const float held = GetMaxSpeed(GetCircleRadius(originPosition, originRotation, destinationPosition), grip, gravity);
    const float braked =
        GetArcDistance(originPosition, originRotation, destinationPosition) * deceleration + destinationSpeed;
    // The lower limit wins, and the floor comes last: 20 and 12 give 12, while 20 and 0.4 give 1.
    return std::max(LOWEST_ARC_SPEED, std::min(held, braked));
}

}  // namespace MathHelper
