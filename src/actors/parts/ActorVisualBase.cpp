/*
 * Owns the movement system and drives it through the frame. Creation makes the system from the
 * class name in the data part, the logic part then has it initialised each time the actor comes to
 * life, and death, return and destruction are passed on to it. The updates also measure the
 * object's velocity and refresh whether it is in the camera's view. State is read from the data
 * part's flags, and the aim and look points come from the logic part.
 */
#include "actors/parts/ActorVisualBase.h"

#include <fmt/format.h>

#include <string>
#include <utility>

#include "actors/moves/MovementSystemBase.h"
#include "actors/parts/ActorDataBase.h"
#include "actors/parts/ActorLogicBase.h"
#include "actors/parts/ActorMessagesBase.h"
#include "platform/animation/Animator.h"
#include "platform/base/Log.h"
#include "platform/frame/Clock.h"
#include "platform/object/Registration.h"

namespace TovixActor {

REGISTER(ActorVisualBase)

ActorVisualBase::ActorVisualBase() = default;
// Here the unique_ptr can see the complete MovementSystemBase that it has to delete.
ActorVisualBase::~ActorVisualBase() = default;

int ActorVisualBase::_pIdActor() const { return _actorLogic ? _actorLogic->_pIdActor() : NO_ACTOR; }

Ref<MovementSystemBase> ActorVisualBase::_pMovementSystem() const { return _movementSystem.get(); }

// Reads the copied flag, not the logic part's own state. After InitialiseActor has cleared the
// flags, it answers false until the next fixed update.
bool ActorVisualBase::_pIsAlive() const { return _actorData && _actorData->CheckFlag(eFlagsActorBase::IS_ALIVE); }

bool ActorVisualBase::_pIsInUse() const { return _actorData && _actorData->CheckFlag(eFlagsActorBase::IN_USE); }

Vec3 ActorVisualBase::_pLookOrigin() const { return _actorLogic ? _actorLogic->_pLookOrigin() : _pTargetPos(); }

Ref<SceneObject> ActorVisualBase::_pTargetTrans() const {
    return _actorLogic ? _actorLogic->_pTargetTrans() : Ref(Object());
}

void ActorVisualBase::OnCreate() {
    Component::OnCreate();
    _actorLogic = Get<ActorLogicBase>();
    _actorData = Get<ActorDataBase>();
    _actorMsgs = Get<ActorMessagesBase>();
    // Needs _actorData from above, and the data part must already have its class name from the
    // blueprint.
    CreateMovementSystem();
}

void ActorVisualBase::OnDestroy() {
    Component::OnDestroy();
    if (_movementSystem) _movementSystem->ShutDown();
}

void ActorVisualBase::InitialiseActorVisual() {
    _firstUpdate = true;
    if (_movementSystem) _movementSystem->Initialise();
}

void ActorVisualBase::OnDeath(bool quiet, int /*damageType*/, int /*killerId*/) {
    if (_movementSystem) _movementSystem->OnOwnerDeath();
    // A quiet death leaves no remains, but the movement system has been told of it either way.
    if (quiet) return;
    for (const Ref<SceneObject>& remains : _prefabsOnDeath) {
        if (remains) SceneObject::Copy(*remains, _pPosition(), NO_TURN);
    }
}

void ActorVisualBase::ReturnActor() {
    // OnDestroy calls ShutDown again when the object goes, so it has to bear a second call.
    if (_movementSystem) _movementSystem->ShutDown();
}

void ActorVisualBase::OnUpdate() {
    Component::OnUpdate();
    if (std::exchange(_firstUpdate, false)) _motion.Remember(Object());
    UpdateInCameraView();
    // There is no check for life here, unlike in the logic part: the movement system keeps running
    // after a death.
    if (_movementSystem) _movementSystem->Update();
}

void ActorVisualBase::OnFixedUpdate() {
    Component::OnFixedUpdate();
    if (_movementSystem) _movementSystem->FixedUpdate();
}

void ActorVisualBase::OnLateUpdate() {
    Component::OnLateUpdate();
    // Woken in the middle of this frame, it has not come from anywhere.
    if (_firstUpdate) _motion.Remember(Object());
    _motion.Measure(_pPosition(), Clock::Delta());
    // Stored before the movement system's late update, so what that moves counts towards the next
    // frame's velocity.
    _motion.Remember(Object());
    if (_movementSystem) _movementSystem->LateUpdate();
}

void ActorVisualBase::CreateMovementSystem() {
    if (!_movementSystem) CreateMovementSystemForActorTypeClass();
}

void ActorVisualBase::CreateMovementSystemForActorTypeClass() {
    // An actor whose data names no class simply has no movement system; only a name that cannot be
    // found is worth a warning.
    if (!_actorData || _actorData->_pMoveSystClassName().empty()) return;
    const std::string& className = _actorData->_pMoveSystClassName();
    _movementSystem = MovementSystemBase::Create(className, *this);
    if (!_movementSystem) {
        Log::Warning(fmt::format("{}CreateMovementSystemForActorTypeClass - move sys class type can not be found: {}",
                                 DEBUG_LOG_PREFIX, className));
        return;
    }
    // Handed over after construction, so a movement class has not yet been given its animator in
    // its constructor.
    _movementSystem->_pAnimatorOwner(Object().GetBelow<Animator>());
}

}  // namespace TovixActor
