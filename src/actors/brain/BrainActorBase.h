#pragma once

#include <array>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "actors/ActorTypes.h"
#include "actors/behaviours/BehaviourKinds.h"
#include "actors/brain/TargetInfo.h"
#include "platform/object/Factory.h"
#include "platform/object/Referable.h"

namespace DataBlueprints {
class DataBlueprint;
}
namespace KnowledgeSystem {
class Knowledge;
class KnowledgeSystemBase;
}  // namespace KnowledgeSystem

namespace TovixActor {

class ActorLogicBase;
class BehaveBase;
class PathNodeGroup;
struct ZcsInfo;

/// Decides what one actor does. It has four stacks of behaviours, of which the tops run and the rest are paused; a
/// target, usually chosen by its knowledge system; a destination and a home.
///
/// It neither walks nor strikes: the actor gets its move orders, and a derived brain acts on the attack requests.
class BrainActorBase : public Referable {
public:
    using Behaviour = std::shared_ptr<BehaveBase>;

    static constexpr char DEBUG_LOG_PREFIX[] = "BrainActorBase - ";
    static constexpr char BPPARAM_ARRIVAL_RANGE[] = "RangeArrival";
    static constexpr char BPPARAM_KNOWLEDGE_SYS[] = "KnowledgeSystem";
    static constexpr char BPPARAM_BEHAVE_DEFAULT_ROOT[] = "Behave_Root";
    static constexpr char BPPARAM_BEHAVE_DEFAULT_MOVE[] = "Behave_Move";
    static constexpr char BPPARAM_BEHAVE_DEFAULT_ATTACK[] = "Behave_Attack";
    static constexpr char BPPARAM_BEHAVE_DEFAULT_MISC[] = "Behave_Misc";
    static constexpr float FULL_SPEED = 1;

    /// It does nothing until Initialise.
    BrainActorBase(Ref<ActorLogicBase> owner, Ref<DataBlueprints::DataBlueprint> blueprint);
    ~BrainActorBase() override;

    // ---- driven by the actor

    virtual void Initialise();
    void ShutDown();
    virtual void OnOwnerDeath();
    /// The actor is being destroyed: nothing can be pushed any more.
    void Kill();
    virtual void Update();
    virtual void FixedUpdate();
    virtual void LateUpdate();
    virtual bool _pShouldUpdate() const { return _shouldUpdate; }
    virtual void _pShouldUpdate(bool value) { _shouldUpdate = value; }
    Ref<ActorLogicBase> _pOwnerActor() const { return _ownerActor; }

    // ---- behaviours (BrainStacks.cpp)

    /// Borrows one from the pool. Null, with the stack as it was, when there is none or the kind is on top of any
    /// stack.
    Behaviour PushBehaviour(eBehaviourCore kind, eBType type, bool replace = false, const Arguments& initData = {});
    /// One of the same kind on top of any stack makes way.
    Behaviour PushBehaviour(Behaviour behaviour, eBType type, bool replace = false, const Arguments& initData = {});
    /// Only when the top is of that kind; with NUM_BTYPE from the first stack where it is.
    void PopBehaviour(eBehaviourCore kind, eBType type);
    /// Empties the stack; all with NUM_BTYPE.
    void RemoveBehaviour(eBType type);
    /// A stack whose top is its default stays as it is; all with NUM_BTYPE.
    void RevertToDefaultBehaviours(eBType type);
    Behaviour GetCurrentBehaviourOfType(eBType type) const;
    eBehaviourCore GetCurrentBehaviourIdFromType(eBType type) const;
    eBehaviourCore GetDefaultBehaviourOfType(eBType type) const;
    int GetBehaviourStackSizeOfType(eBType type) const;
    Behaviour _pMoveBehaviour() const { return GetCurrentBehaviourOfType(eBType::MOVE); }
    bool _pBehaveControllingOrientation() const;
    /// A brain with kinds of its own overrides these two. What it creates, the pool lends to other brains as well.
    virtual eBehaviourCore GetBehaviourEnumFromNameString(std::string_view name) const;
    virtual void CreateBehaviour(eBehaviourCore kind, Behaviour& behaviour);

    // ---- path-node scripts (BrainStacks.cpp)

    /// Puts the actor on the group's head node and lets it patrol from there.
    bool ZanderConstructorScriptEnter(Ref<PathNodeGroup> pathNodeGroup);
    bool ZanderConstructorScriptPushBehaviour(eBehaviourCore zcsBehave, bool replace);
    /// The last node becomes home.
    void ZanderConstructorScriptExit();
    const std::shared_ptr<ZcsInfo>& _pZcsInfo() const { return _zcsInfo; }

    // ---- target and attacks

    virtual eAllegiance _pAllegiance() const { return _allegiance; }
    virtual void _pAllegiance(eAllegiance value) { _allegiance = value; }
    Ref<KnowledgeSystem::KnowledgeSystemBase> _pKnowledgeSys() const;
    /// Added to the threat of each enemy that it knows.
    virtual float ScoreKnowledgeBrainSpecific(const KnowledgeSystem::Knowledge& /*knowledge*/) { return 0; }
    int _pIdActorBestTarget() const { return _idActorBestTarget; }
    /// A knowledge system writes this in every frame.
    void _pIdActorBestTarget(int value);
    bool _pHasTarget() const { return _idActorBestTarget != NO_ACTOR && _targetInfo._actorTarget; }
    virtual bool _pHasTargetValid() const { return _pHasTarget() && _ownerActor; }
    TargetInfo _pTargetInfo() const { return _targetInfo; }
    float _pTimeSinceTargetAssigned() const;
    /// Drops a target that is dead or gone.
    void UpdateTarget();
    void UpdateTargetInfo();
    virtual bool _pHasAttacksRanged() const { return false; }
    virtual bool _pHasAttacksMelee() const { return false; }
    /// Stands until the end of the next Update.
    virtual void RequestAttack(int attackId) { _attackRequested = attackId; }
    bool _pAttackRequested() const { return _attackRequested != NO_ATTACK; }

    // ---- movement

    /// Answers whether the actor takes the order.
    virtual bool IssueMoveOrder(Vec3 destination, float speedNorm);
    void StopAllMovement(bool force);
    virtual bool _pIsAtCurrentDestination() const { return _isAtDestination; }
    Vec3 _pDestinationPos() const { return _destinationPos; }
    void _pDestinationPos(Vec3 value) { _destinationPos = value; }
    /// Zero means that it has none.
    Vec3 _pHomePosition() const { return _homePosition; }
    void _pHomePosition(Vec3 value) { _homePosition = value; }
    bool _pIsMoving() const;
    virtual float _pSpeedNormalised() const;
    float _pArrivalRange() const { return _arrivalRange; }
    /// Of the actor, at the last fixed step.
    Vec3 _pOurPos() const { return _ourPos; }
    Vec3 _pOurTargetPos() const { return _ourTargetPos; }
    Vec3 _pOurForward() const { return _ourForward; }

protected:
    static constexpr int NO_ATTACK = 0;

    virtual void InitialiseBehaviours();
    virtual void PopulateDataFromBlurprint();
    virtual void CreateAndInitialiseKnowledge();
    /// Turns a moving actor to where it goes.
    virtual void UpdateDefaultLookDirection();
    /// Ends each Update: an override acts on the request, then lets this one clear it.
    virtual void UpdateAttacks() { _attackRequested = NO_ATTACK; }

    Ref<DataBlueprints::DataBlueprint> _blueprint;
    Ref<ActorLogicBase> _ownerActor;
    int _attackRequested = NO_ATTACK;

private:
    static constexpr std::array ALL_STACKS{eBType::MOVE, eBType::ATTACK, eBType::MISC, eBType::ROOT};
    /// The top is its last element.
    using Stack = std::vector<Behaviour>;

    /// That one, or all for NUM_BTYPE.
    static std::span<const eBType> StacksMeantBy(eBType type);
    static bool IsOneStack(eBType type) { return type >= eBType::MOVE && type < eBType::NUM_BTYPE; }
    Stack& StackOf(eBType type) { return _behaviour[static_cast<std::size_t>(type)]; }
    const Stack& StackOf(eBType type) const { return _behaviour[static_cast<std::size_t>(type)]; }
    /// The first stack among those meant whose top is of the kind; else NUM_BTYPE.
    eBType FindRunning(eBehaviourCore kind, eBType among) const;
    void PopTop(eBType type);
    void PauseTop(eBType type);
    void RunTops(void (BehaveBase::*step)());
    void ReadDefaultBehaviour(std::string_view propertyName, eBType type);
    bool IsOwnerAlive() const;

    bool _shouldUpdate = false;
    eAllegiance _allegiance = eAllegiance::NEUTRAL;

    /// From Initialise until Kill.
    bool _hasStacks = false;
    std::array<Stack, ALL_STACKS.size()> _behaviour;
    std::array<eBehaviourCore, ALL_STACKS.size()> _defaultBehaviours{};
    std::shared_ptr<ZcsInfo> _zcsInfo;

    std::string _knowledgeSysClassName;
    std::unique_ptr<KnowledgeSystem::KnowledgeSystemBase> _knowledgeSystem;
    int _idActorBestTarget = NO_ACTOR;
    TargetInfo _targetInfo;
    bool _hadTarget = false;

    Vec3 _ourPos{0};
    Vec3 _ourTargetPos{0};
    Vec3 _ourForward{0};
    Vec3 _homePosition{0};
    Vec3 _destinationPos{0};
    float _arrivalRange = 0;
    bool _isAtDestination = false;
};

using BrainFactory = Factory<BrainActorBase, Ref<ActorLogicBase>, Ref<DataBlueprints::DataBlueprint>>;

}  // namespace TovixActor
