#pragma once

#include "actors/behaviours/BehaveWithStates.h"

namespace TovixActor {

enum class MoveToTargetState { MTT_UNSET, MTT_STANDING, MTT_MOVING_TOWARDS, NUM_MTT_STATES };

/// Follows the brain's target closely. It never finishes by itself.
class BehaveMoveToTarget : public BehaveWithStates<MoveToTargetState> {
public:
    using eState = MoveToTargetState;

    static constexpr float TIME_BEFORE_PATH_REPLAN = 1.5f;
    static constexpr float RANGE_DEFAULT = 0.5f;
    static constexpr float DISPLACEMENT_TARGET_BEFORE_PATH_REPLAN = 1;

    eBehaviourCore _pBehaviourType() const override { return eBehaviourCore::MOVE_TO_TARGET; }
    bool _pShouldUpdate() const override { return BehaveBase::_pShouldUpdate() && HasTakenSides(); }
    bool _pHasTarget() const { return static_cast<bool>(_targetActor); }

protected:
    void EnterState(eState state) override;
    void UpdateState(eState state) override;

    float _rangeToAimFor = RANGE_DEFAULT;
    float _replanDist = DISPLACEMENT_TARGET_BEFORE_PATH_REPLAN;

private:
    using enum MoveToTargetState;
    /// It stops well inside the range, so that it does not set off again at the target's first step.
    static constexpr float STOP_SHARE_OF_RANGE = 0.6666667f;

    void UpdateUnset() { SwitchToState(MTT_STANDING); }
    void UpdateStanding();
    void UpdateMovingTowards();
    void CreateMovementTowards();

    Vec3 _posAtPathPlanTarget{0};
    Ref<ActorLogicBase> _targetActor;
};

}  // namespace TovixActor
