#pragma once

#include "platform/base/Maths.h"
#include "platform/object/Ref.h"

namespace TovixActor {

class ActorLogicBase;

/// What a brain knows of its target, as of the last fixed step.
struct TargetInfo {
    void Reset() { *this = {}; }

    int _knowledgeProjectData = 0;
    bool _fullyOnScreen = false;
    bool _dummyTarget = false;
    Ref<ActorLogicBase> _actorTarget;
    float _speed = 0;
    /// This and the two directions run from the owner's look origin to the target's aim point.
    float _distToTarget = 0;
    float _timeTargetAssigned = 0;
    /// Its feet, and its aim point.
    Vec3 _positionFloor{0};
    Vec3 _positionTarget{0};
    Vec3 _forward{0};
    Vec3 _moveDir{0};
    Vec3 _dirToTarget{0};
    Vec3 _dirToTargetFlat{0};
};

}  // namespace TovixActor
