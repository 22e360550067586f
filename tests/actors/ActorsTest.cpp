#include "tests/actors/ActorsTest.h"

#include "actors/parts/ActorMessagesBase.h"
#include "core/helpers/InvalidValues.h"
#include "platform/animation/Animator.h"
#include "platform/input/Screen.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/object/Registration.h"
#include "platform/world/Camera.h"

REGISTER(TestActor)
REGISTER(TestVisual)
REGISTER_IN(TovixActor::BrainFactory, TestBrain)
REGISTER_IN(TovixActor::MovementSystemFactory, TestMoves)

TEST_F(ActorsTest, WakesInItsPlaceWithWhatItsBlueprintSays) {
    const auto actor = ActorDataBase::CreateActor("test-actor", {1, 2, 3}, FromEuler({0, 90, 0}),
                                                  BlueprintManager::GetBlueprint("Hunter"));
    EXPECT_EQ(actor->_pHealth(), 10);
    EXPECT_THAT(actor->_pForward(), IsAt(RIGHT));
    EXPECT_EQ(actor->_pBrain()->_pDestinationPos(), Vec3(1, 2, 3));
    EXPECT_EQ(actor->_pBrain()->GetCurrentBehaviourIdFromType(eBType::MOVE), eBehaviourCore::MOVE_TO_TARGET);
    EXPECT_TRUE(actor->_pMovementSystem()->_pHasAnimatorValid());

    EXPECT_FALSE(actor->Get<TestVisual>()->_pIsAlive());
    Frames();
    EXPECT_TRUE(actor->Get<TestVisual>()->_pIsAlive());
    EXPECT_TRUE(actor->Get<TestVisual>()->_pIsInUse());
}

TEST_F(ActorsTest, WhatIsNoActorLeavesNothingBehind) {
    for (const char* name : {"", "missing", "remains"}) EXPECT_FALSE(ActorDataBase::CreateActor(name, Vec3(0))) << name;
    EXPECT_FALSE(ObjectRegistry::FindObject("Remains"));
}

TEST_F(ActorsTest, IdsAreNeverUsedAgain) {
    Ref<TovixActor::ActorLogicBase> found;
    EXPECT_FALSE(ActorDataBase::FindActor(0, found));
    Spawn({});
    const Ref<TestActor> second = Spawn({});
    EXPECT_THAT(ActorDataBase::_pActorIds(), ElementsAre(0, 1));
    ActorDataBase::DestroyActor(1);
    Frames();
    EXPECT_FALSE(second);
    EXPECT_THAT(ActorDataBase::_pActorIds(), ElementsAre(0));
    const Ref<TestActor> third = Spawn({});
    EXPECT_TRUE(ActorDataBase::FindActor(2, found));
    EXPECT_EQ(found.As<TestActor>(), third);
}

TEST_F(ActorsTest, ClassesThatAreNotThereAreToldAndDoneWithout) {
    EXPECT_FALSE(Spawn({}, {}, "NoBrainClass")._pBrain());
    TakeLog(Log::Level::INFO,
            {"ActorLogicBase - CreateBrainForActorTypeClass - Brain BP found but no class name defined "
             "in it, this actor will have no brain. Brain BP name:Orphan"});

    TestActor& actor = Spawn({}, {}, "UnknownClasses");
    actor._pActorMessages()->RequestMove(0, true, true);
    Frames();
    EXPECT_EQ(actor._pAllegiance(), eAllegiance::NEUTRAL);
    TakeLog(Log::Level::WARNING,
            {"ActorLogicBase - CreateBrainForActorTypeClass - brain class type can not be found: Genius",
             "ActorVisualBase - CreateMovementSystemForActorTypeClass - move sys class type can not be found: Dance"});

    EXPECT_FALSE(Spawn({}, {}, "Confused").Brain()._pKnowledgeSys());
    TakeLog(Log::Level::WARNING,
            {"BrainActorBase - GetBehaviourEnumFromNameString - enum entry not found: USE_DEFAULT",
             "BrainActorBase - CreateAndInitialiseKnowledge - knowledge sys class type can not be found: Oracle"});
}

TEST_F(ActorsTest, DiesAtNoHealthAndComesBackWhenSwitchedOn) {
    TestActor& actor = Spawn({1, 0, 0}, {}, "Hunter");
    actor._pActorMessages()->RequestMove(0, false, false);
    actor.Hit(4);
    EXPECT_FLOAT_EQ(actor._pHealthNormalised(), 0.6f);
    EXPECT_TRUE(actor._pIsAttacking());

    actor.Hit(6);
    actor.Hit(1);
    EXPECT_TRUE(actor._pIsDead());
    EXPECT_EQ(actor.Get<TestVisual>()->hits, 2);
    EXPECT_FALSE(actor._pIsAttacking());
    EXPECT_FALSE(actor.Brain()._pMoveBehaviour());
    EXPECT_EQ(ObjectRegistry::FindObject("Remains")->Position(), Vec3(1, 0, 0));
    SceneObject::Destroy(*ObjectRegistry::FindObject("Remains"));

    actor.Object().SetActive(false);
    actor.Object().SetActive(true);
    EXPECT_EQ(actor._pHealth(), 10);
    EXPECT_TRUE(actor.Brain()._pMoveBehaviour());
    actor.Hit(99, true);
    EXPECT_EQ(actor._pHealth(), 0);
    EXPECT_FALSE(actor.Brain()._pMoveBehaviour());
    EXPECT_FALSE(ObjectRegistry::FindObject("Remains"));
}

TEST_F(ActorsTest, WithoutAMaximumOfHealthItCannotBeHurt) {
    TestActor& actor = Spawn({}, {}, "Orphan");
    actor.Hit(99);
    EXPECT_TRUE(actor._pIsAlive());
    EXPECT_EQ(actor.Get<TestVisual>()->hits, 1);
}

TEST_F(ActorsTest, ALogicPartGetsAlongWithoutTheOthers) {
    auto& lone = SceneObject::Make("Lone").Add<TovixActor::ActorLogicBase>();
    Frames();
    lone.TakeDamage(1, {}, UP, NO_ACTOR, false, 0);
    lone.OnDeath(false, 0, NO_ACTOR);
    EXPECT_EQ(lone._pIdActor(), NO_ACTOR);
    EXPECT_TRUE(lone._pIsDead());

    TovixActor::BrainProject brain(lone, {});
    EXPECT_FALSE(brain.IssueMoveOrder(UP, 1));
    TakeLog(Log::Level::ERROR, {"BrainProject - Const - trying to create a brain with an incompatable typeclass "
                                "actor!! Class:ActorLogicBase"});
}

TEST_F(ActorsTest, VelocityIsMeasuredAndIsZeroWhileTimeIsFrozen) {
    TestActor& actor = Spawn({3, 0, 0});
    Frames();
    EXPECT_FALSE(actor._pIsMoving());
    actor.destination = {3, 0, 50};
    Frames();
    EXPECT_THAT(actor._pVelocity(), IsAt(Vec3(0, 0, 5)));
    EXPECT_THAT(actor.Get<TestVisual>()->_pDirMove(), IsAt(FORWARD));
    Clock::SetScale(0);
    Frames(2);
    EXPECT_EQ(actor._pVelocity(), Vec3(0));
    EXPECT_EQ(actor.Get<TestVisual>()->_pSpeed(), 0);
}

TEST_F(ActorsTest, ChildActorsWakeAndGoWithTheirParent) {
    const Ref<TestActor> parent = Spawn({}), child = Spawn({});
    parent->RegisterChildActor(child);
    child->Object().SetActive(false);
    parent->InitialiseActor();
    EXPECT_TRUE(child->Object().IsActive());
    parent->ReturnActor();
    EXPECT_FALSE(child->_pIsAlive());
    Frames();
    EXPECT_FALSE(parent || child);
}

TEST_F(ActorsTest, IsInViewOnlyWellInsideThePicture) {
    Screen::Set({1000, 1000});
    TestActor& actor = Spawn({0, 0, 10});
    Frames();
    EXPECT_FALSE(actor._pIsInCameraViewPart()) << "without a camera";

    const Camera& camera = SceneObject::Make("Camera").Add<Camera>();
    const std::pair<Vec3, bool> cases[] = {{{0.5f, 0.5f, 10}, true},
                                           {{0.84f, 0.16f, 10}, true},
                                           {{0.9f, 0.5f, 10}, false},
                                           {{0.5f, 0.1f, 10}, false},
                                           {{0.5f, 0.5f, -10}, false}};
    for (const auto& [place, isInView] : cases) {
        actor.PutAt(camera.FromViewport(place));
        Frames();
        EXPECT_EQ(actor._pIsInCameraViewPart(), isInView);
        EXPECT_EQ(actor._pIsInCameraViewFull(), isInView);
    }
}

class MovesTest : public ActorsTest {
protected:
    TestActor& actor = Spawn({});
    TestMoves& system = *actor._pMovementSystem().As<TestMoves>();
    const std::vector<TestMove*>& moves = system.moves;

    /// Lets the playing move complete, and answers what plays once the next could start.
    unsigned CompleteMove() {
        moves.at(system._pCurrentMoveHash())->isComplete = true;
        Frames(2);
        return system._pCurrentMoveHash();
    }
};

TEST_F(MovesTest, ARequestOnlyCutsInOnAMoveThatAllowsIt) {
    EXPECT_TRUE(system.PlayMove(0, false, false, {}));
    EXPECT_FALSE(system.PlayMove(1, true, false, {}));
    moves[0]->canAbort = true;
    EXPECT_FALSE(system.PlayMove(1, false, false, {}));
    EXPECT_TRUE(system.IsPlayingMove(0));
    EXPECT_FALSE(system._pHasQueuedMoves());

    EXPECT_TRUE(system.PlayMove(1, true, false, {}));
    EXPECT_TRUE(system.IsPlayingMove(1));
    EXPECT_TRUE(moves[0]->_pHasBeenAborted());
    EXPECT_FALSE(moves[0]->_pIsPlaying());
}

TEST_F(MovesTest, TheQueueGoesByPriorityThenByArrivalAndKeepsTheLatestParameters) {
    moves[3]->priority = TestMove::MOVE_PRIORITY_DEATH;
    system.PlayMove(0, false, false, {});
    for (const unsigned hash : {2, 1, 3}) EXPECT_TRUE(system.PlayMove(hash, true, true, {1}));
    system.PlayMove(2, true, true, {2});

    EXPECT_EQ(CompleteMove(), 3u);
    EXPECT_EQ(CompleteMove(), 2u);
    EXPECT_EQ(std::get<int>(moves[2]->startedWith.at(0)), 2);
    EXPECT_EQ(CompleteMove(), 1u);
    EXPECT_EQ(CompleteMove(), InvalidValues::INVALID_UID);
}

TEST_F(MovesTest, AChainGoesOnWithItsMostImportantFollowerUnlessAborted) {
    for (const int next : {1, 2}) moves[0]->_pMoveNext(moves[next]);
    moves[2]->priority = TestMove::MOVE_PRIORITY_SPECIAL;
    system.PlayMove(0, false, false, {});
    Frames(5);
    EXPECT_NEAR(moves[0]->_pTimeSinceStart(), 0.1f, 1e-4);
    moves[0]->isComplete = true;
    Frames();
    EXPECT_TRUE(system.IsPlayingMove(2));
    EXPECT_FALSE(moves[0]->_pIsPlaying());

    system.ForceStopAllMoves();
    system.PlayMove(0, false, false, {});
    moves[0]->canAbort = moves[1]->wantsToStart = true;
    moves[0]->Abort();
    Frames();
    EXPECT_FALSE(system._pIsPlayingAnyMove());
}

TEST_F(MovesTest, WhileNothingPlaysAMoveMayStartByItself) {
    moves[1]->wantsToStart = moves[2]->wantsToStart = true;
    Frames();
    EXPECT_TRUE(system.IsPlayingMove(1));
}

TEST_F(MovesTest, RequestsThatCannotStartLeaveNothingPlaying) {
    moves[0]->refuses = true;
    EXPECT_FALSE(system.PlayMove(0, false, false, {}));
    for (int i = 0; i < 2; ++i) EXPECT_FALSE(system.PlayMove(TestMoves::HOLLOW_CHAIN, false, false, {}));
    EXPECT_FALSE(system._pIsPlayingAnyMove());
    const std::string nameless = "MovementSystemProject - GetMoveNameFromHash - move not found, HashId: 9";
    TakeLog(Log::Level::WARNING,
            {nameless, "MovementSystemBase - StartMove - Move requested has no chain antry. Move: INVALID", nameless,
             "MovementSystemBase - StartMove - Move requested not present in dictionary. Move: INVALID"});
}

TEST_F(MovesTest, FollowsItsAnimatorThroughABlend) {
    const int wait = Animator::Id("wait"), walk = Animator::Id("walk");
    Seconds(1);
    EXPECT_TRUE(system.IsInAnimatorState(wait, 0));
    EXPECT_GT(system.GetCurrentStateNormalisedTime(0), 0);
    EXPECT_FALSE(system.IsInAnimatorState(wait, 1));
    EXPECT_EQ(system.GetCurrentStateNormalisedTime(1), 0);

    system._pAnimatorOwner()->SetBool("Walks", true);
    Frames(2);
    EXPECT_TRUE(system.IsInAnimatorState(wait, 0) && system.IsBlendingOutOfState(wait, 0));
    EXPECT_TRUE(system.IsBlendingIntoState(walk, 0) && system.IsBlendingIntoOrInAnimatorState(walk, 0));
    EXPECT_FALSE(system.IsBlendingIntoOrInAnimatorState(wait, 0));
    Seconds(1);
    EXPECT_TRUE(system.IsInAnimatorState(walk, 0));
    EXPECT_FALSE(system.IsBlendingIntoState(walk, 0));
}
