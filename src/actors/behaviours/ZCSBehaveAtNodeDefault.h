#pragma once

#include "actors/behaviours/BehaveWithStates.h"
#include "actors/behaviours/ZCSBehaveBase.h"

namespace TovixActor {

enum class AtNodeState { ZCS_AND_UNSET, ZCS_AND_STANDING, ZCS_AND_LEAVENODE, ZCS_AND_FINISHED, NUM_ZCS_AND_STATES };

/// Stands at a node for its stop time, then hands over to the walker of the next link.
class ZCSBehaveAtNodeDefault : public BehaveWithStates<AtNodeState, ZCSBehaveBase> {
public:
    using STATE = AtNodeState;

    eBehaviourCore _pBehaviourType() const override { return eBehaviourCore::ZCS_AT_NODE_DEFAULT; }

protected:
    void EnterState(STATE state) override;
    void UpdateState(STATE state) override;

private:
    using enum AtNodeState;

    void UpdateUnset() { SwitchToState(_pPathNode() ? ZCS_AND_STANDING : ZCS_AND_FINISHED); }
    void UpdateStanding();
    void DrawTimeAtNode();
    void LeaveNode();

    float _timeAtNode = 0;
};

}  // namespace TovixActor
