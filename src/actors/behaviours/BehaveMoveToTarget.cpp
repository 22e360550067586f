#include "actors/behaviours/BehaveMoveToTarget.h"

#include "actors/parts/ActorLogicBase.h"

namespace TovixActor {

void BehaveMoveToTarget::EnterState(eState state) {
    if (state == MTT_MOVING_TOWARDS) {
        CreateMovementTowards();
    } else {
        StopMoving();
    }
}

void BehaveMoveToTarget::UpdateState(eState state) {
    _targetActor = _ownerBrain->_pHasTarget() ? _ownerBrain->_pTargetInfo()._actorTarget : nullptr;
    if (state == MTT_UNSET) return UpdateUnset();
    if (state == MTT_STANDING) return UpdateStanding();
    if (state == MTT_MOVING_TOWARDS) return UpdateMovingTowards();
}

void BehaveMoveToTarget::UpdateStanding() {
    if (_pHasTarget() && _ownerBrain->_pTargetInfo()._distToTarget > _rangeToAimFor) SwitchToState(MTT_MOVING_TOWARDS);
}

void BehaveMoveToTarget::UpdateMovingTowards() {
    if (!_pHasTarget() || _ownerBrain->_pTargetInfo()._distToTarget < _rangeToAimFor * STOP_SHARE_OF_RANGE)
        return SwitchToState(MTT_STANDING);
    const bool hasTargetLeft = glm::distance(_targetActor->_pPosition(), _posAtPathPlanTarget) >= _replanDist;
    if (hasTargetLeft || IsStandingAfter(TIME_BEFORE_PATH_REPLAN)) SwitchToState(MTT_MOVING_TOWARDS);
}

void BehaveMoveToTarget::CreateMovementTowards() {
    if (!_ownerBrain || !_pHasTarget()) return;
    _posAtPathPlanTarget = _targetActor->_pPosition();
    OrderMove(_posAtPathPlanTarget);
}

}  // namespace TovixActor
