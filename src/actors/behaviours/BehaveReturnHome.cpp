#include "actors/behaviours/BehaveReturnHome.h"

#include "actors/parts/ActorLogicBase.h"

namespace TovixActor {

void BehaveReturnHome::EnterState(STATE state) {
    if (state == RH_MOVING) return CreateMovementTowards();
    if (state == RH_FINISHED) return Arrive();
    _homePos = Vec3(0);
    StopMoving();
}

void BehaveReturnHome::UpdateState(STATE state) {
    if (state == RH_UNSET) return UpdateUnset();
    if (state == RH_MOVING) return UpdateMoving();
}

void BehaveReturnHome::UpdateUnset() {
    _homePos = _ownerBrain->_pHomePosition();
    if (!IsSamePoint(_homePos, Vec3(0))) SwitchToState(RH_MOVING);
}

void BehaveReturnHome::Arrive() {
    if (_destroyOnArrival && _pHasOwner()) return _pOwnerActor()->ReturnActor();
    // Finishing takes the owner away.
    const Ref<BrainActorBase> brain = _ownerBrain;
    Finish();
    if (brain) brain->RevertToDefaultBehaviours(eBType::MOVE);
}

}  // namespace TovixActor
