#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "actors/ActorTypes.h"
#include "actors/moves/MoveBase.h"
#include "platform/object/Factory.h"
#include "platform/object/Referable.h"

class Animator;

namespace TovixActor {

class ActorLogicBase;
class ActorVisualBase;

/// A request that waits for the playing move to end.
struct MoveData {
    unsigned _moveHash = 0;
    Arguments _params;
};

/// Plays an actor's moves, one at a time. A class that derives from it makes the moves and links them into chains.
class MovementSystemBase : public Referable {
public:
    static constexpr char DEBUG_LOG_PREFIX[] = "MovementSystemBase - ";

    /// One of a class that is registered in MovementSystemFactory, with its chains set up; else null.
    static std::unique_ptr<MovementSystemBase> Create(std::string_view className, ActorVisualBase& owner);

    // ---- driven by the visual part

    virtual void Initialise() { ForceStopAllMoves(); }
    virtual void OnOwnerDeath() { ForceStopAllMoves(); }
    virtual void ShutDown() { ForceStopAllMoves(); }
    virtual void Update();
    virtual void FixedUpdate();
    virtual void LateUpdate();

    // ---- requests

    /// True when the chain has started, or the request waits in the queue.
    virtual bool PlayMove(unsigned hashId, bool abortCurrentIfPoss, bool queueOtherwise, const Arguments& parameters);
    /// Answers whether nothing plays afterwards.
    bool AbortCurrentMove();
    void ForceStopAllMoves();
    void ClearMoveQueue() { _moveQueue.clear(); }
    virtual int GetMovePriority(unsigned hashId) const = 0;
    virtual std::string GetMoveNameFromHash(unsigned hashId) const = 0;

    // ---- what plays

    MoveBase* _pCurrentMove() const { return _moveActive; }
    /// INVALID_UID when nothing plays.
    unsigned _pCurrentMoveHash() const;
    bool IsPlayingMove(unsigned moveHashId) const { return _moveActive && _moveActive->_pHashId() == moveHashId; }
    bool _pIsPlayingAnyMove() const { return _moveActive != nullptr; }
    bool _pHasQueuedMoves() const { return !_moveQueue.empty(); }
    virtual bool _pMoveControllingMovement() const { return _moveActive && !_moveActive->_pAllowsMovement(); }
    virtual bool _pMoveControllingOrientation() const { return _moveActive && !_moveActive->_pAllowsOrientation(); }
    virtual bool _pMoveControllingInput() const { return _moveActive && !_moveActive->_pAllowsInput(); }
    virtual bool _pIsAttacking() const { return _moveActive && _moveActive->_pIsAnAttack(); }
    virtual bool _pIsJumping() const { return _moveActive && _moveActive->_pIsAJump(); }

    // ---- the actor

    Ref<ActorLogicBase> _pActorLogic() const { return _actorOwnerLogic; }
    Ref<ActorVisualBase> _pActorVisual() const { return _actorOwnerVisual; }
    Ref<Animator> _pAnimatorOwner() const { return _animatorOwner; }
    void _pAnimatorOwner(Ref<Animator> animator) { _animatorOwner = animator; }
    bool _pHasAnimatorValid() const { return static_cast<bool>(_animatorOwner); }

    // ---- its animator. States go by Animator::Id, and there is only layer 0. During a blend it is still "in" the
    // state that it leaves, while the time is already that of the new one.

    bool IsInAnimatorState(int stateHash, int layerIndex) const;
    float GetCurrentStateNormalisedTime(int layerIndex) const;
    bool IsBlendingIntoState(int stateHash, int layerIndex) const;
    bool IsBlendingOutOfState(int stateHash, int layerIndex) const;
    bool IsBlendingIntoOrInAnimatorState(int stateHash, int layerIndex) const;

protected:
    explicit MovementSystemBase(ActorVisualBase& owner);

    /// Once, right after construction; the animator is not known yet.
    virtual void SetUpMoveChains() = 0;
    /// A new move that lives as long as this system. The arguments are those of its constructor.
    template <class Move, class... Values>
    Move& MakeMove(Values&&... values) {
        auto made = std::make_unique<Move>(std::forward<Values>(values)...);
        Move& move = *made;
        _moves.push_back(std::move(made));
        if constexpr (requires { move.InitialiseData(); }) move.InitialiseData();
        return move;
    }
    /// A request for this hash starts that move.
    void SetMoveChain(unsigned hashId, MoveBase* first);

    bool StartMoveChain(unsigned hashId, const Arguments& parameters);
    void QueueMove(unsigned hashId, const Arguments& parameters);

private:
    struct Chain {
        unsigned hashId;
        MoveBase* first;
    };

    void UpdateCurrentChain();
    void StartBestQueuedMove();
    void StartWillingChain();
    void FinishActiveMove();
    bool HasAnimatorLayer(int layerIndex) const;
    bool IsBlending(int layerIndex) const;

    Ref<ActorVisualBase> _actorOwnerVisual;
    Ref<ActorLogicBase> _actorOwnerLogic;
    Ref<Animator> _animatorOwner;
    std::vector<std::unique_ptr<MoveBase>> _moves;
    /// In the order in which they were set, which decides between equal priorities.
    std::vector<Chain> _moveChains;
    std::vector<MoveData> _moveQueue;
    MoveBase* _moveActive = nullptr;
};

using MovementSystemFactory = Factory<MovementSystemBase, ActorVisualBase&>;

}  // namespace TovixActor
