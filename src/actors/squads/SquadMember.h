#pragma once

#include "actors/ActorTypes.h"

namespace TovixActor {

class ActorLogicBase;

/// What a squad notes about one of its members.
struct SquadMember {
    void Reset() { *this = {}; }
    bool _pHasTarget() const { return _idActorTarget != NO_ACTOR; }

    /// Makes it give up its target when it next asks for one.
    bool _waitingToKick = false;
    bool _isAttacking = false;
    int _idActorMember = NO_ACTOR;
    int _idActorTarget = NO_ACTOR;
    /// How threatening it finds its target.
    float _targetScore = 0;
    float _targetingStartTime = -1;
    Ref<ActorLogicBase> _memberActor;
};

}  // namespace TovixActor
