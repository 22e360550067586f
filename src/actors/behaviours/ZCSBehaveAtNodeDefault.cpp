#include "actors/behaviours/ZCSBehaveAtNodeDefault.h"

#include "actors/paths/PathNode.h"
#include "platform/base/Random.h"

namespace TovixActor {

void ZCSBehaveAtNodeDefault::EnterState(STATE state) {
    if (state == ZCS_AND_UNSET) return StopMoving();
    if (state == ZCS_AND_STANDING) return DrawTimeAtNode();
    if (state == ZCS_AND_LEAVENODE) return LeaveNode();
    if (state == ZCS_AND_FINISHED) return Finish();
}

void ZCSBehaveAtNodeDefault::UpdateState(STATE state) {
    if (state == ZCS_AND_UNSET) return UpdateUnset();
    if (state == ZCS_AND_STANDING) return UpdateStanding();
}

void ZCSBehaveAtNodeDefault::UpdateStanding() {
    if (_timerState >= _timeAtNode) SwitchToState(ZCS_AND_LEAVENODE);
}

void ZCSBehaveAtNodeDefault::DrawTimeAtNode() {
    const std::shared_ptr<PathNode> node = _pPathNode();
    _timeAtNode = node ? Random::Range(node->_stopTimeMin, node->_stopTimeMax) : 0;
}

void ZCSBehaveAtNodeDefault::LeaveNode() {
    if (!ChooseNextNode() || !HandOverTo(_pPathNodeLink()->_traverseLinkBehaviour)) SwitchToState(ZCS_AND_FINISHED);
}

}  // namespace TovixActor
