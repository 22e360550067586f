#pragma once

#include <algorithm>

#include "actors/ActorTypes.h"

namespace TovixActor {

class ActorLogicBase;

/// What a squad notes about an enemy that some of its members are after.
struct SquadTarget {
    void Reset() { *this = {}; }
    void IncrementNumTargeters() { ++_numTargeters; }
    void DecrementNumTargeters() { _numTargeters = std::max(_numTargeters - 1, 0); }

    int _idActor = NO_ACTOR;
    int _numTargeters = 0;
    Ref<ActorLogicBase> _targetActor;
};

}  // namespace TovixActor
