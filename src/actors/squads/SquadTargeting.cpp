// The half of SquadBase that shares out the enemies. Records are looked up afresh after every call that a derived
// squad hears of: it may add or remove members there.

#include <algorithm>
#include <utility>

#include "actors/knowledge/Knowledge.h"
#include "actors/parts/ActorDataBase.h"
#include "actors/parts/ActorLogicBase.h"
#include "actors/squads/SquadBase.h"
#include "platform/frame/Clock.h"

namespace TovixActor {

using KnowledgeSystem::Knowledge;

// ---- targets

const SquadTarget* SquadBase::FindTarget(int idActor) const {
    const auto found = std::ranges::find(_targets, idActor, &SquadTarget::_idActor);
    return found == _targets.end() ? nullptr : &*found;
}

SquadTarget* SquadBase::FindTarget(int idActor) {
    return const_cast<SquadTarget*>(std::as_const(*this).FindTarget(idActor));
}

Ref<ActorLogicBase> SquadBase::GetSquadTargetActor(int idActorTarget) const {
    const SquadTarget* target = FindTarget(idActorTarget);
    return target ? target->_targetActor : nullptr;
}

void SquadBase::AddTarget(Ref<ActorLogicBase> actor) {
    if (!actor || IsTargetOfSquad(actor->_pIdActor()) || !CanTargetBeAddedToThisSquad(*actor)) return;
    _targets.push_back({._idActor = actor->_pIdActor(), ._targetActor = actor});
    OnNumTargetsChanged();
}

void SquadBase::RemoveTarget(int idActor) {
    if (std::erase_if(_targets, [idActor](const SquadTarget& target) { return target._idActor == idActor; }) > 0)
        OnNumTargetsChanged();
}

// ---- room

int SquadBase::IsMemberTargeting(int idActorMember) const {
    const SquadMember* member = FindMember(idActorMember);
    return member ? member->_idActorTarget : NO_ACTOR;
}

bool SquadBase::IsAnyMemberTargetingTarget(int targetIdActor) const {
    const SquadTarget* target = FindTarget(targetIdActor);
    return target && target->_numTargeters > 0;
}

bool SquadBase::CanBeTargeted(int targetIdActor, int targeterIdActor) const {
    if (!IsValidTarget(targetIdActor)) return false;
    const SquadTarget* target = FindTarget(targetIdActor);
    if (!target) return true;
    if (targeterIdActor != NO_ACTOR) {
        if (!IsMemberOfSquad(targeterIdActor)) return false;
        if (IsMemberTargeting(targeterIdActor) == targetIdActor) return true;
    }
    return target->_numTargeters < _pMaxTargetersPerTarget();
}

bool SquadBase::CanBeAttacked(int targetIdActor, int targeterIdActor) const {
    if (!IsValidTarget(targetIdActor) || !IsTargetOfSquad(targetIdActor)) return false;
    if (targeterIdActor != NO_ACTOR && IsMemberTargeting(targeterIdActor) != targetIdActor) return false;
    const auto isAttackingIt = [targetIdActor](const SquadMember& member) {
        return member._idActorTarget == targetIdActor && member._isAttacking && member._memberActor &&
               !member._memberActor->_pIsDead();
    };
    return std::ranges::count_if(_members, isAttackingIt) < _maxAttackersPerTarget;
}

void SquadBase::UpdateAttackStatus(int targeterIdActor, bool attacking) {
    if (SquadMember* member = FindMember(targeterIdActor)) member->_isAttacking = attacking;
}

// ---- taking and dropping

bool SquadBase::AddTargeter(int targeterIdActor, int targetIdActor, float score) {
    Ref<ActorLogicBase> enemy;
    if (!IsMemberOfSquad(targeterIdActor) || !ActorDataBase::FindActor(targetIdActor, enemy) ||
        !CanBeTargeted(targetIdActor, NO_ACTOR))
        return false;

    const bool isChange = IsMemberTargeting(targeterIdActor) != targetIdActor;
    if (isChange) RemoveTargeter(targeterIdActor);
    const bool isNewTargeter = isChange || !IsTargetOfSquad(targetIdActor);
    if (isNewTargeter) AddTarget(enemy);

    SquadMember* member = FindMember(targeterIdActor);
    SquadTarget* target = FindTarget(targetIdActor);
    if (!member || !target) {  // the squad has refused the enemy
        RemoveTargeter(targeterIdActor);
        return false;
    }
    member->_idActorTarget = targetIdActor;
    member->_targetScore = score;
    if (isNewTargeter) {
        target->IncrementNumTargeters();
        member->_targetingStartTime = static_cast<float>(Clock::Time());
    }
    if (isChange) OnTargetersChanged();
    return true;
}

void SquadBase::RemoveTargeter(int targeterIdActor, int targetIdActor) {
    SquadMember* member = FindMember(targeterIdActor);
    if (!member || !member->_pHasTarget()) return;
    if (targetIdActor == NO_ACTOR) targetIdActor = member->_idActorTarget;
    member->_idActorTarget = NO_ACTOR;
    member->_targetingStartTime = 0;
    member->_targetScore = 0;

    SquadTarget* target = FindTarget(targetIdActor);
    if (!target) return;
    target->DecrementNumTargeters();
    if (target->_numTargeters == 0) RemoveTarget(targetIdActor);
}

bool SquadBase::ShouldWeKickLowPriorityTargeter(int idActorMember, int targetIdActor, float score, bool bDoIt,
                                                bool bCheckNumTargeters) {
    if (!IsMemberOfSquad(idActorMember) || (bCheckNumTargeters && CanBeTargeted(targetIdActor, NO_ACTOR)) ||
        IsMemberTargeting(idActorMember) == targetIdActor)
        return false;
    const bool isAnyWeaker = std::ranges::any_of(_members, [&](const SquadMember& other) {
        return other._idActorTarget == targetIdActor && score - other._targetScore >= _pScoreKickThreshold();
    });
    if (isAnyWeaker && bDoIt) KickLowestPriorityTargeter(targetIdActor);
    return isAnyWeaker;
}

bool SquadBase::KickLowestPriorityTargeter(int targetIdActor) {
    const SquadMember* weakest = nullptr;
    for (const SquadMember& member : _members) {
        if (!member._pHasTarget() || member._idActorTarget != targetIdActor) continue;
        if (!weakest || member._targetScore < weakest->_targetScore) weakest = &member;
    }
    if (!weakest) return false;
    RemoveTargeter(weakest->_idActorMember);
    return true;
}

// ---- sharing out

int SquadBase::IssueBestTargetFromCollection(KnowledgeList knowledgeList, int idActorMember) {
    if (knowledgeList.empty() || !IsTargetOfSquad(IsMemberTargeting(idActorMember))) RemoveTargeter(idActorMember);
    SquadMember* member = FindMember(idActorMember);
    if (!member || knowledgeList.empty()) return NO_ACTOR;

    const float secondsTargeting = static_cast<float>(Clock::Time()) - member->_targetingStartTime;
    if (member->_pHasTarget() && secondsTargeting < _pTimeTargetingMin()) return member->_idActorTarget;
    if (std::exchange(member->_waitingToKick, false)) RemoveTargeter(idActorMember);

    const int chosen = ChooseTarget(knowledgeList, idActorMember);
    if (chosen == NO_ACTOR) RemoveTargeter(idActorMember);
    return chosen;
}

int SquadBase::ChooseTarget(KnowledgeList knowledgeList, int idActorMember) {
    const auto take = [&](const Knowledge& enemy) {
        return AddTargeter(idActorMember, enemy._idActorTarget, enemy._threatValue);
    };
    const Knowledge* fallback = nullptr;
    for (const Knowledge* enemy : knowledgeList) {
        if (!enemy) continue;
        const int id = enemy->_idActorTarget;
        if (!IsTargetOfSquad(id)) {
            if (take(*enemy)) return id;
            continue;
        }
        if (KeepsOwnTarget(idActorMember, *enemy)) return id;
        if (!fallback && CanBeTargeted(id, idActorMember)) fallback = enemy;
        if (ShouldWeKickLowPriorityTargeter(idActorMember, id, enemy->_threatValue, true, false) && take(*enemy))
            return id;
    }
    if (!fallback) return NO_ACTOR;
    // Taking fails on an enemy with no more room, also for one of those who fill it.
    const int id = fallback->_idActorTarget;
    return take(*fallback) || IsMemberTargeting(idActorMember) == id ? id : NO_ACTOR;
}

bool SquadBase::KeepsOwnTarget(int idActorMember, const Knowledge& enemy) {
    SquadMember* member = FindMember(idActorMember);
    const SquadTarget* target = FindTarget(enemy._idActorTarget);
    if (!member || !target || member->_idActorTarget != target->_idActor || target->_numTargeters > 1) return false;
    member->_targetScore = enemy._threatValue;
    return true;
}

}  // namespace TovixActor
