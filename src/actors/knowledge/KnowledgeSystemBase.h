#pragma once

#include <deque>
#include <vector>

#include "actors/knowledge/Knowledge.h"
#include "platform/base/PerRun.h"
#include "platform/object/Factory.h"
#include "platform/object/Ref.h"

namespace TovixActor {
class ActorLogicBase;
class BrainActorBase;
}  // namespace TovixActor

namespace KnowledgeSystem {

/// The enemies that one actor knows of, the most threatening first. It looks for new ones now and then, forgets what is
/// no enemy any more, and gives the brain its target.
///
/// Records are used again for other enemies: do not keep one beyond the frame.
class KnowledgeSystemBase : public Referable {
public:
    using Actor = TovixActor::ActorLogicBase;

    static constexpr char DEBUG_LOG_PREFIX[] = "KnowledgeSystemBase - ";
    static constexpr float DEBUG_SPHERE_RADIUS = 0.25f;
    static constexpr float INFINITE = -1;
    static constexpr int MEM_POOL_SIZE_INITIAL = 10;
    static constexpr float ITERATION_TIME_FIND_KNOWLEDGE = 1.5f;
    static constexpr float ITERATION_TIME_UPDATE_KNOWLEDGE = 0.65f;
    static constexpr float RANGE_SIGHT_DEFAULT = INFINITE;
    static constexpr float TIME_MEMORY_DEFAULT = INFINITE;
    static constexpr float SCORE_START_DEFAULT = 300;
    static constexpr float SCORE_MULTIPLIER_HEIGHT_DEFAULT = 1.2f;
    static constexpr float SCORE_BONUS_TOUCH = 15;

    virtual void Initialise(Ref<Actor> actorOwner, Ref<TovixActor::BrainActorBase> brainOwner);
    virtual void Update();
    virtual void ClearAllKnowledge();
    /// For good.
    virtual void Shutdown();

    bool _pHasKnowledge() const { return !_knowledge.empty(); }
    const std::vector<Knowledge*>& _pKnowledgeList() const { return _knowledge; }
    Knowledge* GetKnowledgeFromTargetId(int idActorTarget) const;
    bool GetExistingKnowledge(int idActorTarget, Knowledge*& knowledge) const;

    static int GetNewKnowledgeId() { return (*_nextKnowledgeId)++; }
    /// A free record, to be filled and then added.
    void GetOrCreateNewKnowledge(Knowledge*& knowledge);
    void AddKnowledge(Knowledge& knowledge);
    void RemoveKnowledge(int index);
    void RemoveKnowledge(Knowledge& knowledge);

    virtual float _pScoreStarting() const { return SCORE_START_DEFAULT; }
    virtual float _pScoreMultiplierHeight() const { return SCORE_MULTIPLIER_HEIGHT_DEFAULT; }
    /// Works out its threat.
    virtual void ScoreKnowledge(Knowledge& knowledge);

protected:
    /// False forgets the enemy.
    virtual bool ValidateKnowledgeProject(const Knowledge& knowledge) = 0;
    virtual void FindNewKnowledge();
    virtual void UpdateExistingKnowledge();
    virtual void IssueBestThreat();

    float _sightRangeSqrd = RANGE_SIGHT_DEFAULT;
    /// Seconds for which an enemy that is no longer seen stays known.
    float _memoryTime = TIME_MEMORY_DEFAULT;
    float _timeUpdateKnowledgePeriod = ITERATION_TIME_UPDATE_KNOWLEDGE;
    float _timeFindKnowledgePeriod = ITERATION_TIME_FIND_KNOWLEDGE;
    Ref<Actor> _actorOwner;
    Ref<TovixActor::BrainActorBase> _brainOwner;

private:
    bool HasOwners() const { return _actorOwner && _brainOwner; }
    void MakeFreeRecord();
    bool IsEnemySide(eAllegiance side) const;
    bool CanSee(const Actor& actor) const;
    void Notice(const Actor& actor);
    bool IsStillValid(const Knowledge& knowledge, const Actor* actor);
    /// False when the enemy is a decoy and out of its range now.
    bool Refresh(Knowledge& knowledge, const Actor& actor);
    void Locate(Knowledge& knowledge, const Actor& actor) const;

    static inline PerRun<int> _nextKnowledgeId;

    float _timerUpdateKnowledge = 0;
    float _timerFindKnowledge = 0;
    /// Each of these is on one of the two lists.
    std::deque<Knowledge> _records;
    std::vector<Knowledge*> _knowledge;
    std::vector<Knowledge*> _knowledgeUnused;
};

using KnowledgeFactory = Factory<KnowledgeSystemBase>;

}  // namespace KnowledgeSystem
