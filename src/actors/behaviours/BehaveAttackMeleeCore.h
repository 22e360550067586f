#pragma once

#include "actors/behaviours/BehaveBase.h"

namespace TovixActor {

/// Turns to the target, and asks the brain for one of its attacks when that is within reach. It does nothing until a
/// derived class gives it a number of attacks.
class BehaveAttackMeleeCore : public BehaveBase {
public:
    eBehaviourCore _pBehaviourType() const override { return eBehaviourCore::ATTACK_MELEE_CORE; }
    bool _pShouldUpdate() const override { return BehaveBase::_pShouldUpdate() && _pHasMeleeAttacks(); }
    bool _pHasMeleeAttacks() const { return _numMeleeAttacks > 0; }
    bool _pHasSpecialAttack() const { return _specialAttackIndex != NO_SPECIAL_ATTACK; }

protected:
    static constexpr int NO_SPECIAL_ATTACK = -1;

    void OnUpdate() override;
    void OnFixedUpdate() override;

    /// They are numbered from 1.
    int _numMeleeAttacks = 0;
    float _rangeMelee = 5;
    int _specialAttackIndex = NO_SPECIAL_ATTACK;
    /// Seconds between two attacks while the actor is still on its way.
    float _movingAttackDelay = 3;

private:
    /// How far its forward may differ from the direction to the target, in x and in z.
    static constexpr float FACING_TOLERANCE = 0.15f;

    bool IsTargetInReach() const;

    float _timeOfLastRequest = 0;
};

}  // namespace TovixActor
