/*
 * Keeps one actor's list of known enemies and tells its brain which of them to target. Update
 * works in a fixed order: a periodic scan adds records, a pass over the list ages, drops and sorts
 * them, and the target is then issued from the sorted list. Records stay in one pool and move by
 * pointer between a used and a free list, so a record is filled while it is still free and added
 * afterwards. Without both owners, which Initialise sets, Update does nothing.
 */
#include "actors/knowledge/KnowledgeSystemBase.h"

#include <algorithm>
#include <cmath>

#include "actors/brain/BrainActorBase.h"
#include "actors/parts/ActorDataBase.h"
#include "actors/parts/ActorDummyTarget.h"
#include "actors/squads/SquadBase.h"
#include "platform/base/Random.h"
#include "platform/frame/Clock.h"

namespace KnowledgeSystem {

using TovixActor::ActorDataBase;
using TovixActor::ActorDummyTarget;
using TovixActor::ActorLogicBase;
using TovixActor::NO_ACTOR;

namespace {
/// Classes that derive from the decoy count as ordinary actors.
bool IsDecoy(const ActorLogicBase& actor) { return typeid(actor) == typeid(ActorDummyTarget); }

// Ordinary actors have no range of their own, so they are never out of it. Squares are compared: a
// decoy with a range of 5 is out of range above 25.
bool IsDecoyOutOfRange(const ActorLogicBase& actor, float distanceSqrd) {
    if (!IsDecoy(actor)) return false;
    const float range = static_cast<const ActorDummyTarget&>(actor)._pEffectiveRange();
    return distanceSqrd > range * range;
}

float AimDistanceSqrd(const ActorLogicBase& a, const ActorLogicBase& b) {
    return glm::length2(a._pTargetPos() - b._pTargetPos());
}
}  // namespace

// ---- life

void KnowledgeSystemBase::Initialise(Ref<Actor> actorOwner, Ref<TovixActor::BrainActorBase> brainOwner) {
    _actorOwner = actorOwner;
    if (!_actorOwner) return;
    _brainOwner = brainOwner;
    if (!_brainOwner) return;
    // So that many actors do not all look in the same frame.
    _timerFindKnowledge = Random::Range(0.0f, _timeFindKnowledgePeriod);
    _timerUpdateKnowledge = Random::Range(0.0f, _timeUpdateKnowledgePeriod);
    _knowledge.reserve(MEM_POOL_SIZE_INITIAL);
    _knowledgeUnused.reserve(MEM_POOL_SIZE_INITIAL);
    // The free records take the owner's id, so this has to come after the owner is set.
    for (int i = 0; i < MEM_POOL_SIZE_INITIAL; ++i) MakeFreeRecord();
}

void KnowledgeSystemBase::Update() {
    if (!HasOwners() || _actorOwner->_pIsDead()) return;
    _timerFindKnowledge -= Clock::Delta();
    _timerUpdateKnowledge -= Clock::Delta();
    if (_timerFindKnowledge <= 0) {
        // Set to the full period, not added to, so a long frame leads to one scan and no backlog.
        _timerFindKnowledge = _timeFindKnowledgePeriod;
        FindNewKnowledge();
    }
    // Runs in every frame, because the ages grow by the frame's delta; its own timer only holds
    // back the rescoring.
    UpdateExistingKnowledge();
    IssueBestThreat();
}

void KnowledgeSystemBase::Shutdown() {
    for (Knowledge& record : _records) record.Reset();
    _knowledge.clear();
    _knowledgeUnused.clear();
    _actorOwner = {};
    _brainOwner = {};
}

// ---- records

Knowledge* KnowledgeSystemBase::GetKnowledgeFromTargetId(int idActorTarget) const {
    const auto found = std::ranges::find(_knowledge, idActorTarget, &Knowledge::_idActorTarget);
    return found == _knowledge.end() ? nullptr : *found;
}

bool KnowledgeSystemBase::GetExistingKnowledge(int idActorTarget, Knowledge*& knowledge) const {
    knowledge = GetKnowledgeFromTargetId(idActorTarget);
    return knowledge != nullptr;
}

void KnowledgeSystemBase::MakeFreeRecord() {
    const int idOwner = _actorOwner ? _actorOwner->_pIdActor() : NO_ACTOR;
    // A deque does not move its elements when it grows at the end, so the pointers in both lists
    // stay valid.
    _knowledgeUnused.push_back(&_records.emplace_back(GetNewKnowledgeId(), idOwner));
}

void KnowledgeSystemBase::GetOrCreateNewKnowledge(Knowledge*& knowledge) {
    if (_knowledgeUnused.empty()) MakeFreeRecord();
    // The record stays on the free list until AddKnowledge takes it off, so a second call before
    // that gives the same one.
    knowledge = _knowledgeUnused.front();
}

void KnowledgeSystemBase::AddKnowledge(Knowledge& knowledge) {
    // Only a record from the free list gets in, so adding the same one twice has no further
    // effect.
    if (std::erase(_knowledgeUnused, &knowledge) > 0) _knowledge.push_back(&knowledge);
}

void KnowledgeSystemBase::RemoveKnowledge(int index) {
    if (index >= 0 && index < std::ssize(_knowledge)) RemoveKnowledge(*_knowledge[index]);
}

void KnowledgeSystemBase::RemoveKnowledge(Knowledge& knowledge) {
    // A record that is not in use is left alone, which keeps it from entering the free list twice.
    if (std::erase(_knowledge, &knowledge) == 0) return;
    knowledge.Reset();
    _knowledgeUnused.push_back(&knowledge);
}

void KnowledgeSystemBase::ClearAllKnowledge() {
    while (_pHasKnowledge()) RemoveKnowledge(0);
}

// ---- noticing

void KnowledgeSystemBase::FindNewKnowledge() {
    if (!HasOwners()) return;
    // By index, since the brain's scoring might make actors.
    const std::vector<int>& ids = ActorDataBase::_pActorIds();
    for (std::size_t i = 0; i < ids.size(); ++i) {
        Ref<Actor> actor;
        if (ActorDataBase::FindActor(ids[i], actor) && actor && CanSee(*actor)) Notice(*actor);
    }
}

// Neutral actors and the owner's own side are no enemies. For a neutral owner, every other side is
// one.
bool KnowledgeSystemBase::IsEnemySide(eAllegiance side) const {
    return side != eAllegiance::NEUTRAL && side != _brainOwner->_pAllegiance();
}

bool KnowledgeSystemBase::CanSee(const Actor& actor) const {
    if (!actor._pIsAlive() || !actor._pIsTargetable() || &actor == _actorOwner.Get()) return false;
    if (!actor._pBrain() || !IsEnemySide(actor._pBrain()->_pAllegiance()) || actor._pIsChild()) return false;
    // It would be unfair to set upon a player from outside the picture.
    if (actor._pIsPlayer() && !(actor._pIsInCameraViewPart() && _actorOwner->_pIsInCameraViewPart())) return false;
    const float distanceSqrd = AimDistanceSqrd(actor, *_actorOwner);
    // INFINITE is -1 and needs its own test, as no squared distance is that small. The limit is a
    // square too: a sight of 10 is stored as 100.
    return !IsDecoyOutOfRange(actor, distanceSqrd) && (_sightRangeSqrd == INFINITE || distanceSqrd <= _sightRangeSqrd);
}

void KnowledgeSystemBase::Notice(const Actor& actor) {
    Knowledge* record = nullptr;
    if (GetExistingKnowledge(actor._pIdActor(), record)) {
        // Seeing it again restarts the memory time. Its position and threat are left to the next
        // full pass.
        record->_age = 0;
        return;
    }
    GetOrCreateNewKnowledge(record);
    record->_senseType = SENSE::VISION;
    record->_idActorTarget = actor._pIdActor();
    record->_lifeTime = _memoryTime;
    record->_isDummyTarget = IsDecoy(actor);
    record->_distanceSqrd = AimDistanceSqrd(actor, *_actorOwner);
    Locate(*record, actor);
    // Scoring reads the distance, the sense and the direction, so all three must be filled in by
    // now.
    ScoreKnowledge(*record);
    AddKnowledge(*record);
}

void KnowledgeSystemBase::Locate(Knowledge& knowledge, const Actor& actor) const {
    knowledge._isPlayer = actor._pIsPlayer();
    knowledge._position = actor._pPosition();
    knowledge._direction = Normalised(knowledge._position - _actorOwner->_pPosition());
}

// ---- keeping up to date

void KnowledgeSystemBase::UpdateExistingKnowledge() {
    if (!HasOwners() || !_pHasKnowledge()) return;
    const bool isFullPass = _timerUpdateKnowledge <= 0;
    if (isFullPass) _timerUpdateKnowledge = _timeUpdateKnowledgePeriod;

    // Backwards, since a removal only shifts the records behind it, and those have been dealt
    // with.
    for (int i = static_cast<int>(_knowledge.size()) - 1; i >= 0; --i) {
        if (i >= std::ssize(_knowledge)) continue;  // an override has forgotten more than it was asked about
        Knowledge& record = *_knowledge[i];
        record._hasUpdated = true;
        record._age += Clock::Delta();
        Ref<Actor> actor;
        ActorDataBase::FindActor(record._idActorTarget, actor);
        // IsStillValid refuses a null actor, and the short circuit then keeps Refresh from
        // dereferencing it. Refresh runs on a full pass only.
        if (!IsStillValid(record, actor.Get()) || (isFullPass && !Refresh(record, *actor))) RemoveKnowledge(record);
    }
    // Sorted even without a full pass, since the scan appends new records at the end and
    // IssueBestThreat takes the front as the best.
    std::ranges::sort(_knowledge, [](const Knowledge* a, const Knowledge* b) { return *a < *b; });
}

bool KnowledgeSystemBase::IsStillValid(const Knowledge& knowledge, const Actor* actor) {
    if (!actor || actor->_pIsDead() || !actor->_pIsTargetable() || !IsEnemySide(actor->_pAllegiance())) return false;
    // The limit itself still counts as remembered: with a life time of 4, an age of 4 stays and
    // 4.1 goes.
    if (knowledge._lifeTime != INFINITE && knowledge._lifeTime < knowledge._age) return false;
    return ValidateKnowledgeProject(knowledge);
}

bool KnowledgeSystemBase::Refresh(Knowledge& knowledge, const Actor& actor) {
    Locate(knowledge, actor);
    knowledge._distanceSqrd = glm::length2(knowledge._position - _actorOwner->_pPosition());
    if (knowledge._isDummyTarget && IsDecoyOutOfRange(actor, knowledge._distanceSqrd)) return false;
    ScoreKnowledge(knowledge);
    return true;
}

// ---- choosing

void KnowledgeSystemBase::ScoreKnowledge(Knowledge& knowledge) {
    float& threat = knowledge._threatValue;
    // One point is lost for each unit of distance. With the defaults, a squared distance of 25
    // gives 300 - 5 = 295; a direction.y of 0.5 then takes off 0.5 * 1.2, which leaves 294.4.
    threat = _pScoreStarting() - std::sqrt(knowledge._distanceSqrd);
    if (knowledge._senseType == SENSE::TOUCH) threat += SCORE_BONUS_TOUCH;
    threat -= std::abs(knowledge._direction.y) * _pScoreMultiplierHeight();
    if (Ref<ActorDummyTarget> decoy; ActorDummyTarget::FindActorDummyTarget(knowledge._idActorTarget, decoy))
        threat += decoy->_pPriorityScore();
    // Asked last, so the record that the brain gets already holds the threat from all the terms
    // above.
    if (_brainOwner) threat += _brainOwner->ScoreKnowledgeBrainSpecific(knowledge);
}

void KnowledgeSystemBase::IssueBestThreat() {
    if (!_brainOwner) return;
    if (_actorOwner && _actorOwner->_pIsMemberOfSquad()) {
        _brainOwner->_pIdActorBestTarget(
            _actorOwner->_pSquad()->IssueBestTargetFromCollection(_knowledge, _actorOwner->_pIdActor()));
    } else {
        // With an empty list the brain is given NO_ACTOR, so a forgotten enemy does not remain its
        // best target.
        _brainOwner->_pIdActorBestTarget(_pHasKnowledge() ? _knowledge.front()->_idActorTarget : NO_ACTOR);
    }
}

}  // namespace KnowledgeSystem
