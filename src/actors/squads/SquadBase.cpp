#include "actors/squads/SquadBase.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "actors/parts/ActorLogicBase.h"
#include "platform/object/Registration.h"

namespace TovixActor {

REGISTER(SquadBase)

namespace {
bool IsCounted(const SquadMember& member) { return member._memberActor && !member._memberActor->_pIsChild(); }
}  // namespace

SquadBase::SquadBase() {
    _members.reserve(_cDefaultCapacity);
    _targets.reserve(_cDefaultCapacity);
    _deleteList.reserve(_cDefaultCapacity);
}

// ---- upkeep

void SquadBase::OnFixedUpdate() {
    Component::OnFixedUpdate();
    UpdateMemberVisibility();
    RemoveInvalidSquadTargets();
    RemoveInvalidSquadMembers();
}

void SquadBase::OnDestroy() {
    Component::OnDestroy();
    ClearAllTargets();
    ClearAllMembers(true);
}

void SquadBase::UpdateMemberNumbers() {
    _numMembersTotal = static_cast<int>(_members.size());
    _numMembersIndividual = static_cast<int>(std::ranges::count_if(_members, IsCounted));
}

void SquadBase::UpdateMemberVisibility() {
    _anyMembersVisiblePart = _anyMembersVisibleFull = false;
    _allMembersVisiblePart = _allMembersVisibleFull = true;
    for (const SquadMember& member : _members) {
        if (!IsCounted(member)) continue;
        const bool isPartly = member._memberActor->_pIsInCameraViewPart();
        const bool isFully = member._memberActor->_pIsInCameraViewFull();
        _anyMembersVisiblePart |= isPartly;
        _anyMembersVisibleFull |= isFully;
        _allMembersVisiblePart &= isPartly;
        _allMembersVisibleFull &= isFully;
    }
}

void SquadBase::RemoveInvalidSquadTargets() {
    _deleteList.clear();
    for (const SquadTarget& target : _targets) {
        if (!target._targetActor || !target._targetActor->_pIsAlive() || target._numTargeters == 0)
            _deleteList.push_back(target._idActor);
    }
    for (const int id : _deleteList) RemoveTarget(id);
}

void SquadBase::RemoveInvalidSquadMembers() {
    _deleteList.clear();
    for (const SquadMember& member : _members) {
        const Ref<ActorLogicBase> actor = member._memberActor;
        if (!actor || (!actor->_pIsAlive() && !actor->_pIsInUse())) _deleteList.push_back(member._idActorMember);
    }
    for (const int id : _deleteList) RemoveMember(id, false);
}

// ---- coming and going

const SquadMember* SquadBase::FindMember(int idActor) const {
    const auto found = std::ranges::find(_members, idActor, &SquadMember::_idActorMember);
    return found == _members.end() ? nullptr : &*found;
}

SquadMember* SquadBase::FindMember(int idActor) {
    return const_cast<SquadMember*>(std::as_const(*this).FindMember(idActor));
}

std::vector<int> SquadBase::MemberIds() const {
    std::vector<int> ids;
    for (const SquadMember& member : _members) ids.push_back(member._idActorMember);
    return ids;
}

void SquadBase::AddMember(Ref<ActorLogicBase> actor) {
    if (!actor || IsMemberOfSquad(actor->_pIdActor()) || !CanMemberBeAddedToThisSquad(*actor)) return;
    actor->_pSquad(*this);
    _members.push_back({._idActorMember = actor->_pIdActor(), ._memberActor = actor});
    OnNumMembersChanged(+1);
}

void SquadBase::RemoveMember(int idActor, bool freeActorAsWell) {
    if (!IsMemberOfSquad(idActor)) return;
    const Ref<ActorLogicBase> actor = GetSquadMemberActor(idActor);
    RemoveTargeter(idActor);
    // Off the list first: an actor that loses its squad asks to be removed from it.
    std::erase_if(_members, [idActor](const SquadMember& member) { return member._idActorMember == idActor; });
    if (actor) {
        actor->_pSquad(nullptr);
        if (freeActorAsWell) actor->ReturnActor();
    }
    OnNumMembersChanged(-1);
}

void SquadBase::ClearAllMembers(bool freeActorsAsWell) {
    for (const int id : MemberIds()) RemoveMember(id, freeActorsAsWell);
    _members.clear();
}

void SquadBase::OnSquadMemberDeath(int idActorMember) {
    UpdateAttackStatus(idActorMember, false);
    RemoveMember(idActorMember, false);
}

// ---- questions

Ref<ActorLogicBase> SquadBase::GetSquadMemberActor(int idActorMember) const {
    const SquadMember* member = FindMember(idActorMember);
    return member ? member->_memberActor : nullptr;
}

void SquadBase::GetMemberActorByIndex(int index, Ref<ActorLogicBase>& actor) const {
    const bool isThere = index >= 0 && index < _numMembersIndividual && index < std::ssize(_members);
    actor = isThere ? _members[index]._memberActor : nullptr;
}

int SquadBase::GetNearestSquadMember(Vec3 position, int idToIgnore) const {
    int idNearest = NO_ACTOR;
    float nearest = std::numeric_limits<float>::infinity();
    for (const SquadMember& member : _members) {
        if (!IsCounted(member) || member._idActorMember == idToIgnore) continue;
        const float distanceSqrd = glm::length2(member._memberActor->_pPosition() - position);
        if (distanceSqrd < nearest) {
            nearest = distanceSqrd;
            idNearest = member._idActorMember;
        }
    }
    return idNearest;
}

Vec3 SquadBase::GetNearestSquadMemberPosition(Vec3 position, int idToIgnore) const {
    const Ref<ActorLogicBase> actor = GetSquadMemberActor(GetNearestSquadMember(position, idToIgnore));
    return actor ? actor->_pPosition() : Vec3(0);
}

float SquadBase::GetDistanceToNearestSquadMember(Vec3 position, int& idNearest, int idToIgnore) const {
    return glm::length(GetVectorToNearestSquadMember(position, idNearest, idToIgnore));
}

Vec3 SquadBase::GetVectorToNearestSquadMember(Vec3 position, int& idNearest, int idToIgnore) const {
    if (!_pHasMembers()) return Vec3(0);
    idNearest = GetNearestSquadMember(position, idToIgnore);
    const Ref<ActorLogicBase> actor = GetSquadMemberActor(idNearest);
    return actor ? actor->_pPosition() - position : Vec3(0);
}

// ---- all together

void SquadBase::RestoreAllMemberHealth() {
    for (const SquadMember& member : _members) {
        if (member._memberActor) member._memberActor->_pHealth(member._memberActor->_pHealthMax());
    }
}

void SquadBase::DamageAllMembers(float amount, int damageType) {
    for (const int id : MemberIds()) {
        const Ref<ActorLogicBase> actor = GetSquadMemberActor(id);
        if (actor && !actor->_pIsChild())
            actor->TakeDamage(amount, actor->_pPosition(), UP, NO_ACTOR, false, damageType);
    }
}

}  // namespace TovixActor
