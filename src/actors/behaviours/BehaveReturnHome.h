#pragma once

#include "actors/behaviours/BehaveWithStates.h"

namespace TovixActor {

enum class ReturnHomeState { RH_UNSET, RH_MOVING, RH_FINISHED, NUM_RH_STATES };

/// Walks to the brain's home position, where the default movement takes over again. Without a home it waits.
class BehaveReturnHome : public BehaveWithStates<ReturnHomeState> {
public:
    using STATE = ReturnHomeState;

    eBehaviourCore _pBehaviourType() const override { return eBehaviourCore::RETURN_HOME; }
    void OnReturnedToPool() override { _destroyOnArrival = false; }

    /// At home the actor is taken out of the game instead.
    void _pDestroyOnArrival(bool value) { _destroyOnArrival = value; }

protected:
    void EnterState(STATE state) override;
    void UpdateState(STATE state) override;

private:
    using enum ReturnHomeState;

    void UpdateUnset();
    void UpdateMoving() { WalkUntilArrival(RH_FINISHED); }
    void CreateMovementTowards() { OrderMove(_homePos); }
    void Arrive();

    bool _destroyOnArrival = false;
    Vec3 _homePos{0};
};

}  // namespace TovixActor
