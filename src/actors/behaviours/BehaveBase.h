#pragma once

#include "actors/ActorTypes.h"
#include "actors/behaviours/BehaviourKinds.h"
#include "platform/base/PerRun.h"
#include "platform/object/Ref.h"

namespace TovixActor {

class ActorLogicBase;
class BrainActorBase;

/// One thing that a brain can be doing. It runs while it is the top of one of the brain's stacks.
///
/// Behaviours are lent by BehavePool and serve one brain after another. After any call that may pop it, Finish above
/// all, a behaviour has no owner any more.
class BehaveBase {
public:
    BehaveBase() = default;
    virtual ~BehaveBase() = default;
    BehaveBase(const BehaveBase&) = delete;
    BehaveBase& operator=(const BehaveBase&) = delete;

    virtual eBehaviourCore _pBehaviourType() const = 0;
    virtual bool _pBehaviourControllingOrientation() const { return false; }
    virtual bool _pIsZcsBehaviour() const { return false; }
    virtual bool _pShouldPauseOnBuildPointActive() const { return true; }
    /// Not paused, and with an actor that is alive.
    virtual bool _pShouldUpdate() const;
    int _pIdBehave() const { return _idBehave; }

    /// The stack that it was pushed on.
    eBType _pBType() const { return _type; }
    void _pBType(eBType type) { _type = type; }
    Ref<BrainActorBase> _pOwnerBrain() const { return _ownerBrain; }
    void _pOwnerBrain(Ref<BrainActorBase> brain) { _ownerBrain = brain; }
    /// A brain, and that has an actor.
    bool _pHasOwner() const { return static_cast<bool>(_pOwnerActor()); }
    Ref<ActorLogicBase> _pOwnerActor() const;
    eAllegiance _pAllegiance() const;

    /// Asks the brain to pop it.
    virtual void Finish();

    // ---- called by the brain and the pool

    /// With what was given to the push.
    virtual void InitialiseData(const Arguments& /*initData*/) {}
    void Update();
    void FixedUpdate();
    void LateUpdate();
    void Pause();
    void UnPause();
    void Shutdown();
    /// Back in the pool: the place to forget what one borrower has set, before the next one comes.
    virtual void OnReturnedToPool() {}

protected:
    virtual void OnUpdate() = 0;
    virtual void OnFixedUpdate() {}
    virtual void OnLateUpdate() {}
    /// Comes twice when it leaves a stack, the second time without an owner.
    virtual void OnShutdown() {}
    /// Another one was pushed over it.
    virtual void OnPause() {}
    virtual void OnUnPause() {}

    // These do nothing, or answer false, without an owner.
    void OrderMove(Vec3 destination);
    void StopMoving();
    bool HasValidTarget() const;
    void FaceTarget();

    /// For those that have no business with a neutral actor.
    bool HasTakenSides() const { return _pAllegiance() != eAllegiance::NEUTRAL; }

    Ref<BrainActorBase> _ownerBrain;
    Vec3 _ourPosCurrent{0};
    Vec3 _ourPosLast{0};
    Vec3 _ourForward{0};
    bool _paused = false;

private:
    static inline PerRun<int> _nextIdBehave;

    int _idBehave = (*_nextIdBehave)++;
    eBType _type = eBType::NUM_BTYPE;
};

}  // namespace TovixActor
