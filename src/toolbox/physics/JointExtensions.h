#pragma once

#include <vector>

#include "platform/frame/Routine.h"
#include "toolbox/physics/PhysicsHelper.h"

namespace Extensions {

/// All that hang together with the body through joints, whichever of two holds the joint. Where joints form a ring, a
/// body can be listed more than once.
std::vector<Ref<RigidBody>> GetConnectedBodies(RigidBody& targ,
                                               int layerMask = TovixPhysics::PhysicsHelper::EVERY_LAYER);
/// Puts the body there at once, and takes the connected ones along, which it answers. Their joints cannot break during
/// the next two fixed steps.
std::vector<Ref<RigidBody>> MoveTo(RigidBody& targ, Vec3 position, Quat rotation,
                                   int layerMask = TovixPhysics::PhysicsHelper::EVERY_LAYER);
/// Keeps the first joint of each body from breaking for so many fixed steps.
Routine SetJointIndestructible(std::vector<Ref<RigidBody>> bodies, int forFrames);

}  // namespace Extensions
