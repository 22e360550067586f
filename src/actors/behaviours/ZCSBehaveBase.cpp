#include "actors/behaviours/ZCSBehaveBase.h"

#include "actors/brain/BrainActorBase.h"
#include "actors/paths/PathNode.h"

namespace TovixActor {

void ZCSBehaveBase::Finish() {
    if (_ownerBrain) _ownerBrain->ZanderConstructorScriptExit();
    BehaveBase::Finish();
}

bool ZCSBehaveBase::ChooseNextNode() {
    if (!_pPathNode()) return false;
    ZcsInfo& info = *_zcsInfo;
    const std::shared_ptr<PathNode> next =
        info._pathNodeCurrent->GetRandomNextNodeWithLink(false, info._pathNodePrevious.get(), info._nodeLinkCurrent);
    if (!next || !info._nodeLinkCurrent) return false;
    info._pathNodePrevious = std::exchange(info._pathNodeCurrent, next);
    return true;
}

bool ZCSBehaveBase::HandOverTo(eBehaviourCore kind) {
    return _ownerBrain && _ownerBrain->ZanderConstructorScriptPushBehaviour(kind, true);
}

}  // namespace TovixActor
