/*
 * Runs an actor from waking to its end. Creation finds the other parts, has the data part take in
 * its blueprint and makes the brain named there; enabling then resets life, health, brain and
 * visual part and wakes the children. While the actor is in use and alive, the updates drive the
 * brain and measure velocity. Damage leads through TakeDamage to OnDeath, whereas ReturnActor
 * removes the actor without a death. _alive and _inUse hold the state, and the flags in the data
 * part are copies of them.
 */
#include "actors/parts/ActorLogicBase.h"

#include <fmt/format.h>

#include <algorithm>
#include <string>
#include <utility>

#include "actors/blueprints/DataBlueprint.h"
#include "actors/brain/BrainActorBase.h"
#include "actors/moves/MovementSystemBase.h"
#include "actors/parts/ActorDataBase.h"
#include "actors/parts/ActorMessagesBase.h"
#include "actors/parts/ActorVisualBase.h"
#include "actors/squads/SquadBase.h"
#include "platform/base/Log.h"
#include "platform/frame/Clock.h"
#include "platform/object/Registration.h"

namespace TovixActor {

REGISTER(ActorLogicBase)

ActorLogicBase::ActorLogicBase() = default;
// Defined here because the unique_ptr to the brain needs the complete BrainActorBase to delete it,
// and the header only declares that class.
ActorLogicBase::~ActorLogicBase() = default;

// ---- life

void ActorLogicBase::OnCreate() {
    Component::OnCreate();
    _actorVis = Get<ActorVisualBase>();
    _actorData = Get<ActorDataBase>();
    _actorMsgs = Get<ActorMessagesBase>();
    // Must precede CreateBrain, which reads the brain's blueprint and class name out of the data
    // part's blueprint.
    if (_actorData) _actorData->InitialiseBlueprintBehaviour();
    CreateBrain();
}

void ActorLogicBase::OnEnable() {
    Component::OnEnable();
    InitialiseActor();
}

void ActorLogicBase::OnDestroy() {
    Component::OnDestroy();
    if (_brain) _brain->Kill();
}

void ActorLogicBase::InitialiseActor() {
    _pIsInUse(true);
    _pIsAlive(true);
    _firstUpdate = true;
    // With a maximum of 100 the actor starts at 100. With NO_MAX_HEALTH, -1, the setter stores 0,
    // yet the actor lives, as only TakeDamage turns empty health into death.
    _pHealth(_pHealthMax());
    if (_brain) _brain->Initialise();
    if (_actorVis) _actorVis->InitialiseActorVisual();
    // This also clears the IN_USE and IS_ALIVE bits set above; OnFixedUpdate writes them again
    // from _inUse and _alive.
    if (_actorData) _actorData->ClearFlags();
    // By a copy, as a child that wakes may register another.
    for (const Ref<ActorLogicBase>& child : std::vector(_childrenActors)) {
        if (child) child->Object().SetActive(true);
    }
    if (_initialSquad) _initialSquad->AddMember(*this);
}

void ActorLogicBase::ReturnActor() {
    // From here on _pIsAlive answers false, so the brain gets no more updates while the object
    // waits for its removal.
    _pIsInUse(false);
    if (_brain) _brain->RevertToDefaultBehaviours(eBType::NUM_BTYPE);
    if (_actorVis) _actorVis->ReturnActor();
    for (const Ref<ActorLogicBase>& child : std::vector(_childrenActors)) {
        if (child) child->ReturnActor();
    }
    DisposeOfActorObject();
}

void ActorLogicBase::DisposeOfActorObject() { ActorDataBase::DestroyActor(_pIdActor()); }

void ActorLogicBase::OnUpdate() {
    Component::OnUpdate();
    if (!IsActing()) return;
    _timeAlive += Clock::Delta();
    // The start point is taken before the brain can move the object, so the first measurement
    // covers only this frame's movement.
    if (std::exchange(_firstUpdate, false)) _motion.Remember(Object());
    if (_brain) _brain->Update();
}

void ActorLogicBase::OnFixedUpdate() {
    Component::OnFixedUpdate();
    // Copied before the IsActing check, so that the flags are also kept up to date for a dead or
    // returned actor.
    SetDataFlag(eFlagsActorBase::IN_USE, _inUse);
    SetDataFlag(eFlagsActorBase::IS_ALIVE, _alive);
    if (IsActing() && _brain) _brain->FixedUpdate();
}

void ActorLogicBase::OnLateUpdate() {
    Component::OnLateUpdate();
    if (!IsActing()) return;
    // Woken in the middle of this frame, it has not come from anywhere.
    if (_firstUpdate) _motion.Remember(Object());
    // Has to run before the final Remember, which overwrites the old position. A step from x = 1
    // to x = 1.5 in 0.1 seconds gives a speed of 5; the other way round it would be 0.
    FindReferenceVelocityAndSpeed();
    if (_brain) _brain->LateUpdate();
    _motion.Remember(Object());
}

// ---- identity and state

int ActorLogicBase::_pIdActor() const { return _actorData ? _actorData->_pIdActor() : NO_ACTOR; }

void ActorLogicBase::_pIsInUse(bool value) {
    _inUse = value;
    SetDataFlag(eFlagsActorBase::IN_USE, value);
}

void ActorLogicBase::_pIsAlive(bool value) {
    _alive = value;
    SetDataFlag(eFlagsActorBase::IS_ALIVE, value);
    // The time goes back to 0 at death, not at revival, so a dead actor reports 0.
    if (!value) _timeAlive = 0;
}

void ActorLogicBase::SetDataFlag(eFlagsActorBase flag, bool set) {
    if (_actorData) _actorData->SetFlag(flag, set);
}

void ActorLogicBase::_pDataBlueprint(Ref<DataBlueprints::DataBlueprint> blueprint) {
    // The copy of an inactive template has not been created yet.
    if (!_actorData) _actorData = Get<ActorDataBase>();
    if (_actorData) _actorData->_pBlueprint(blueprint);
}

// ---- health

void ActorLogicBase::_pHealth(float value) {
    // Not std::clamp: the maximum may be below 0.
    _healthCurrent = value < 0 ? 0 : std::min(value, _pHealthMax());
}

float ActorLogicBase::_pHealthMax() const {
    return _actorData ? _actorData->_pHealthMaxBase() : ActorDataBase::NO_MAX_HEALTH;
}

// The check prevents a division by a maximum of 0. Health 30 of 120 gives 0.25.
float ActorLogicBase::_pHealthNormalised() const { return _pHealthMax() != 0 ? _pHealth() / _pHealthMax() : 0; }

void ActorLogicBase::TakeDamage(float amount, Vec3 pos, Vec3 normal, int damagerActorId, bool quiet, int damageType) {
    if (_pIsDead()) return;
    // The visual part hears of the hit before the check below, so an actor that cannot be hurt
    // still shows it.
    if (_actorVis) _actorVis->TakeDamage(amount, pos, normal, damageType, damagerActorId);
    if (_pHealthMax() < 0) return;
    // The squad is told before the health drops, and gets the full amount even if less health is
    // left.
    if (_squad) _squad->OnSquadMemberTakeDamage(_pIdActor(), amount);
    _pHealth(_pHealth() - amount);
    // With 30 health and 50 damage, the setter turns -20 into 0, and the actor dies.
    if (_pHealth() <= 0) OnDeath(quiet, damageType, damagerActorId);
}

void ActorLogicBase::OnDeath(bool quiet, int damageType, int killerId) {
    if (!_pIsAlive()) return;
    // Set before anyone is told: if one of the calls below leads back here or to TakeDamage, the
    // check at the top ends it, and the death is announced once.
    _pIsAlive(false);
    if (_actorVis) _actorVis->OnDeath(quiet, damageType, killerId);
    if (_squad) _squad->OnSquadMemberDeath(_pIdActor());
    if (_brain) _brain->OnOwnerDeath();
    NotifySpawnControllerOfDeathOrDespawn();
}

// ---- motion and place

void ActorLogicBase::FindReferenceVelocityAndSpeed() { _motion.Measure(_pPosition(), Clock::Delta()); }

bool ActorLogicBase::_pIsAttacking() const {
    const Ref<MovementSystemBase> moves = _pMovementSystem();
    return moves && moves->_pIsAttacking();
}

void ActorLogicBase::Teleport(Vec3 position, Vec3 direction) {
    _pPosition(position);
    _pForward(direction);
    // Comes last because stopping is an order to walk to the current position. Given before the
    // move, it would send the actor back to its old place.
    StopAllMovement();
}

void ActorLogicBase::StopAllMovement() {
    if (_brain) _brain->IssueMoveOrder(_pPosition(), BrainActorBase::FULL_SPEED);
}

bool ActorLogicBase::_pIsInCameraViewPart() const { return _actorVis && _actorVis->_pIsInCameraViewPart(); }

bool ActorLogicBase::_pIsInCameraViewFull() const { return _actorVis && _actorVis->_pIsInCameraViewFull(); }

// ---- relations

void ActorLogicBase::_pSquad(Ref<SquadBase> squad) {
    if (_squad == squad) return;
    // The old squad lets go while _squad still points to it; the new one is stored afterwards.
    if (_squad) _squad->RemoveMember(_pIdActor(), false);
    _squad = squad;
}

// The reference does not own the brain; _brain does, so do not keep it beyond the actor's life.
Ref<BrainActorBase> ActorLogicBase::_pBrain() const { return _brain.get(); }

Ref<MovementSystemBase> ActorLogicBase::_pMovementSystem() const {
    return _actorVis ? _actorVis->_pMovementSystem() : nullptr;
}

bool ActorLogicBase::_pHasTarget() const { return _brain && _brain->_pHasTarget(); }

bool ActorLogicBase::_pHasTargetValid() const { return _brain && _brain->_pHasTargetValid(); }

eAllegiance ActorLogicBase::_pAllegiance() const { return _brain ? _brain->_pAllegiance() : eAllegiance::NEUTRAL; }

void ActorLogicBase::RegisterChildActor(Ref<ActorLogicBase> child) {
    // A child entered twice would also be returned twice.
    if (child && std::ranges::count(_childrenActors, child) == 0) _childrenActors.push_back(child);
}

void ActorLogicBase::CreateBrain() {
    if (!_brain) CreateBrainForActorTypeClass();
}

void ActorLogicBase::CreateBrainForActorTypeClass() {
    // Unlike CreateBrain, this drops a brain that is already there, so each early return below
    // leaves the actor without one.
    _brain.reset();
    const Ref<DataBlueprints::DataBlueprint> blueprint = _actorData ? _actorData->_pBlueprint() : nullptr;
    Ref<DataBlueprints::DataBlueprint> brainBlueprint;
    // Having no brain blueprint is a normal case and passes without a log line, while a missing or
    // unknown class name is logged.
    if (!blueprint || !blueprint->TryGetBlueprint(BPPARAM_BRAIN_BLUEPRINT, brainBlueprint) || !brainBlueprint) return;

    const std::string prefix = fmt::format("{}CreateBrainForActorTypeClass - ", DEBUG_LOG_PREFIX);
    std::string className;
    if (!brainBlueprint->TryGetString(BPPARAM_BRAIN_CLASSNAME, className)) {
        Log::Info(prefix +
                  "Brain BP found but no class name defined in it, this actor will have no brain. Brain BP name:" +
                  brainBlueprint->_pName());
        return;
    }
    _brain = BrainFactory::Make(className, *this, brainBlueprint);
    if (!_brain) Log::Warning(prefix + "brain class type can not be found: " + className);
}

}  // namespace TovixActor
