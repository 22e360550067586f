#pragma once

#include <vector>

#include "actors/ActorTypes.h"
#include "platform/object/Ref.h"

class Animator;

namespace TovixActor {

class ActorLogicBase;
class ActorVisualBase;
class MovementSystemBase;

/// Something that an actor does with its body for a while: a blow, a hop, a flinch. Moves are linked into chains.
/// All moves of an actor belong to its movement system and end together, so they point at each other plainly.
class MoveBase {
public:
    static constexpr char DEBUG_LOG_PREFIX[] = "MoveBase - ";

    explicit MoveBase(Ref<MovementSystemBase> movementSystem);
    virtual ~MoveBase() = default;
    MoveBase(const MoveBase&) = delete;
    MoveBase& operator=(const MoveBase&) = delete;

    // ---- what kind of move it is

    virtual unsigned _pHashId() const = 0;
    /// Among those that could start, the highest does.
    virtual int _pPriority() const = 0;
    virtual bool _pAllowsMovement() const { return false; }
    virtual bool _pAllowsOrientation() const { return false; }
    virtual bool _pAllowsInput() const { return false; }
    virtual bool _pHasCompleted() const { return false; }
    virtual bool _pCanAbort() const { return false; }
    virtual bool _pIsAnAttack() const { return false; }
    virtual bool _pIsAJump() const { return false; }

    // ---- playing

    /// An override may refuse by answering false.
    virtual bool Start(const Arguments& parameters);
    virtual void Finish() { OnFinishAndAbort(); }
    /// Only when it can be.
    virtual void Abort();
    /// Whether it wants to start by itself: here, once a move before it has completed.
    virtual bool ShouldStart() const;
    void Update();
    void FixedUpdate();
    void LateUpdate();
    bool _pIsPlaying() const { return _isPlaying; }
    bool _pShouldStart() const { return ShouldStart(); }
    bool _pHasBeenAborted() const { return _hasBeenAborted; }
    float _pTimeSinceStart() const { return _timeSinceStart; }

    // ---- the chain

    /// Adds one that may follow.
    void _pMoveNext(MoveBase* move);
    bool _pHasMovesNext() const { return !_movesNext.empty(); }
    const std::vector<MoveBase*>& _pMovesNext() const { return _movesNext; }

    // ---- what it works with

    Ref<MovementSystemBase> _pMoveSys() const { return _movementSystem; }
    Ref<Animator> _pAnimator() const;
    virtual bool _pHasMoveSysValid() const { return static_cast<bool>(_movementSystem); }
    virtual bool _pHasAnimatorValid() const;
    virtual bool _pHasOwnerValid() const;
    virtual bool _pSystemsCheckFull() const { return _pHasMoveSysValid() && _pHasAnimatorValid() && _pHasOwnerValid(); }

protected:
    virtual void UpdatePlaying();
    virtual void FixedUpdatePlaying() {}
    virtual void LateUpdatePlaying() {}
    /// In the frames in which it could be the next to start.
    virtual void UpdateWaitingToStart() {}
    virtual void OnFinishAndAbort() { _isPlaying = false; }

    Ref<MovementSystemBase> _movementSystem;
    Ref<ActorLogicBase> _actorOwnerLogic;
    Ref<ActorVisualBase> _actorOwnerVis;
    bool _firstUpdatePlaying = true;

private:
    std::vector<MoveBase*> _movesNext;
    std::vector<MoveBase*> _movesPrevious;
    bool _isPlaying = false;
    bool _hasBeenAborted = false;
    float _timeSinceStart = 0;
};

}  // namespace TovixActor
