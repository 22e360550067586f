/*
 * Drives one actor's brain from setup to destruction. Initialise reads the blueprint, creates the
 * knowledge system and pushes the default behaviours; until it has run, the update flag is false
 * and the frame methods do nothing. FixedUpdate copies the owner's position and direction into
 * fields that Update and the behaviours then read. Update works in a set order: knowledge,
 * arrival, facing, target, behaviours, attacks. Target id, held actor and target info change
 * together, through the id's setter and UpdateTarget.
 */
#include "actors/brain/BrainActorBase.h"

#include <fmt/format.h>

#include "actors/behaviours/BehaveBase.h"
#include "actors/blueprints/DataBlueprint.h"
#include "actors/knowledge/KnowledgeSystemBase.h"
#include "actors/parts/ActorDataBase.h"
#include "actors/parts/ActorDummyTarget.h"
#include "actors/parts/ActorLogicBase.h"
#include "platform/base/Log.h"
#include "platform/frame/Clock.h"

namespace TovixActor {

REGISTER_IN(BrainFactory, BrainActorBase)

BrainActorBase::BrainActorBase(Ref<ActorLogicBase> owner, Ref<DataBlueprints::DataBlueprint> blueprint)
    : _blueprint(blueprint), _ownerActor(owner) {}

BrainActorBase::~BrainActorBase() = default;

// ---- life

void BrainActorBase::Initialise() {
    StopAllMovement(false);
    // This clears the default kinds, so it has to precede the blueprint, which sets them; the
    // blueprint also names the knowledge class that the next step creates. Reverting comes after
    // all three, as it pushes those defaults.
    InitialiseBehaviours();
    PopulateDataFromBlurprint();
    CreateAndInitialiseKnowledge();
    RevertToDefaultBehaviours(eBType::NUM_BTYPE);
    _pShouldUpdate(true);
}

void BrainActorBase::PopulateDataFromBlurprint() {
    if (!_blueprint) return;
    if (float range; _blueprint->TryGetFloat(BPPARAM_ARRIVAL_RANGE, range)) _arrivalRange = range;
    ReadDefaultBehaviour(BPPARAM_BEHAVE_DEFAULT_ROOT, eBType::ROOT);
    ReadDefaultBehaviour(BPPARAM_BEHAVE_DEFAULT_MOVE, eBType::MOVE);
    ReadDefaultBehaviour(BPPARAM_BEHAVE_DEFAULT_ATTACK, eBType::ATTACK);
    ReadDefaultBehaviour(BPPARAM_BEHAVE_DEFAULT_MISC, eBType::MISC);
    if (std::string name; _blueprint->TryGetString(BPPARAM_KNOWLEDGE_SYS, name) && !name.empty())
        _knowledgeSysClassName = name;
}

void BrainActorBase::ReadDefaultBehaviour(std::string_view propertyName, eBType type) {
    std::string name;
    // A missing property leaves the default as it is, while an empty text is looked up as NONE.
    if (!_blueprint->TryGetString(propertyName, name)) return;
    _defaultBehaviours[static_cast<std::size_t>(type)] = GetBehaviourEnumFromNameString(name.empty() ? "NONE" : name);
}

void BrainActorBase::CreateAndInitialiseKnowledge() {
    // A system that exists is kept, so a second Initialise neither replaces nor initialises it
    // again.
    if (_knowledgeSysClassName.empty() || _knowledgeSystem) return;
    _knowledgeSystem = KnowledgeSystem::KnowledgeFactory::Make(_knowledgeSysClassName);
    if (!_knowledgeSystem) {
        Log::Warning(fmt::format("{}CreateAndInitialiseKnowledge - knowledge sys class type can not be found: {}",
                                 DEBUG_LOG_PREFIX, _knowledgeSysClassName));
        return;
    }
    _knowledgeSystem->Initialise(_ownerActor, *this);
}

void BrainActorBase::ShutDown() {
    _pShouldUpdate(false);
    RemoveBehaviour(eBType::NUM_BTYPE);
}

void BrainActorBase::OnOwnerDeath() {
    if (_knowledgeSystem) _knowledgeSystem->ClearAllKnowledge();
    _pShouldUpdate(false);
    StopAllMovement(false);
    RemoveBehaviour(eBType::NUM_BTYPE);
}

void BrainActorBase::Kill() {
    if (_knowledgeSystem) _knowledgeSystem->Shutdown();
    // A squad that goes in the same sweep still returns the actor, and what that pushed would be lost to the pool.
    _hasStacks = false;
    // With the flag already false, a Shutdown hook that pushes during this emptying gets null.
    RemoveBehaviour(eBType::NUM_BTYPE);
    _targetInfo.Reset();
}

// ---- frames

void BrainActorBase::Update() {
    if (!_ownerActor || !_pShouldUpdate()) return;
    // Knowledge goes first so that a target it picks is resolved by UpdateTarget before the
    // behaviours run in the same frame.
    if (_knowledgeSystem) _knowledgeSystem->Update();
    _isAtDestination = glm::distance(_destinationPos, _ourPos) < _arrivalRange;
    UpdateDefaultLookDirection();
    UpdateTarget();
    RunTops(&BehaveBase::Update);
    // Last, so that a request made by a behaviour above is handled in this Update before it is
    // cleared.
    UpdateAttacks();
}

void BrainActorBase::FixedUpdate() {
    if (!_pShouldUpdate()) return;
    if (_ownerActor) {
        _ourTargetPos = _ownerActor->_pTargetPos();
        _ourPos = _ownerActor->_pPosition();
        _ourForward = _ownerActor->_pForward();
    }
    UpdateTargetInfo();
    RunTops(&BehaveBase::FixedUpdate);
}

void BrainActorBase::LateUpdate() {
    if (_pShouldUpdate()) RunTops(&BehaveBase::LateUpdate);
}

// ---- the target

Ref<KnowledgeSystem::KnowledgeSystemBase> BrainActorBase::_pKnowledgeSys() const { return _knowledgeSystem.get(); }

void BrainActorBase::_pIdActorBestTarget(int value) {
    // True when an actor with another id is held. Holding 7 and given 9, it drops 7, restarts the
    // time and looks up 9 at once. Given 7 again it changes nothing, so writing the same id in
    // every frame keeps the time running.
    const bool isReplacing = _targetInfo._actorTarget && _targetInfo._actorTarget->_pIdActor() != value;
    if (isReplacing) _targetInfo.Reset();
    if (isReplacing || value != _idActorBestTarget) {
        _targetInfo._timeTargetAssigned = static_cast<float>(Clock::Time());
        _hadTarget = false;
    }
    _idActorBestTarget = value;
    if (isReplacing) UpdateTarget();
}

float BrainActorBase::_pTimeSinceTargetAssigned() const {
    return _pHasTarget() ? static_cast<float>(Clock::Time()) - _targetInfo._timeTargetAssigned : 0;
}

void BrainActorBase::UpdateTarget() {
    if (!_pShouldUpdate()) return;
    if (_idActorBestTarget != NO_ACTOR) {
        ActorDataBase::FindActor(_idActorBestTarget, _targetInfo._actorTarget);
        // The setter may call UpdateTarget again, but with NO_ACTOR the lookup is skipped, so this
        // goes one level deep at most.
        if (!_targetInfo._actorTarget || !_targetInfo._actorTarget->_pIsAlive()) _pIdActorBestTarget(NO_ACTOR);
    }
    // A newly gained target gets its info now; otherwise behaviours would read old values until
    // the next fixed step.
    if (!_hadTarget && _pHasTarget()) UpdateTargetInfo();
    _hadTarget = _pHasTarget();
}

void BrainActorBase::UpdateTargetInfo() {
    if (!_pShouldUpdate() || !_pHasTarget() || !_ownerActor) return;
    TargetInfo& info = _targetInfo;
    const ActorLogicBase& target = *info._actorTarget;
    info._fullyOnScreen = target._pIsInCameraViewFull();
    info._dummyTarget = ActorDummyTarget::DoesActorIdBelongToDummyTarget(_idActorBestTarget);
    info._speed = glm::length(target._pVelocity());
    info._moveDir = Normalised(target._pVelocity());
    info._positionFloor = target._pPosition();
    info._positionTarget = target._pTargetPos();
    info._forward = target._pForward();

    // From the owner's look origin to the target's aim point. A way of (3, 4, 0) gives distance 5
    // and a flat direction of (1, 0, 0).
    const Vec3 way = info._positionTarget - _ownerActor->_pLookOrigin();
    info._distToTarget = glm::length(way);
    info._dirToTarget = Normalised(way);
    info._dirToTargetFlat = Normalised({way.x, 0, way.z});

    if (!_knowledgeSystem) return;
    const KnowledgeSystem::Knowledge* known = _knowledgeSystem->GetKnowledgeFromTargetId(_idActorBestTarget);
    info._knowledgeProjectData = known ? known->_projectData : 0;
}

// ---- movement

bool BrainActorBase::IsOwnerAlive() const { return _ownerActor && _ownerActor->_pIsAlive(); }

bool BrainActorBase::IssueMoveOrder(Vec3 destination, float speedNorm) {
    if (!IsOwnerAlive()) return false;
    _destinationPos = destination;
    // Squares are compared to spare the root: with range 2, a way of length 1.5 gives 2.25 <= 4.
    // The destination stays recorded even if the actor then refuses.
    _isAtDestination = glm::length2(destination - _ourPos) <= _arrivalRange * _arrivalRange;
    return _ownerActor->OnBrainGivenDestination(destination, speedNorm);
}

void BrainActorBase::StopAllMovement(bool /*force*/) {
    if (!IsOwnerAlive()) return;
    _ownerActor->StopAllMovement();
    // Its own place becomes the destination, so no earlier order still looks pending.
    _destinationPos = _ownerActor->_pPosition();
    _isAtDestination = true;
}

bool BrainActorBase::_pIsMoving() const { return _ownerActor && _ownerActor->_pIsMoving(); }

float BrainActorBase::_pSpeedNormalised() const { return _ownerActor && _ownerActor->_pSpeed() > 0 ? FULL_SPEED : 0; }

void BrainActorBase::UpdateDefaultLookDirection() {
    if (_pShouldUpdate() && _pIsMoving()) _ownerActor->_pForward(Normalised(_ownerActor->_pVelocity()));
}

}  // namespace TovixActor
