#pragma once

#include "actors/behaviours/BehaveWithStates.h"

namespace TovixActor {

enum class MoveWithinRangeState { MWR_UNSET, MWR_STANDING, MWR_MOVING_TOWARDS, MWR_MOVING_AWAY, NUM_MWR_STATES };

/// Keeps its distance from the brain's target: outside a band it walks to the band's middle. It never finishes by
/// itself.
class BehaveMoveWithinRange : public BehaveWithStates<MoveWithinRangeState> {
public:
    using STATE = MoveWithinRangeState;

    static constexpr float _cRangeMinDefault = 10;
    static constexpr float _cRangeMaxDefault = 30;
    static constexpr float _cTimeBeforePathRePlan = 1.5f;

    eBehaviourCore _pBehaviourType() const override { return eBehaviourCore::MOVE_WITHIN_RANGE; }
    bool _pShouldUpdate() const override { return BehaveBase::_pShouldUpdate() && HasTakenSides(); }
    void InitialiseData(const Arguments& initData) override;

protected:
    void EnterState(STATE state) override;
    void UpdateState(STATE state) override;

    float _rangeMin = _cRangeMinDefault;
    float _rangeMax = _cRangeMaxDefault;
    float _rangeMid = (_cRangeMinDefault + _cRangeMaxDefault) / 2;

private:
    using enum MoveWithinRangeState;

    void UpdateUnset() { SwitchToState(MWR_STANDING); }
    void UpdateStanding();
    void UpdateMovingTowards();
    void UpdateMovingAway();
    void CreateMovementTowards();
    void CreateMovementAway();
    bool HasTarget() const { return _ownerBrain && _ownerBrain->_pHasTarget(); }
    float Distance() const { return _ownerBrain->_pTargetInfo()._distToTarget; }
};

}  // namespace TovixActor
