/*
 * Turns the owner towards its target and asks the brain for a melee attack, picked at random, once
 * the target is near and in front.
 */
#include "actors/behaviours/BehaveAttackMeleeCore.h"

#include "actors/brain/BrainActorBase.h"
#include "platform/base/Random.h"
#include "platform/frame/Clock.h"

namespace TovixActor {

void BehaveAttackMeleeCore::OnUpdate() {
    // With both kinds of attack, the ranged one does the turning.
    if (!_ownerBrain->_pHasAttacksRanged()) FaceTarget();
}

void BehaveAttackMeleeCore::OnFixedUpdate() {
    if (!HasValidTarget() || !IsTargetInReach()) return;
    const auto now = static_cast<float>(Clock::Time());
    // The delay holds only on the move. An owner at its destination asks again on every fixed
    // update.
    if (!_ownerBrain->_pIsAtCurrentDestination() && now - _timeOfLastRequest < _movingAttackDelay) return;
    _timeOfLastRequest = now;
    _ownerBrain->RequestAttack(Random::Range(1, _numMeleeAttacks + 1));
}

bool BehaveAttackMeleeCore::IsTargetInReach() const {
    const TargetInfo target = _ownerBrain->_pTargetInfo();
    // Directions are compared by x and z alone: ahead (0, 0, 1) and a target at (0.6, 0, 0.8)
    // differ by 0.6 and 0.2, and both have to be below the tolerance.
    const Vec3 off = glm::abs(target._dirToTarget - _ownerBrain->_pOurForward());
    return target._distToTarget <= _rangeMelee && off.x < FACING_TOLERANCE && off.z < FACING_TOLERANCE;
}

}  // namespace TovixActor
