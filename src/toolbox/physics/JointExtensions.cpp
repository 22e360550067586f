/*
 * Finds the bodies that joints link to a given one, and moves such a group as if it were rigid.
 * MoveTo collects the group, notes each pose relative to the leader, places the leader and then
 * everything from those notes. It ends by starting a routine that holds the joints' protections
 * for some fixed steps.
 */
#include "toolbox/physics/JointExtensions.h"

#include <algorithm>
#include <list>

#include "core/maths/MathHelper.h"
#include "platform/object/ObjectRegistry.h"
#include "toolbox/physics/PhysicsJoint.h"
#include "toolbox/physics/RigidBody.h"

namespace {
using Bodies = std::vector<Ref<RigidBody>>;

constexpr int STEPS_AFTER_A_MOVE = 2;

/// Depth first. Every joint is used once and then leaves the lists, so rings end.
void _GetConnectedBodies(Ref<RigidBody> body, Bodies& result, std::vector<Ref<PhysicsJoint>>& joints, Bodies& bodies) {
    for (auto i = std::ssize(joints) - 1; i >= 0; --i) {
        // The recursion below shortens both lists, so i can lie past their end when it returns.
        // Entries only shift to lower indices, so counting on downwards still meets all that are
        // left.
        if (i >= std::ssize(joints)) continue;
        const Ref<RigidBody> own = bodies[i], connected = joints[i]->ConnectedBody();
        // A joint that lacks either body links nothing, and stays in the lists unused.
        if (!own || !connected || (own != body && connected != body)) continue;
        // Both lists must lose the same entry, because bodies[i] belongs to joints[i].
        joints.erase(joints.begin() + i);
        bodies.erase(bodies.begin() + i);
        const Ref<RigidBody> other = connected == body ? own : connected;
        result.push_back(other);
        _GetConnectedBodies(other, result, joints, bodies);
    }
}
}  // namespace

Bodies Extensions::GetConnectedBodies(RigidBody& targ, int layerMask) {
    std::vector<Ref<PhysicsJoint>> joints;
    Bodies bodies, result;
    TovixPhysics::PhysicsHelper::GetJointsAndTheirRigidbodies(joints, bodies, layerMask);
    _GetConnectedBodies(targ, result, joints, bodies);
    // A ring leads back to the start: with joints A-B, B-C and C-A the search from A lists C, B
    // and A, and A is taken out here.
    if (const auto self = std::ranges::find(result, Ref<RigidBody>(targ)); self != result.end()) result.erase(self);
    return result;
}

Bodies Extensions::MoveTo(RigidBody& targ, Vec3 position, Quat rotation, int layerMask) {
    struct Follower {
        SceneObject* object;
        Vec3 relPos;
        Quat relRot;
    };
    SceneObject& leader = targ.Object();
    // The relative poses have to be read before the leader moves.
    const Bodies bodies = GetConnectedBodies(targ, layerMask);
    std::vector<Follower> followers;
    for (const Ref<RigidBody>& body : bodies) {
        followers.push_back({&body->Object(), leader.ToLocal(body->Position()),
                             MathHelper::GetRelativeQuaternion(leader.Rotation(), body->Rotation())});
    }
    // The leader follows itself, since placing a body that is its parent would carry it off.
    followers.push_back({&leader, Vec3(0), NO_TURN});
    // Parents first, whose paths are shorter: moving one would carry off a child that is in its place already.
    std::ranges::stable_sort(followers, {}, [](const Follower& follower) { return follower.object->Path().size(); });

    leader.SetPosition(position);
    leader.SetRotation(rotation);
    // Taken once before the loop, in which the leader can be carried along for a while.
    const Mat4 leaderToWorld = leader.WorldMatrix();
    for (const Follower& follower : followers) {
        follower.object->SetPosition(Vec3(leaderToWorld * Vec4(follower.relPos, 1)));
        follower.object->SetRotation(rotation * follower.relRot);
    }

    // With no host to be found, the bodies are still moved but no protection starts.
    const Ref<Component> host = leader.IsActiveInScene() ? Ref<Component>(targ) : ObjectRegistry::Find<Component>();
    if (host) host->StartRoutine(SetJointIndestructible(bodies, STEPS_AFTER_A_MOVE));
    return bodies;
}

// The protections also end when the routine is dropped with its host.
Routine Extensions::SetJointIndestructible(Bodies bodies, int forFrames) {
    // A Protection can be neither copied nor moved, so it needs a container that never relocates
    // its elements.
    std::list<PhysicsJoint::Protection> protections;
    for (const Ref<RigidBody>& body : bodies) {
        if (const Ref<PhysicsJoint> joint = body ? body->Get<PhysicsJoint>() : nullptr)
            protections.emplace_back(*joint);
    }
    // The list lives in the coroutine's frame, so the protections hold across each wait and end
    // with the routine.
    for (; forFrames > 0; --forFrames) co_await NextFixedStep();
}
