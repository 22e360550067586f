#include "actors/behaviours/BehaveAttackRangedCore.h"

#include "actors/brain/BrainActorBase.h"
#include "actors/parts/ActorLogicBase.h"

namespace TovixActor {

bool BehaveAttackRangedCore::ShouldAim() const { return HasValidTarget() && !_pOwnerActor()->_pIsPlayer(); }

void BehaveAttackRangedCore::OnUpdate() {
    if (ShouldAim()) FaceTarget();
}

void BehaveAttackRangedCore::OnFixedUpdate() {
    if (!ShouldAim()) return;
    if (AngleBetween(_ownerBrain->_pTargetInfo()._dirToTarget, _ownerBrain->_pOurForward()) <= _cFireAngle)
        _ownerBrain->RequestAttack(RANGED_ATTACK);
}

}  // namespace TovixActor
