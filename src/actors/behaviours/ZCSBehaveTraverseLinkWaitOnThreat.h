#pragma once

#include "actors/behaviours/ZCSBehaveTraverseLinkDefault.h"

namespace TovixActor {

/// A link walker that stands still for as long as the brain has a target.
class ZCSBehaveTraverseLinkWaitOnThreat : public ZCSBehaveTraverseLinkDefault {
public:
    eBehaviourCore _pBehaviourType() const override { return eBehaviourCore::ZCS_TRAVERS_LINK_WAIT_ON_THREAT; }

protected:
    void EnterState(STATE state) override;
    void UpdateState(STATE state) override;
    void UpdateMoving() override;

private:
    void UpdateWait();
};

}  // namespace TovixActor
