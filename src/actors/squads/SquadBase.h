#pragma once

#include <span>
#include <vector>

#include "actors/ActorTypes.h"
#include "actors/squads/SquadMember.h"
#include "actors/squads/SquadTarget.h"
#include "platform/object/Component.h"

namespace KnowledgeSystem {
class Knowledge;
}

namespace TovixActor {

class ActorLogicBase;

/// Actors that share out their enemies, so that they do not all run at the same one. Members and targets go by their
/// actor ids. When the squad is destroyed, its members are taken out of the game.
///
/// Child actors may be members, but are not "counted": the numbers, the visibility, the nearest member and the damage
/// to all leave them out.
class SquadBase : public Component {
public:
    using KnowledgeList = std::span<KnowledgeSystem::Knowledge* const>;

    static constexpr int _cDefaultCapacity = 15;
    static constexpr float TIME_TARGETING_MIN_DEFAULT = 1.5f;
    static constexpr float SCORE_KICK_THRESHOLD_DEFAULT = 5;

    SquadBase();

    // ---- members

    virtual void AddMember(Ref<ActorLogicBase> actor);
    virtual void RemoveMember(int idActor, bool freeActorAsWell);
    void ClearAllMembers(bool freeActorsAsWell);
    bool IsMemberOfSquad(int idActor) const { return FindMember(idActor) != nullptr; }
    int _pNumMembers() const { return _numMembersIndividual; }
    int _pNumMembersTotal() const { return _numMembersTotal; }
    bool _pHasMembers() const { return _numMembersIndividual != 0; }
    /// Only a CanMemberBeAddedToThisSquad that asks this keeps anybody out.
    bool _pIsFull() const { return _maxMembers >= 0 && _numMembersIndividual >= _maxMembers; }
    Ref<ActorLogicBase> GetSquadMemberActor(int idActorMember) const;
    void GetMemberActorByIndex(int index, Ref<ActorLogicBase>& actor) const;

    bool _pAnyMembersVisiblePart() const { return _anyMembersVisiblePart; }
    bool _pAnyMembersVisibleFull() const { return _anyMembersVisibleFull; }
    bool _pAllMembersVisiblePart() const { return _allMembersVisiblePart; }
    bool _pAllMembersVisibleFull() const { return _allMembersVisibleFull; }

    /// NO_ACTOR, or zero, when there is none. In a squad without counted members the nearest id is left alone.
    int GetNearestSquadMember(Vec3 position, int idToIgnore = NO_ACTOR) const;
    Vec3 GetNearestSquadMemberPosition(Vec3 position, int idToIgnore = NO_ACTOR) const;
    float GetDistanceToNearestSquadMember(Vec3 position, int& idNearest, int idToIgnore = NO_ACTOR) const;
    Vec3 GetVectorToNearestSquadMember(Vec3 position, int& idNearest, int idToIgnore = NO_ACTOR) const;

    void RestoreAllMemberHealth();
    void DamageAllMembers(float amount, int damageType);
    virtual void OnSquadMemberDeath(int idActorMember);
    /// An override may change the amount.
    virtual void OnSquadMemberTakeDamage(int /*idActorMember*/, float& /*amount*/) {}

    // ---- targets (SquadTargeting.cpp)

    void AddTarget(Ref<ActorLogicBase> actor);
    void RemoveTarget(int idActor);
    /// The members find out when they next ask for a target.
    void ClearAllTargets() { _targets.clear(); }
    bool IsTargetOfSquad(int idActor) const { return FindTarget(idActor) != nullptr; }
    int _pNumTargets() const { return static_cast<int>(_targets.size()); }
    Ref<ActorLogicBase> GetSquadTargetActor(int idActorTarget) const;

    // ---- who is after whom (SquadTargeting.cpp)

    /// Chooses the member's target from what it knows, which is sorted with the highest threat first. An enemy that
    /// nobody is after goes before a shared one, unless the member can push out a clearly weaker targeter.
    virtual int IssueBestTargetFromCollection(KnowledgeList knowledgeList, int idActorMember);
    bool AddTargeter(int targeterIdActor, int targetIdActor, float score);
    /// Without a target id: its present one.
    void RemoveTargeter(int targeterIdActor, int targetIdActor = NO_ACTOR);
    /// Whether there is room for this member, or for anybody.
    virtual bool CanBeTargeted(int targetIdActor, int targeterIdActor = NO_ACTOR) const;
    virtual bool CanBeAttacked(int targetIdActor, int targeterIdActor = NO_ACTOR) const;
    void UpdateAttackStatus(int targeterIdActor, bool attacking);
    /// With bCheckNumTargeters nobody has to leave while there is room.
    bool ShouldWeKickLowPriorityTargeter(int idActorMember, int targetIdActor, float score, bool bDoIt,
                                         bool bCheckNumTargeters);
    bool KickLowestPriorityTargeter(int targetIdActor);
    /// The id of its target, or NO_ACTOR.
    int IsMemberTargeting(int idActorMember) const;
    bool IsAnyMemberTargetingTarget(int targetIdActor) const;

    int _pMaxTargetersPerTarget() const {
        return _maxTargetersPerTarget < 0 ? _numMembersTotal : _maxTargetersPerTarget;
    }
    void _pMaxTargetersPerTarget(int value) { _maxTargetersPerTarget = value; }
    /// By how much a member's score must beat another's to push it off a target.
    virtual float _pScoreKickThreshold() const { return SCORE_KICK_THRESHOLD_DEFAULT; }
    /// Seconds for which a member sticks to a fresh choice.
    virtual float _pTimeTargetingMin() const { return TIME_TARGETING_MIN_DEFAULT; }

    // ---- upkeep, which it does by itself

    void UpdateMemberNumbers();
    void UpdateMemberVisibility();
    void RemoveInvalidSquadMembers();
    void RemoveInvalidSquadTargets();

protected:
    virtual bool CanMemberBeAddedToThisSquad(const ActorLogicBase& actorMember) const = 0;
    virtual bool CanTargetBeAddedToThisSquad(const ActorLogicBase& actorTarget) const = 0;
    virtual bool IsValidTarget(int targetIdActor) const = 0;

    virtual void OnNumMembersChanged(int /*change*/) { UpdateMemberNumbers(); }
    virtual void OnNumTargetsChanged() {}
    virtual void OnTargetersChanged() {}

    void OnFixedUpdate() override;
    void OnDestroy() override;

    /// Null when there is none. Good until a member, or a target, comes or goes.
    const SquadMember* FindMember(int idActor) const;
    SquadMember* FindMember(int idActor);
    const SquadTarget* FindTarget(int idActor) const;
    SquadTarget* FindTarget(int idActor);

    /// Below 0: any number.
    int _maxMembers = -1;
    /// Below 0: all members.
    int _maxTargetersPerTarget = 15;
    int _maxAttackersPerTarget = 1;
    bool _renderDebugInfo = false;

private:
    /// For walks during which members may leave.
    std::vector<int> MemberIds() const;
    int ChooseTarget(KnowledgeList knowledgeList, int idActorMember);
    /// Notes the new score when it does.
    bool KeepsOwnTarget(int idActorMember, const KnowledgeSystem::Knowledge& enemy);

    // Both in the order of their coming.
    std::vector<SquadMember> _members;
    std::vector<SquadTarget> _targets;
    std::vector<int> _deleteList;
    int _numMembersTotal = 0;
    int _numMembersIndividual = 0;
    bool _anyMembersVisiblePart = false;
    bool _anyMembersVisibleFull = false;
    bool _allMembersVisiblePart = true;
    bool _allMembersVisibleFull = true;

    FIELDS(Component, _maxMembers, _maxTargetersPerTarget, _maxAttackersPerTarget, _renderDebugInfo)
};

}  // namespace TovixActor
