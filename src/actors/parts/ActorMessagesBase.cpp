/*
 * Passes a request for a move on to the movement system, which belongs to the visual part. The
 * actor's id comes from the logic part, with NO_ACTOR as the answer when there is none.
 */
#include "actors/parts/ActorMessagesBase.h"

#include "actors/moves/MovementSystemBase.h"
#include "actors/parts/ActorDataBase.h"
#include "actors/parts/ActorLogicBase.h"
#include "actors/parts/ActorVisualBase.h"
#include "platform/object/Registration.h"

namespace TovixActor {

REGISTER(ActorMessagesBase)

void ActorMessagesBase::OnCreate() {
    Component::OnCreate();
    _actorVis = Get<ActorVisualBase>();
    _actorData = Get<ActorDataBase>();
    _actorLogic = Get<ActorLogicBase>();
}

int ActorMessagesBase::_pIdActor() const { return _actorLogic ? _actorLogic->_pIdActor() : NO_ACTOR; }

void ActorMessagesBase::RequestMove(unsigned hashId, bool abortCurrentIfPoss, bool queueOtherwise) {
    PlayMove(hashId, abortCurrentIfPoss, queueOtherwise);
}

void ActorMessagesBase::PlayMove(unsigned hashId, bool abortCurrentIfPoss, bool queueOtherwise) {
    // Looked up on each call, not stored in OnCreate, because the visual part makes it in its own
    // OnCreate, which may run later.
    const Ref<MovementSystemBase> moves = _actorVis ? _actorVis->_pMovementSystem() : nullptr;
    if (moves) moves->PlayMove(hashId, abortCurrentIfPoss, queueOtherwise, {});
}

}  // namespace TovixActor
