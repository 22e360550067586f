/*
 * Adds one waiting state to the default walk along a link. Moving gives way to it while there is a
 * valid target and the destination is not yet reached, and resumes once the target is gone. Other
 * states go to the base class.
 */
#include "actors/behaviours/ZCSBehaveTraverseLinkWaitOnThreat.h"

namespace TovixActor {

void ZCSBehaveTraverseLinkWaitOnThreat::EnterState(STATE state) {
    if (state == ZCS_TLD_WAITING_ON_THREAT) return StopMoving();
    ZCSBehaveTraverseLinkDefault::EnterState(state);
}

void ZCSBehaveTraverseLinkWaitOnThreat::UpdateState(STATE state) {
    if (state == ZCS_TLD_WAITING_ON_THREAT) return UpdateWait();
    ZCSBehaveTraverseLinkDefault::UpdateState(state);
}

void ZCSBehaveTraverseLinkWaitOnThreat::UpdateMoving() {
    if (!_ownerBrain->_pIsAtCurrentDestination() && HasValidTarget()) return SwitchToState(ZCS_TLD_WAITING_ON_THREAT);
    ZCSBehaveTraverseLinkDefault::UpdateMoving();
}

void ZCSBehaveTraverseLinkWaitOnThreat::UpdateWait() {
    if (!HasValidTarget()) SwitchToState(ZCS_TLD_MOVING);
}

}  // namespace TovixActor
