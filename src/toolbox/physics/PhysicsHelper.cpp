/*
 * Computes impulses between two bodies along an axis, tests boxes and circles for contact, and
 * gathers joints with their bodies. The collision, braking and friction impulses all come down to
 * CalculateRequiredImpulse, with a wanted speed difference or a cap of their own.
 */
#include "toolbox/physics/PhysicsHelper.h"

#include <algorithm>
#include <bitset>

#include "platform/object/ObjectRegistry.h"
#include "toolbox/geometry/LineMaths.h"
#include "toolbox/physics/PhysicsJoint.h"
#include "toolbox/physics/RigidBody.h"

namespace TovixPhysics::PhysicsHelper {

float CalculateRequiredImpulse(float invMassA, float invMassB, float velA, float velB, float wantSpeedDelta) {
    // An impulse j changes velA - velB by j times the sum of the inverse masses. With inverse
    // masses 1 and 1, speeds 3 and 1 and a wanted difference of 0 it is -1, and both end at 2.
    return (wantSpeedDelta - (velA - velB)) / (invMassA + invMassB);
}

float CalculateCollisionImpulse(float invMassA, float invMassB, float velA, float velB, float bounce) {
    // The speed difference is reversed and scaled: in the same example a bounce of 1 gives -2,
    // which swaps the speeds.
    return CalculateRequiredImpulse(invMassA, invMassB, velA, velB, -(velA - velB) * bounce);
}

float CalculateBrakingImpulse(float invMassA, float invMassB, float velA, float velB, float maxImpulse) {
    const float impulse = CalculateRequiredImpulse(invMassA, invMassB, velA, velB, 0);
    // Where stopping takes more than the cap, the bodies are only slowed: -1 with a cap of 0.4
    // becomes -0.4.
    return impulse < -maxImpulse ? -maxImpulse : std::min(impulse, maxImpulse);
}

float CalculateFrictionImpulse(float invMassA, float invMassB, float velA, float velB, float normalImpulse,
                               float frictionCoeff) {
    return CalculateBrakingImpulse(invMassA, invMassB, velA, velB, std::abs(normalImpulse * frictionCoeff));
}

bool DoBoundsCollisionTest(const Bounds& boundsA, const Bounds& boundsB, Vec3& normal, float& penetration) {
    struct WayOut {
        Vec3 direction;
        float depth;
    };
    // How far A must move along each axis to leave B, forwards and backwards. With A from 0 to 2
    // and B from 1 to 3 these are 3 and 1.
    const Vec3 ahead = boundsB.high - boundsA.low, back = boundsA.high - boundsB.low;
    const WayOut ways[] = {{UP, ahead.y},    {-UP, back.y},      {-RIGHT, back.x},
                           {RIGHT, ahead.x}, {FORWARD, ahead.z}, {-FORWARD, back.z}};
    // On equal depths the earlier entry wins, so UP comes before the rest.
    const WayOut& shortest = *std::ranges::min_element(ways, {}, &WayOut::depth);
    normal = shortest.direction;
    penetration = shortest.depth;
    return penetration >= 0;
}

bool DoRayCircleTest(Vec2 rayStart, Vec2 rayDir, Vec2 circlePos, float circleRadius, float& rayHitDist) {
    const Vec2 d = rayStart - circlePos;
    float leavesAt = 0;
    // Puts the ray into the circle's equation. From (-5, 0) along (1, 0), a circle of radius 2
    // round zero is entered at 3 and left at 7.
    if (!MathHelper::SolveQuadratic(glm::dot(rayDir, rayDir), 2 * glm::dot(d, rayDir),
                                    glm::dot(d, d) - circleRadius * circleRadius, rayHitDist, leavesAt))
        return false;
    if (rayHitDist < -circleRadius) return false;
    rayHitDist = std::max(rayHitDist, 0.0f);
    return true;
}

void GetJointsAndTheirRigidbodies(std::vector<Ref<PhysicsJoint>>& joints, std::vector<Ref<RigidBody>>& rigidbodies,
                                  int layerMask) {
    // As unsigned, -1 has all 32 bits set and so lets every layer through.
    const std::bitset<32> layers(static_cast<unsigned>(layerMask));
    joints = ObjectRegistry::FindAll<PhysicsJoint>();
    std::erase_if(joints, [&](const Ref<PhysicsJoint>& joint) {
        return !layers[static_cast<unsigned>(joint->Object().Layer()) % layers.size()];
    });
    rigidbodies.clear();
    // A missing body is kept as an empty entry, so that both lists share their indices.
    for (const Ref<PhysicsJoint>& joint : joints) rigidbodies.push_back(joint->Get<RigidBody>());
}

}  // namespace TovixPhysics::PhysicsHelper
