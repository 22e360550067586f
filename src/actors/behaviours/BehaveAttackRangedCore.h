#pragma once

#include "actors/behaviours/BehaveBase.h"

namespace TovixActor {

/// Turns to the target, and asks the brain for attack 1 at every fixed step in which it faces it, at any distance.
/// Players aim for themselves.
class BehaveAttackRangedCore : public BehaveBase {
public:
    /// Degrees.
    static constexpr float _cFireAngle = 25;

    eBehaviourCore _pBehaviourType() const override { return eBehaviourCore::ATTACK_RANGED_CORE; }
    bool _pShouldUpdate() const override { return BehaveBase::_pShouldUpdate() && HasTakenSides(); }

protected:
    void OnUpdate() override;
    void OnFixedUpdate() override;

private:
    static constexpr int RANGED_ATTACK = 1;

    bool ShouldAim() const;
};

}  // namespace TovixActor
