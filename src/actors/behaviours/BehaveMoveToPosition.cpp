#include "actors/behaviours/BehaveMoveToPosition.h"

#include "actors/parts/ActorLogicBase.h"

namespace TovixActor {

void BehaveMoveToPosition::InitialiseData(const Arguments& /*initData*/) {
    if (_pHasOwner()) _healthOnStart = _pOwnerActor()->_pHealth();
}

void BehaveMoveToPosition::OnReturnedToPool() {
    _finishOnDamage = _finishOnThreat = false;
    _moveToPos = Vec3(0);
}

void BehaveMoveToPosition::EnterState(STATE state) {
    if (state == MTP_UNSET) return StopMoving();
    if (state == MTP_MOVING) return CreateMovementTowards();
    if (state == MTP_FINISHED) {
        _moveToPos = Vec3(0);
        Finish();
    }
}

void BehaveMoveToPosition::UpdateState(STATE state) {
    if (state == MTP_FINISHED) return;
    if (ShouldGiveUp()) return SwitchToState(MTP_FINISHED);
    if (state == MTP_UNSET) return UpdateUnset();
    if (state == MTP_MOVING) return UpdateMoving();
}

bool BehaveMoveToPosition::ShouldGiveUp() const {
    return (_finishOnDamage && _pOwnerActor()->_pHealth() != _healthOnStart) || (_finishOnThreat && HasValidTarget());
}

void BehaveMoveToPosition::UpdateUnset() {
    if (!IsSamePoint(_moveToPos, Vec3(0))) SwitchToState(MTP_MOVING);
}

}  // namespace TovixActor
