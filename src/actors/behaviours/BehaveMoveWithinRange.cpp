#include "actors/behaviours/BehaveMoveWithinRange.h"

namespace TovixActor {

void BehaveMoveWithinRange::InitialiseData(const Arguments& /*initData*/) {
    _rangeMid = _rangeMin + (_rangeMax - _rangeMin) * 0.5f;
}

void BehaveMoveWithinRange::EnterState(STATE state) {
    if (state == MWR_MOVING_TOWARDS) return CreateMovementTowards();
    if (state == MWR_MOVING_AWAY) return CreateMovementAway();
    StopMoving();
}

void BehaveMoveWithinRange::UpdateState(STATE state) {
    if (state == MWR_UNSET) return UpdateUnset();
    if (state == MWR_STANDING) return UpdateStanding();
    if (state == MWR_MOVING_TOWARDS) return UpdateMovingTowards();
    if (state == MWR_MOVING_AWAY) return UpdateMovingAway();
}

void BehaveMoveWithinRange::UpdateStanding() {
    if (!HasTarget()) return;
    if (Distance() > _rangeMax) return SwitchToState(MWR_MOVING_TOWARDS);
    if (Distance() < _rangeMin) return SwitchToState(MWR_MOVING_AWAY);
}

void BehaveMoveWithinRange::UpdateMovingTowards() {
    if (!HasTarget()) return SwitchToState(MWR_STANDING);
    if (Distance() < _rangeMin) return SwitchToState(MWR_MOVING_AWAY);
    if (Distance() < _rangeMid) return SwitchToState(MWR_STANDING);
    if (IsStandingAfter(_cTimeBeforePathRePlan)) SwitchToState(MWR_MOVING_TOWARDS);
}

void BehaveMoveWithinRange::UpdateMovingAway() {
    if (!HasTarget()) return SwitchToState(MWR_STANDING);
    if (Distance() > _rangeMax) return SwitchToState(MWR_MOVING_TOWARDS);
    if (Distance() > _rangeMid) return SwitchToState(MWR_STANDING);
    if (IsStandingAfter(_cTimeBeforePathRePlan)) SwitchToState(MWR_MOVING_AWAY);
}

void BehaveMoveWithinRange::CreateMovementTowards() {
    if (HasTarget()) OrderMove(_ownerBrain->_pTargetInfo()._positionFloor);
}

void BehaveMoveWithinRange::CreateMovementAway() {
    if (!HasTarget()) return;
    const TargetInfo target = _ownerBrain->_pTargetInfo();
    OrderMove(target._positionFloor - target._dirToTarget * _rangeMax);
}

}  // namespace TovixActor
