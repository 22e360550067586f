#pragma once

#include "actors/parts/ActorLogicBase.h"

namespace TovixActor {

/// A decoy: an actor that is only noticed from within its range, and then with a bonus. This game has no use for
/// decoys, so range and bonus are 0 and none is ever found by its id.
class ActorDummyTarget : public ActorLogicBase {
public:
    float _pEffectiveRange() const { return 0; }
    float _pPriorityScore() const { return 0; }

    static bool FindActorDummyTarget(int idActor, Ref<ActorDummyTarget>& dummy);
    static bool DoesActorIdBelongToDummyTarget(int /*idActor*/) { return false; }

    FIELDS(ActorLogicBase)
};

}  // namespace TovixActor
