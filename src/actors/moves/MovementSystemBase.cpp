/*
 * Plays one move at a time for an actor and decides what comes after it. Update does one of three
 * things: it advances the playing move and its possible followers, or starts the best queued
 * request, or asks the first move of each chain whether it wants to start. PlayMove starts a
 * request at once, queues it or turns it down. Moves can call back into this system while they
 * update or end, so the active move is checked again after such calls.
 */
#include "actors/moves/MovementSystemBase.h"

#include <fmt/format.h>

#include <algorithm>
#include <functional>

#include "actors/parts/ActorLogicBase.h"
#include "actors/parts/ActorVisualBase.h"
#include "core/helpers/InvalidValues.h"
#include "platform/animation/Animator.h"
#include "platform/base/Log.h"

namespace TovixActor {

namespace {
/// Updates the moves, then answers the one of the highest priority that wants to start; of equals the first.
template <class List, class MoveOf = std::identity>
MoveBase* UpdateAndChoose(const List& candidates, MoveOf moveOf = {}) {
    // By index: a move's update may ask for a chain without a move, which takes that one off the list.
    for (std::size_t i = 0; i < candidates.size(); ++i) {
        // All candidates are updated before the first is asked, so ShouldStart can rely on what
        // this frame's updates have worked out.
        if (MoveBase* move = std::invoke(moveOf, candidates[i])) move->Update();
    }
    MoveBase* best = nullptr;
    for (const auto& candidate : candidates) {
        MoveBase* move = std::invoke(moveOf, candidate);
        if (move && move->ShouldStart() && (!best || move->_pPriority() > best->_pPriority())) best = move;
    }
    return best;
}
}  // namespace

MovementSystemBase::MovementSystemBase(ActorVisualBase& owner)
    : _actorOwnerVisual(owner), _actorOwnerLogic(owner.Get<ActorLogicBase>()) {}

std::unique_ptr<MovementSystemBase> MovementSystemBase::Create(std::string_view className, ActorVisualBase& owner) {
    std::unique_ptr<MovementSystemBase> system = MovementSystemFactory::Make(className, owner);
    // Not done in the base constructor, where a virtual call would not reach the derived class
    // that makes the moves.
    if (system) system->SetUpMoveChains();
    return system;
}

void MovementSystemBase::SetMoveChain(unsigned hashId, MoveBase* first) {
    const auto chain = std::ranges::find(_moveChains, hashId, &Chain::hashId);
    if (chain == _moveChains.end()) {
        _moveChains.push_back({hashId, first});
    } else {
        chain->first = first;
    }
}

// ---- requests

bool MovementSystemBase::PlayMove(unsigned hashId, bool abortCurrentIfPoss, bool queueOtherwise,
                                  const Arguments& parameters) {
    // The answer of the start is final: a move that refuses is not queued, even if queueOtherwise
    // is set.
    if (!_moveActive || (abortCurrentIfPoss && AbortCurrentMove())) return StartMoveChain(hashId, parameters);
    if (queueOtherwise) QueueMove(hashId, parameters);
    return queueOtherwise;
}

bool MovementSystemBase::StartMoveChain(unsigned hashId, const Arguments& parameters) {
    const auto warn = [&](const char* problem) {
        Log::Warning(fmt::format("{}StartMove - {}{}", DEBUG_LOG_PREFIX, problem, GetMoveNameFromHash(hashId)));
    };
    const auto chain = std::ranges::find(_moveChains, hashId, &Chain::hashId);
    if (chain == _moveChains.end()) {
        warn("Move requested not present in dictionary. Move: ");
        return false;
    }
    MoveBase* first = chain->first;
    if (!first) {
        warn("Move requested has no chain antry. Move: ");
        // The empty entry is dropped, so a later request for this hash ends in the first warning
        // instead.
        _moveChains.erase(chain);
        return false;
    }
    // Started before it is made active, so a move that refuses does not become the current one.
    if (!first->Start(parameters)) return false;
    _moveActive = first;
    return true;
}

void MovementSystemBase::QueueMove(unsigned hashId, const Arguments& parameters) {
    const auto queued = std::ranges::find(_moveQueue, hashId, &MoveData::_moveHash);
    if (queued == _moveQueue.end()) {
        _moveQueue.push_back({hashId, parameters});
    } else {
        // Each hash waits only once: a repeated request brings new parameters but keeps its place
        // in the queue.
        queued->_params = parameters;
    }
}

bool MovementSystemBase::AbortCurrentMove() {
    if (!_moveActive) return true;
    // Asked here because Abort gives no answer, and a move that cannot be aborted has to stay
    // active.
    if (!_moveActive->_pCanAbort()) return false;
    _moveActive->Abort();
    _moveActive = nullptr;
    return true;
}

void MovementSystemBase::ForceStopAllMoves() {
    ClearMoveQueue();
    FinishActiveMove();
}

void MovementSystemBase::FinishActiveMove() {
    // Let go first: a move whose end returns the actor comes here again.
    if (MoveBase* move = std::exchange(_moveActive, nullptr)) move->Finish();
}

unsigned MovementSystemBase::_pCurrentMoveHash() const {
    return _moveActive ? _moveActive->_pHashId() : InvalidValues::INVALID_UID;
}

// ---- frames

void MovementSystemBase::Update() {
    if (!_actorOwnerLogic) return;
    if (_moveActive) {
        UpdateCurrentChain();
    } else if (_pHasQueuedMoves()) {
        StartBestQueuedMove();
    } else {
        StartWillingChain();
    }
}

void MovementSystemBase::FixedUpdate() {
    if (_actorOwnerLogic && _moveActive) _moveActive->FixedUpdate();
}

void MovementSystemBase::LateUpdate() {
    if (_actorOwnerLogic && _moveActive) _moveActive->LateUpdate();
}

void MovementSystemBase::UpdateCurrentChain() {
    MoveBase* const move = _moveActive;
    move->Update();
    // Its update may have killed the actor, or started another move.
    if (_moveActive != move) return;

    // The followers are updated in each frame in which this move plays on, which lets them watch
    // for their moment. After an abort none may follow.
    MoveBase* const next = move->_pHasBeenAborted() ? nullptr : UpdateAndChoose(move->_pMovesNext());
    if (_moveActive != move) return;
    // A follower that wants to start ends the current move even if that has not completed.
    if (next || move->_pHasCompleted() || move->_pHasBeenAborted()) FinishActiveMove();
    // The ending may itself have started another move, which then stays, and the follower is
    // passed over.
    if (next && !_moveActive) {
        _moveActive = next;
        next->Start({});
    }
}

void MovementSystemBase::StartBestQueuedMove() {
    // Update calls this only with a request in the queue, so the first one can be read without a
    // check.
    auto best = _moveQueue.begin();
    int bestPriority = GetMovePriority(best->_moveHash);
    for (auto queued = best + 1; queued != _moveQueue.end(); ++queued) {
        const int priority = GetMovePriority(queued->_moveHash);
        // Equal priorities leave the earlier request in front: of 5, 10 and 10 the second is
        // chosen.
        if (priority <= bestPriority) continue;
        best = queued;
        bestPriority = priority;
    }
    // Taken out of the queue before it starts, since a starting move may queue requests and so
    // invalidate the iterator. The request is used up even if the move refuses.
    const MoveData request = std::move(*best);
    _moveQueue.erase(best);
    StartMoveChain(request._moveHash, request._params);
}

void MovementSystemBase::StartWillingChain() {
    const MoveBase* move = UpdateAndChoose(_moveChains, &Chain::first);
    // A candidate's update may already have started a move, which then has precedence. The chain
    // is looked up by the move's own hash, so it must have been set under that same hash.
    if (move && !_moveActive) StartMoveChain(move->_pHashId(), {});
}

// ---- the animator

bool MovementSystemBase::HasAnimatorLayer(int layerIndex) const { return _animatorOwner && layerIndex == 0; }

bool MovementSystemBase::IsBlending(int layerIndex) const {
    // An id of 0 for the state left behind is read as no blend going on.
    return HasAnimatorLayer(layerIndex) && _animatorOwner->LeftStateId() != 0;
}

bool MovementSystemBase::IsInAnimatorState(int stateHash, int layerIndex) const {
    // In a blend from state 7 to state 9 this is true for 7 and false for 9; once the blend is
    // over it is true for 9.
    return IsBlending(layerIndex) ? IsBlendingOutOfState(stateHash, layerIndex)
                                  : IsBlendingIntoOrInAnimatorState(stateHash, layerIndex);
}

float MovementSystemBase::GetCurrentStateNormalisedTime(int layerIndex) const {
    // Also 0 without an animator or for a layer other than 0, so a 0 does not prove that a state
    // has just begun.
    return HasAnimatorLayer(layerIndex) ? _animatorOwner->ClipsShown() : 0;
}

bool MovementSystemBase::IsBlendingIntoState(int stateHash, int layerIndex) const {
    return IsBlending(layerIndex) && _animatorOwner->StateId() == stateHash;
}

bool MovementSystemBase::IsBlendingOutOfState(int stateHash, int layerIndex) const {
    return IsBlending(layerIndex) && _animatorOwner->LeftStateId() == stateHash;
}

bool MovementSystemBase::IsBlendingIntoOrInAnimatorState(int stateHash, int layerIndex) const {
    return HasAnimatorLayer(layerIndex) && _animatorOwner->StateId() == stateHash;
}

}  // namespace TovixActor
