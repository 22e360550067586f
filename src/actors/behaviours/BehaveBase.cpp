#include "actors/behaviours/BehaveBase.h"

#include "actors/brain/BrainActorBase.h"
#include "actors/parts/ActorLogicBase.h"

namespace TovixActor {

bool BehaveBase::_pShouldUpdate() const { return !_paused && _pHasOwner() && _pOwnerActor()->_pIsAlive(); }

Ref<ActorLogicBase> BehaveBase::_pOwnerActor() const { return _ownerBrain ? _ownerBrain->_pOwnerActor() : nullptr; }

eAllegiance BehaveBase::_pAllegiance() const {
    return _ownerBrain ? _ownerBrain->_pAllegiance() : eAllegiance::NEUTRAL;
}

void BehaveBase::Finish() {
    if (_ownerBrain) _ownerBrain->PopBehaviour(_pBehaviourType(), _type);
}

void BehaveBase::Update() {
    if (!_pShouldUpdate()) return;
    _ourPosLast = _ourPosCurrent;
    _ourPosCurrent = _ownerBrain->_pOurPos();
    _ourForward = _ownerBrain->_pOurForward();
    OnUpdate();
}

void BehaveBase::FixedUpdate() {
    if (_pShouldUpdate()) OnFixedUpdate();
}

void BehaveBase::LateUpdate() {
    if (_pShouldUpdate()) OnLateUpdate();
}

void BehaveBase::Pause() {
    _paused = true;
    OnPause();
}

void BehaveBase::UnPause() {
    _paused = false;
    OnUnPause();
}

void BehaveBase::Shutdown() {
    OnShutdown();
    _ownerBrain = {};
    _paused = false;
}

void BehaveBase::OrderMove(Vec3 destination) {
    if (_ownerBrain) _ownerBrain->IssueMoveOrder(destination, BrainActorBase::FULL_SPEED);
}

void BehaveBase::StopMoving() {
    if (_ownerBrain) _ownerBrain->StopAllMovement(false);
}

bool BehaveBase::HasValidTarget() const { return _ownerBrain && _ownerBrain->_pHasTargetValid(); }

void BehaveBase::FaceTarget() {
    if (!_pHasOwner() || !HasValidTarget()) return;
    _pOwnerActor()->_pForward(Normalised(_ownerBrain->_pTargetInfo()._positionTarget - _ownerBrain->_pOurPos()));
}

}  // namespace TovixActor
