#pragma once

#include "actors/behaviours/BehaveWithStates.h"
#include "actors/behaviours/ZCSBehaveBase.h"

namespace TovixActor {

/// Of both link walkers; only the wary one ever waits.
enum class TraverseLinkState {
    ZCS_TLD_UNSET,
    ZCS_TLD_MOVING,
    ZCS_TLD_ARRIVEATNODE,
    ZCS_TLD_FINISHED,
    ZCS_TLD_WAITING_ON_THREAT,
    NUM_ZCS_TLD_STATES
};

/// Walks to the script's current node. At a stop it hands over; past any other node it walks on itself, whichever
/// walker the next link names.
class ZCSBehaveTraverseLinkDefault : public BehaveWithStates<TraverseLinkState, ZCSBehaveBase> {
public:
    using STATE = TraverseLinkState;

    eBehaviourCore _pBehaviourType() const override { return eBehaviourCore::ZCS_TRAVERS_LINK_DEFAULT; }

protected:
    using enum TraverseLinkState;

    void EnterState(STATE state) override;
    void UpdateState(STATE state) override;
    virtual void UpdateMoving() { WalkUntilArrival(ZCS_TLD_ARRIVEATNODE); }

private:
    void UpdateUnset();
    void CreateMovementTowards() { OrderMove(_moveToPos); }
    void FinishLinkTraverse();
    void SkipToNextNode() { SwitchToState(ChooseNextNode() ? ZCS_TLD_UNSET : ZCS_TLD_FINISHED); }

    Vec3 _moveToPos{0};
};

}  // namespace TovixActor
