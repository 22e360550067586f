#pragma once

#include <vector>

#include "platform/object/Ref.h"
#include "platform/render/Mesh.h"

class PhysicsJoint;
class RigidBody;

namespace TovixPhysics::PhysicsHelper {

inline constexpr int EVERY_LAYER = -1;

// The impulse on A, and against it on B, along one axis. Masses are given as their inverses; two zeros divide by zero.

float CalculateRequiredImpulse(float invMassA, float invMassB, float velA, float velB, float wantSpeedDelta);
float CalculateCollisionImpulse(float invMassA, float invMassB, float velA, float velB, float bounce);
float CalculateBrakingImpulse(float invMassA, float invMassB, float velA, float velB, float maxImpulse);
float CalculateFrictionImpulse(float invMassA, float invMassB, float velA, float velB, float normalImpulse,
                               float frictionCoeff);

/// Touching counts. The normal is the shortest way for A out of B; for boxes apart, the penetration is below 0.
bool DoBoundsCollisionTest(const Bounds& boundsA, const Bounds& boundsB, Vec3& normal, float& penetration);
/// The distance is in lengths of the direction. It is 0 for a ray that entered the circle at most one radius before its
/// start; one that entered earlier misses.
bool DoRayCircleTest(Vec2 rayStart, Vec2 rayDir, Vec2 circlePos, float circleRadius, float& rayHitDist);

/// All active joints on those layers, and for each the body on its own object, or none.
void GetJointsAndTheirRigidbodies(std::vector<Ref<PhysicsJoint>>& joints, std::vector<Ref<RigidBody>>& rigidbodies,
                                  int layerMask = EVERY_LAYER);

}  // namespace TovixPhysics::PhysicsHelper
