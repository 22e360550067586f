/*
 * Treats a target as valid while its id still leads to an actor and that actor is alive.
 */
#include "tests/scenes/actors/cast/FighterSquad.h"

#include "actors/parts/ActorDataBase.h"
#include "actors/parts/ActorLogicBase.h"
#include "platform/object/Registration.h"

REGISTER(FighterSquad)

bool FighterSquad::IsValidTarget(int targetIdActor) const {
    Ref<TovixActor::ActorLogicBase> target;
    return TovixActor::ActorDataBase::FindActor(targetIdActor, target) && target && target->_pIsAlive();
}
