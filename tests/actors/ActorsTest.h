/*
 * Test doubles and a fixture that let actor tests run the app in fixed steps. Spawn builds a
 * TestActor from a blueprint; destinations from its brain arrive through OnBrainGivenDestination,
 * and OnUpdate walks the actor there, so a test can compare both the orders and the resulting
 * position. The fixture fails a test that leaves a problem in the log, so a test that provokes one
 * must take or clear the lines before it ends.
 */
#pragma once

#include <gmock/gmock.h>

#include <memory>
#include <string>
#include <vector>

#include "actors/behaviours/BehaveBase.h"
#include "actors/blueprints/BlueprintManager.h"
#include "actors/brain/BrainProject.h"
#include "actors/moves/MoveProject.h"
#include "actors/parts/ActorDataBase.h"
#include "actors/parts/ActorLogicProject.h"
#include "actors/parts/ActorVisualProject.h"
#include "platform/base/Log.h"
#include "platform/frame/App.h"
#include "platform/frame/Clock.h"
#include "platform/scene/Resources.h"

using DataBlueprints::BlueprintManager;
using testing::ElementsAre;
using TovixActor::ActorDataBase;
using TovixActor::eBehaviourCore;
using TovixActor::eBType;
using TovixActor::NO_ACTOR;

/// Walks straight to where it is sent, and notes where that was.
class TestActor final : public TovixActor::ActorLogicProject {
public:
    float speed = 5;
    Vec3 destination{0};
    /// Without those that only tell it to stop.
    std::vector<Vec3> orders;

    int Id() const { return _pIdActor(); }
    TovixActor::BrainActorBase& Brain() const { return *_pBrain(); }
    void Hit(float amount, bool quiet = false) { TakeDamage(amount, _pPosition(), UP, NO_ACTOR, quiet, 0); }
    // Moves the destination along with the body; with the old one left in place, the next OnUpdate
    // would walk the actor back towards it.
    void PutAt(Vec3 position) { _pPosition(destination = position); }

    bool _pIsTargetable() const override { return true; }
    bool OnBrainGivenDestination(Vec3 position, float) override {
        // An order to the very spot where the actor stands is a stop: it still replaces the
        // destination below, but is not noted.
        if (position != _pPosition()) orders.push_back(position);
        destination = position;
        return true;
    }
    void OnUpdate() override {
        ActorLogicProject::OnUpdate();
        // At a speed of 0 the actor stays put while orders still arrive, which is how tests
        // imitate one that is stuck.
        _pPosition(MoveTowards(_pPosition(), destination, speed * Clock::Delta()));
    }

    FIELDS(ActorLogicProject)
};

class TestVisual final : public TovixActor::ActorVisualProject {
public:
    int hits = 0;
    void TakeDamage(float, Vec3, Vec3, int, int) override { ++hits; }

    FIELDS(ActorVisualProject)
};

class TestBrain final : public TovixActor::BrainProject {
public:
    using BrainProject::BrainProject;
    /// Those that stood at the end of an update.
    std::vector<int> attacks;

    void UpdateAttacks() override {
        // Read before the base version runs, so the request is noted as it stood on entry. One
        // that stands through several updates is noted once for each.
        if (_pAttackRequested()) attacks.push_back(_attackRequested);
        BrainProject::UpdateAttacks();
    }
};

/// Completes, starts and gives way when the test says so.
struct TestMove final : TovixActor::MoveProject {
    TestMove(TovixActor::MovementSystemProject& system, unsigned hash) : MoveProject(system), hash(hash) {}
    unsigned hash;
    int priority = 0;
    bool isComplete = false, canAbort = false, wantsToStart = false, refuses = false;
    TovixActor::Arguments startedWith;

    void InitialiseData() override { priority = MOVE_PRIORITY_FLINCH; }
    unsigned _pHashId() const override { return hash; }
    int _pPriority() const override { return priority; }
    bool _pHasCompleted() const override { return isComplete; }
    bool _pCanAbort() const override { return canAbort; }
    bool _pIsAnAttack() const override { return true; }
    // The flag can only add a reason to start; while it is false, the base decides.
    bool ShouldStart() const override { return wantsToStart || MoveProject::ShouldStart(); }
    bool Start(const TovixActor::Arguments& parameters) override {
        // Kept even when the start is refused, so a test can see what was passed in either case.
        startedWith = parameters;
        return !refuses && MoveProject::Start(parameters);
    }
};

/// Four chains of one move each, with the hashes 0 to 3, and one without a move.
struct TestMoves final : TovixActor::MovementSystemProject {
    static constexpr unsigned HOLLOW_CHAIN = 9;
    explicit TestMoves(TovixActor::ActorVisualBase& owner) : MovementSystemProject(owner) {}
    std::vector<TestMove*> moves;

    void SetUpMoveChains() override {
        // The hash doubles as the index into moves, so the moves must be added in ascending order
        // for GetMovePriority to find the right one.
        for (unsigned hash = 0; hash < 4; ++hash)
            SetMoveChain(hash, moves.emplace_back(&MakeMove<TestMove>(*this, hash)));
        SetMoveChain(HOLLOW_CHAIN, nullptr);
    }
    // Throws for HOLLOW_CHAIN, because 9 lies beyond the four entries of moves.
    int GetMovePriority(unsigned hash) const override { return moves.at(hash)->priority; }
};

class ActorsTest : public testing::Test {
protected:
    ActorsTest() { Resources::AddFolder("tests/actors/data"); }
    // Runs after the destructors of derived fixtures and before log and app are destroyed, so
    // problems logged during a derived fixture's shutdown count too.
    ~ActorsTest() override { EXPECT_EQ(log.Problems(), ""); }

    static TestActor& Spawn(Vec3 at, eAllegiance side = eAllegiance::PLAYER, std::string_view blueprint = "Actor") {
        TestActor& actor =
            *ActorDataBase::CreateActor("test-actor", at, BlueprintManager::GetBlueprint(blueprint)).As<TestActor>();
        // A new TestActor has the origin as its destination and would set off for it at once.
        actor.destination = at;
        if (actor._pBrain()) actor.Brain()._pAllegiance(side);
        return actor;
    }
    static TestActor& Enemy(Vec3 at) { return Spawn(at, eAllegiance::ENEMY); }

    /// Each with exactly one fixed step.
    void Frames(int count = 1) {
        for (int i = 0; i < count; ++i) app.Frame(Clock::FIXED_STEP);
    }
    // Rounds to the nearest frame, so that a quotient such as 49.9999 does not lose one.
    void Seconds(float seconds) { Frames(static_cast<int>(std::lround(seconds / Clock::FIXED_STEP))); }
    bool Until(const std::function<bool()>& condition) { return app.RunUntil(condition, 20, Clock::FIXED_STEP); }

    /// The lines were written since the log was last taken, and no other problem was.
    void TakeLog(Log::Level level, const std::vector<std::string>& texts) {
        std::vector<std::string> written;
        for (const Log::Line& line : log.Lines()) {
            // Asked for ERROR, this keeps errors and warnings but drops INFO lines; asked for
            // INFO, it keeps them all.
            if (line.level == level || line.level != Log::Level::INFO) written.push_back(line.text);
        }
        EXPECT_EQ(written, texts);
        // The comparison above ignores levels, so a warning with an expected text would pass it;
        // this count does not let it through.
        EXPECT_EQ(log.Count(level), std::ssize(texts));
        log.Clear();
    }

    // Declared before app, so it is built first and destroyed last.
    LogCapture log;
    App app;
};

MATCHER_P(IsAt, place, "") { return glm::distance(arg, place) < 0.11f; }
