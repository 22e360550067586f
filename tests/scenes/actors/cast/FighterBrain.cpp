/*
 * Decides what a fighter does: walk its path, chase and punch a valid target, or go home when
 * there is none. Update switches between these by pushing move behaviours, which CreateBehaviour
 * supplies, while UpdateAttacks turns attack requests into the wind-up move of FighterMoves.
 */
#include "tests/scenes/actors/cast/FighterBrain.h"

#include "actors/behaviours/BehaveAttackMeleeCore.h"
#include "actors/behaviours/BehaveMoveToTarget.h"
#include "actors/blueprints/DataBlueprint.h"
#include "actors/knowledge/KnowledgeSystemBase.h"
#include "actors/parts/ActorMessagesBase.h"
#include "tests/scenes/actors/cast/Fighter.h"
#include "tests/scenes/actors/cast/FighterMoves.h"

using TovixActor::eBehaviourCore;
using TovixActor::eBType;

namespace {
/// Metres.
constexpr float REACH = 1.6f;

struct Chase final : TovixActor::BehaveMoveToTarget {
    // The chase aims for the same distance at which Punch can strike, so it ends within reach of a
    // blow.
    Chase() { _rangeToAimFor = REACH; }
};

struct Punch final : TovixActor::BehaveAttackMeleeCore {
    Punch() {
        _numMeleeAttacks = 1;
        _rangeMelee = REACH;
    }
};

class FighterKnowledge final : public KnowledgeSystem::KnowledgeSystemBase {
public:
    void Initialise(Ref<Actor> actorOwner, Ref<TovixActor::BrainActorBase> brainOwner) override {
        KnowledgeSystemBase::Initialise(actorOwner, brainOwner);
        const float range = actorOwner.As<Fighter>()->Data()._sightRange;
        // Kept squared, as the field expects: a sight range of 6 metres is stored as 36.
        _sightRangeSqrd = range * range;
    }

protected:
    bool ValidateKnowledgeProject(const KnowledgeSystem::Knowledge&) override { return true; }
};
}  // namespace

REGISTER_IN(TovixActor::BrainFactory, FighterBrain)
REGISTER_IN(KnowledgeSystem::KnowledgeFactory, FighterKnowledge)

void FighterBrain::PopulateDataFromBlurprint() {
    BrainProject::PopulateDataFromBlurprint();
    // A side that names no allegiance makes the fighter neutral.
    _pAllegiance(EnumFromText<eAllegiance>(_blueprint->GetString("Side")).value_or(eAllegiance::NEUTRAL));
}

void FighterBrain::CreateBehaviour(eBehaviourCore kind, Behaviour& behaviour) {
    if (kind == eBehaviourCore::MOVE_TO_TARGET) {
        behaviour = std::make_shared<Chase>();
    } else if (kind == eBehaviourCore::ATTACK_MELEE_CORE) {
        behaviour = std::make_shared<Punch>();
    } else {
        BrainProject::CreateBehaviour(kind, behaviour);
    }
}

void FighterBrain::Initialise() {
    BrainProject::Initialise();
    StartPath();
    // Read after StartPath, so that home is where the fighter stands once it has entered its path.
    _pHomePosition(_ownerActor->_pPosition());
}

void FighterBrain::StartPath() {
    _isPathDue = false;
    ZanderConstructorScriptEnter(_ownerActor.As<Fighter>()->Path());
}

void FighterBrain::Update() {
    BrainProject::Update();
    const eBehaviourCore moving = GetCurrentBehaviourIdFromType(eBType::MOVE);
    const bool isChasing = moving == eBehaviourCore::MOVE_TO_TARGET;
    // The two differ in two cases: a target without a chase starts one, and a chase without a
    // target sends the fighter home. While they agree, nothing is pushed, so a behaviour is not
    // restarted every frame.
    if (_pHasTargetValid() != isChasing) {
        PushBehaviour(isChasing ? eBehaviourCore::RETURN_HOME : eBehaviourCore::MOVE_TO_TARGET, eBType::MOVE, true);
        _isPathDue = true;
    } else if (moving == eBehaviourCore::NONE && _isPathDue) {
        // No move behaviour is left, so the way home is over and the path can begin again.
        StartPath();
    }
}

void FighterBrain::UpdateAttacks() {
    if (_pAttackRequested()) _ownerActor->_pActorMessages()->RequestMove(FighterMoves::WIND_UP, false, false);
    BrainProject::UpdateAttacks();
}
