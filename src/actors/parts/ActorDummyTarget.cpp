/*
 * Answers a search for a decoy with false and empties the caller's reference, so that no old one
 * lingers there.
 */
#include "actors/parts/ActorDummyTarget.h"

#include "platform/object/Registration.h"

namespace TovixActor {

REGISTER(ActorDummyTarget)

bool ActorDummyTarget::FindActorDummyTarget(int /*idActor*/, Ref<ActorDummyTarget>& dummy) {
    dummy = {};
    return false;
}

}  // namespace TovixActor
