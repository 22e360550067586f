#pragma once

#include "actors/behaviours/BehaveWithStates.h"

namespace TovixActor {

enum class MoveToPositionState { MTP_UNSET, MTP_MOVING, MTP_FINISHED, NUM_MTP_STATES };

/// Walks to a point and finishes there.
class BehaveMoveToPosition : public BehaveWithStates<MoveToPositionState> {
public:
    using STATE = MoveToPositionState;

    eBehaviourCore _pBehaviourType() const override { return eBehaviourCore::MOVE_TO_POSIITON; }
    void InitialiseData(const Arguments& initData) override;
    void OnReturnedToPool() override;

    /// Set after the push. It waits for as long as this is zero.
    void _pMoveToPos(Vec3 position) { _moveToPos = position; }
    /// Gives up as soon as the actor's health changes, or it has a target.
    void _pFiniahOnDamage(bool value) { _finishOnDamage = value; }
    void _pFiniahOnThreat(bool value) { _finishOnThreat = value; }

protected:
    void EnterState(STATE state) override;
    void UpdateState(STATE state) override;

private:
    using enum MoveToPositionState;

    bool ShouldGiveUp() const;
    void UpdateUnset();
    void UpdateMoving() { WalkUntilArrival(MTP_FINISHED); }
    void CreateMovementTowards() { OrderMove(_moveToPos); }

    bool _finishOnDamage = false;
    bool _finishOnThreat = false;
    float _healthOnStart = 0;
    Vec3 _moveToPos{0};
};

}  // namespace TovixActor
