/*
 * Carries one move from Start, which resets its state, through its updates to Finish or Abort. An
 * idle move can be updated too, as a candidate that waits for its turn. Links are stored in both
 * directions, so that a waiting move can look back at those before it.
 */
#include "actors/moves/MoveBase.h"

#include <algorithm>

#include "actors/moves/MovementSystemBase.h"
#include "actors/parts/ActorLogicBase.h"
#include "platform/frame/Clock.h"

namespace TovixActor {

MoveBase::MoveBase(Ref<MovementSystemBase> movementSystem) : _movementSystem(movementSystem) {
    if (!movementSystem) return;
    _actorOwnerLogic = movementSystem->_pActorLogic();
    _actorOwnerVis = movementSystem->_pActorVisual();
}

bool MoveBase::Start(const Arguments& /*parameters*/) {
    _isPlaying = true;
    _timeSinceStart = 0;
    _firstUpdatePlaying = true;
    _hasBeenAborted = false;
    return true;
}

void MoveBase::Abort() {
    if (!_pCanAbort()) return;
    // Set before the hook runs, so an override of OnFinishAndAbort can tell an abort from a normal
    // end.
    _hasBeenAborted = true;
    OnFinishAndAbort();
}

bool MoveBase::ShouldStart() const {
    return std::ranges::any_of(_movesPrevious, [](const MoveBase* move) {
        // The earlier move must still be playing, so a follower has to be asked before that one is
        // finished.
        return move->_isPlaying && !move->_hasBeenAborted && move->_pHasCompleted();
    });
}

void MoveBase::Update() {
    if (!_isPlaying) return UpdateWaitingToStart();
    UpdatePlaying();
    // Cleared afterwards, so UpdatePlaying still finds it true in its first call.
    _firstUpdatePlaying = false;
}

void MoveBase::FixedUpdate() {
    if (_isPlaying) FixedUpdatePlaying();
}

void MoveBase::LateUpdate() {
    if (_isPlaying) LateUpdatePlaying();
}

void MoveBase::UpdatePlaying() { _timeSinceStart += Clock::Delta(); }

void MoveBase::_pMoveNext(MoveBase* move) {
    if (!move || std::ranges::count(_movesNext, move) > 0) return;
    _movesNext.push_back(move);
    move->_movesPrevious.push_back(this);
}

Ref<Animator> MoveBase::_pAnimator() const {
    return _pHasMoveSysValid() && _pHasAnimatorValid() ? _movementSystem->_pAnimatorOwner() : nullptr;
}

bool MoveBase::_pHasAnimatorValid() const { return _movementSystem && _movementSystem->_pHasAnimatorValid(); }

bool MoveBase::_pHasOwnerValid() const {
    return _actorOwnerLogic && _actorOwnerVis && (_actorOwnerLogic->_pIsAlive() || _actorOwnerLogic->_pIsInUse());
}

}  // namespace TovixActor
