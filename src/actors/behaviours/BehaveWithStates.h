#pragma once

#include "actors/behaviours/BehaveBase.h"
#include "actors/brain/BrainActorBase.h"
#include "platform/frame/Clock.h"

namespace TovixActor {

/// A behaviour that is a small state machine. The state with the value 0 is "unset": it begins there, and goes back
/// there when it is paused or shut down, so it always starts over.
template <class State, class Base = BehaveBase>
class BehaveWithStates : public Base {
public:
    State _pStateCurrent() const { return _stateCurrent; }

    /// Also to the present one, which enters it again.
    void SwitchToState(State stateNew) {
        // Stored first: entering may pop the behaviour, which switches once more.
        _stateCurrent = stateNew;
        _timerState = 0;
        _hasMoved = false;
        EnterState(stateNew);
    }

protected:
    virtual void EnterState(State state) = 0;
    /// Only called with a brain, and an actor that is alive.
    virtual void UpdateState(State state) = 0;

    void OnUpdate() override {
        _timerBehaviour += Clock::Delta();
        _timerState += Clock::Delta();
        UpdateState(_stateCurrent);
    }
    void OnPause() override { StartOver(); }
    void OnShutdown() override {
        Base::OnShutdown();
        StartOver();
    }

    /// The update of a state that has given a move order: on to the next state at the destination, and into the same
    /// one again, for a fresh order, when the actor set off and then came to a halt.
    void WalkUntilArrival(State arrived) {
        const BrainActorBase& brain = *this->_ownerBrain;
        if (brain._pIsAtCurrentDestination()) {
            SwitchToState(arrived);
        } else if (!_hasMoved) {
            _hasMoved = brain._pIsMoving();
        } else if (!brain._pIsMoving()) {
            SwitchToState(_stateCurrent);
        }
    }
    /// The actor stands still, and the state is at least so old.
    bool IsStandingAfter(float seconds) const { return !this->_ownerBrain->_pIsMoving() && _timerState >= seconds; }

    /// Seconds that it has run, for all its owners together, and in the present state.
    float _timerBehaviour = 0;
    float _timerState = 0;

private:
    void StartOver() {
        if (_stateCurrent != State{}) SwitchToState(State{});
    }

    State _stateCurrent{};
    bool _hasMoved = false;
};

}  // namespace TovixActor
