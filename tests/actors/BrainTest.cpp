/*
 * Tests an actor's brain: its stacks of behaviours, the pool that lends them out, what it knows of
 * its target, and the walking and attacking that follow. The fixture spawns one actor and works on
 * its brain; a test pushes behaviours, lets frames pass, and compares the actor's orders, the
 * noted attacks or a diary of hooks. Many expectations depend on the exact number of frames run,
 * so adding or removing one can change the result.
 */
#include <set>

#include "actors/behaviours/BehaveAttackMeleeCore.h"
#include "actors/behaviours/BehaveMoveToPosition.h"
#include "actors/behaviours/BehavePool.h"
#include "actors/behaviours/BehaveReturnHome.h"
#include "tests/actors/ActorsTest.h"

namespace {
using enum eBehaviourCore;
using enum eBType;
using TovixActor::BehaveMoveToPosition;
using TovixActor::BehaveReturnHome;

/// Notes its hooks in the test's diary.
struct DiaryBehaviour final : TovixActor::BehaveBase {
    DiaryBehaviour(std::string name, eBehaviourCore kind, std::vector<std::string>& diary)
        : name(std::move(name)), kind(kind), diary(diary) {}
    std::string name;
    eBehaviourCore kind;
    // Refers to the fixture's own vector, so no hook may run once that is gone.
    std::vector<std::string>& diary;

    eBehaviourCore _pBehaviourType() const override { return kind; }
    void OnUpdate() override { diary.push_back(name + " runs"); }
    void OnPause() override { diary.push_back(name + " pauses"); }
    void OnUnPause() override { diary.push_back(name + " resumes"); }
    void OnShutdown() override { diary.push_back(name + " ends"); }
};

// The base has no attacks by itself; with two, the brain is asked for the numbers 1 and 2.
struct TwoPunches final : TovixActor::BehaveAttackMeleeCore {
    TwoPunches() { _numMeleeAttacks = 2; }
};

class BrainTest : public ActorsTest {
protected:
    // Shutting down calls the OnShutdown hooks, which write to the diary, so it has to happen
    // while the members still exist.
    ~BrainTest() override { brain.ShutDown(); }

    template <class T = TovixActor::BehaveBase>
    T& Push(eBehaviourCore kind, eBType type = MOVE) {
        // Throws if the behaviour is of another class. A refused push returns nothing to
        // dereference, so this is only for pushes that must succeed.
        return dynamic_cast<T&>(*brain.PushBehaviour(kind, type));
    }
    void PushNoting(const char* name, eBehaviourCore kind, eBType type, bool replace = false) {
        brain.PushBehaviour(std::make_shared<DiaryBehaviour>(name, kind, diary), type, replace);
    }
    // Empties the diary as it returns it, so each check sees only what happened since the one
    // before.
    std::vector<std::string> Diary() { return std::exchange(diary, {}); }
    // The offset counts from where the actor stands now, not from START. Earlier enemies stay in
    // the scene and merely stop being the target.
    TestActor& Target(Vec3 offset) {
        TestActor& enemy = Enemy(actor._pPosition() + offset);
        brain._pIdActorBestTarget(enemy.Id());
        return enemy;
    }
    float Distance() const { return brain._pTargetInfo()._distToTarget; }

    static constexpr Vec3 START{1, 0, 1};
    std::vector<std::string> diary;
    // Must stay ahead of brain, which is initialised from it.
    TestActor& actor = Spawn(START);
    TestBrain& brain = *actor._pBrain().As<TestBrain>();
};
}  // namespace

TEST_F(BrainTest, OnlyTheTopsRunAndTheOthersWait) {
    PushNoting("root", ATTACK_MELEE_CORE, ROOT);
    PushNoting("low", RETURN_HOME, MOVE);
    PushNoting("high", MOVE_TO_TARGET, MOVE);
    Frames();
    // The pause was written by the push of "high", before any frame ran. In the frame itself only
    // the top of each stack runs, MOVE ahead of ROOT.
    EXPECT_THAT(Diary(), ElementsAre("low pauses", "high runs", "root runs"));

    // A pop that names a behaviour below the top does nothing: "low" is still there to resume in
    // the next step.
    brain.PopBehaviour(RETURN_HOME, MOVE);
    EXPECT_THAT(Diary(), ElementsAre());
    PushNoting("other", MOVE_WITHIN_RANGE, MOVE, true);
    // Replacing ends the top first, which briefly uncovers "low", and the newcomer then pauses it
    // again.
    EXPECT_THAT(Diary(), ElementsAre("high ends", "low resumes", "low pauses"));

    // Its kind already stands under ROOT, and pushing this object under MISC ends the older one.
    // In the next test, a request by kind is refused instead while that kind stands under MISC.
    PushNoting("new root", ATTACK_MELEE_CORE, MISC);
    EXPECT_THAT(Diary(), ElementsAre("root ends"));
    // Pushing NONE clears the whole stack from the bottom up and returns null.
    EXPECT_FALSE(brain.PushBehaviour(NONE, MOVE));
    EXPECT_THAT(Diary(), ElementsAre("low ends", "other ends"));
}

TEST_F(BrainTest, APushThatFailsLeavesTheStackAsItWas) {
    PushNoting("top", RETURN_HOME, MOVE);
    Push(MOVE_TO_TARGET, MISC);

    // Asks for a replacement, yet "top" must survive: the refusal has to come before anything is
    // ended.
    EXPECT_FALSE(brain.PushBehaviour(MOVE_TO_TARGET, MOVE, true));
    TakeLog(Log::Level::INFO,
            {"BrainActorBase - PushBehaviour - Behaviour not added because we already have one of that "
             "kind running. Behaviour Requested: 5, Type Requested: MOVE, Type Already Running: MISC"});
    EXPECT_FALSE(brain.PushBehaviour(NO_CHANGE, MOVE, true));
    EXPECT_FALSE(brain.PushBehaviour(MOVE_WITHIN_RANGE, NUM_BTYPE));
    EXPECT_EQ(log.Count(Log::Level::ERROR, "unknown Behaviour type: 2"), 1);
    EXPECT_EQ(log.Count(Log::Level::WARNING, "SETUP ISSUE behave failed to be created"), 1);
    EXPECT_EQ(log.Count(Log::Level::WARNING, "nothing will be done. behaviour: 4"), 1);
    log.Clear();
    Frames();
    // No pause, resume or end was noted either, so none of the failed pushes touched "top" even
    // for a moment.
    EXPECT_THAT(Diary(), ElementsAre("top runs"));
}

TEST_F(BrainTest, RevertsToTheDefaultsOfItsBlueprint) {
    TovixActor::BrainActorBase& hunter = Spawn({}, {}, "Hunter").Brain();
    hunter.PushBehaviour(RETURN_HOME, MOVE);
    hunter.PushBehaviour(MOVE_TO_TARGET, MOVE);
    hunter.PushBehaviour(MOVE_TO_POSIITON, MISC);
    // NUM_BTYPE stands for all types here, while a push to it fails. MOVE already has its default
    // on top and keeps its three entries; MISC has no default and is emptied.
    hunter.RevertToDefaultBehaviours(NUM_BTYPE);
    EXPECT_EQ(hunter.GetBehaviourStackSizeOfType(MOVE), 3) << "its top is the default";
    EXPECT_EQ(hunter.GetBehaviourStackSizeOfType(MISC), 0);

    // Uncovers RETURN_HOME, so the top is no longer the default and USE_DEFAULT has something to
    // do: the two entries left give way to a single default.
    hunter.PopBehaviour(MOVE_TO_TARGET, NUM_BTYPE);
    hunter.PushBehaviour(USE_DEFAULT, MOVE);
    EXPECT_EQ(hunter.GetBehaviourStackSizeOfType(MOVE), 1);
    EXPECT_EQ(hunter.GetCurrentBehaviourIdFromType(MOVE), MOVE_TO_TARGET);
}

TEST_F(BrainTest, ThePoolLendsEachBehaviourToOneBrainAtATime) {
    TestActor& other = Spawn({});
    // The two are initialised from left to right, so the ids follow the order of borrowing.
    const auto first = brain.PushBehaviour(RETURN_HOME, MOVE), second = other.Brain().PushBehaviour(RETURN_HOME, MOVE);
    EXPECT_EQ(second->_pIdBehave(), first->_pIdBehave() + 1);
    second->Finish();
    first->Finish();
    EXPECT_FALSE(first->_pHasOwner());
    // Both are back in the pool, and the next borrower gets one of these objects instead of a new
    // one.
    EXPECT_EQ(other.Brain().PushBehaviour(RETURN_HOME, MOVE), first);

    // Now both are lent again and the pool has none of this kind to spare, until initialising the
    // other actor returns the one it holds.
    brain.PushBehaviour(second, MOVE);
    EXPECT_FALSE(TovixActor::BehavePool::_pInstance().FindExistingBehaviour(RETURN_HOME));
    other.InitialiseActor();
    EXPECT_TRUE(TovixActor::BehavePool::_pInstance().FindExistingBehaviour(RETURN_HOME));
}

TEST_F(BrainTest, KnowsItsTargetUntilThatDies) {
    // Time passes before there is a target, so the 1 s measured below cannot be the brain's own
    // age.
    Seconds(2);
    TestActor& enemy = Target({0, 3, 4});
    Seconds(1);
    const TovixActor::TargetInfo info = brain._pTargetInfo();
    // An offset of (0, 3, 4) has the length 5 and the direction (0, 0.6, 0.8); the flat direction
    // drops the height and is scaled back to length 1.
    EXPECT_FLOAT_EQ(info._distToTarget, 5);
    EXPECT_THAT(info._dirToTarget, IsAt(Vec3(0, 0.6f, 0.8f)));
    EXPECT_THAT(info._dirToTargetFlat, IsAt(FORWARD));
    EXPECT_NEAR(brain._pTimeSinceTargetAssigned(), 1, 0.01);

    TestActor& next = Target({2, 0, 0});
    EXPECT_FLOAT_EQ(Distance(), 2) << "a change counts at once";
    next.Hit(10);
    Frames();
    EXPECT_EQ(brain._pIdActorBestTarget(), NO_ACTOR);

    brain._pIdActorBestTarget(enemy.Id());
    Frames();
    // Destroyed outright instead of killed by a hit; the brain must let go of an id that no longer
    // has an actor.
    ActorDataBase::DestroyActor(enemy.Id());
    Frames(2);
    EXPECT_FALSE(brain._pHasTarget());
}

TEST_F(BrainTest, WithoutAnArrivalRangeOnlyAnOrderReportsArrival) {
    // A second brain for the same actor, which the test drives by hand; it takes no behaviours
    // until Initialise has run.
    TovixActor::BrainActorBase plain(actor, {});
    EXPECT_FALSE(plain.PushBehaviour(RETURN_HOME, MOVE)) << "before Initialise";
    plain.Initialise();
    plain.FixedUpdate();
    // The actor already stands at START, so the order counts as fulfilled at once. The report
    // lasts only until the next Update.
    plain.IssueMoveOrder(START, 1);
    EXPECT_TRUE(plain._pIsAtCurrentDestination());
    plain.Update();
    EXPECT_FALSE(plain._pIsAtCurrentDestination());

    // Walks without an order from this brain, which still turns the actor the way it moves.
    actor.destination = START + RIGHT;
    Frames();
    plain.Update();
    EXPECT_THAT(actor._pForward(), IsAt(RIGHT));
}

TEST_F(BrainTest, FollowsItsTargetFromHalfAMetreOn) {
    actor.speed = 0.5f;
    Push(MOVE_TO_TARGET);
    // Nearer than half a metre, so no order follows; at 0.6 the actor sets off.
    TestActor& enemy = Target({0.4f, 0, 0});
    Seconds(1);
    EXPECT_THAT(actor.orders, ElementsAre());
    enemy.PutAt(START + RIGHT * 0.6f);
    Seconds(1);
    EXPECT_NEAR(Distance(), 0.325f, 0.01);

    enemy.PutAt({9, 0, 1});
    Frames(3);
    // Only 0.9 from the place last ordered, so that order stands. At (9, 0, 2) the gap reaches 1
    // and a new one is given.
    enemy.PutAt({9, 0, 1.9f});
    Frames(3);
    EXPECT_EQ(actor.destination, Vec3(9, 0, 1));
    enemy.PutAt({9, 0, 2});
    Frames(3);
    EXPECT_EQ(actor.destination, Vec3(9, 0, 2));

    actor.speed = 0;
    actor.orders.clear();
    // Long enough for tries at about 1.5 s and 3 s, but not for a third at 4.5 s.
    Seconds(3.2f);
    EXPECT_EQ(actor.orders.size(), 2u) << "stuck, it tries again every 1.5 s";
}

TEST_F(BrainTest, KeepsWithinABandOfDistances) {
    Push(MOVE_WITHIN_RANGE);
    // 25 lies within the band, so the actor stays. From 35 and from 5 it walks until just past 20,
    // about 15 units, which takes 3 s at speed 5 and so fits into the 4 s.
    for (const auto& [from, to] : {std::pair(25.0f, 25.0f), {35, 19.95f}, {5, 20.05f}}) {
        Target(RIGHT * from);
        Seconds(4);
        EXPECT_NEAR(Distance(), to, 0.06) << from;
    }
}

TEST_F(BrainTest, ANeutralActorNeitherFollowsNorShoots) {
    brain._pAllegiance(eAllegiance::NEUTRAL);
    Push(MOVE_TO_TARGET);
    // Goes under MISC because under MOVE it would pause the behaviour above, and only one of the
    // two would be tested.
    Push(MOVE_WITHIN_RANGE, MISC);
    Push(ATTACK_RANGED_CORE, ATTACK);
    // At 5 units both movement behaviours would normally act, one to approach and the other to
    // back off.
    Target(FORWARD * 5.0f);
    Seconds(1);
    EXPECT_TRUE(actor.orders.empty() && brain.attacks.empty());
}

TEST_F(BrainTest, WalksToAPositionThroughAStallAndAPause) {
    constexpr Vec3 GOAL{11, 0, 1};
    auto& walk = Push<BehaveMoveToPosition>(MOVE_TO_POSIITON);
    // Without a goal the behaviour gives no order, as the list below shows by holding only the two
    // for GOAL.
    Seconds(1);
    walk._pMoveToPos(GOAL);
    Frames(5);
    // Imitates a stall: the actor stops although it has not arrived, and the behaviour must repeat
    // its order.
    actor.destination = actor._pPosition();
    Frames(5);
    EXPECT_THAT(actor.orders, ElementsAre(GOAL, GOAL));

    PushNoting("pause", RETURN_HOME, MOVE);
    Frames(2);
    // The paused walk has stopped the actor; it goes on to GOAL once it is uncovered again.
    EXPECT_FALSE(actor._pIsMoving());
    brain.PopBehaviour(RETURN_HOME, MOVE);
    // The walk removes itself on arrival, which leaves the MOVE stack empty.
    EXPECT_TRUE(Until([&] { return !brain._pMoveBehaviour(); }));
    EXPECT_THAT(actor._pPosition(), IsAt(GOAL));
}

TEST_F(BrainTest, AWalkIsGivenUpOnlyForWhatThisBorrowerAsked) {
    Push<BehaveMoveToPosition>(MOVE_TO_POSIITON)._pFiniahOnDamage(true);
    // A frame without damage shows that setting the flag does not end the walk by itself.
    Frames();
    EXPECT_TRUE(brain._pMoveBehaviour());
    actor.Hit(1);
    Frames();
    EXPECT_FALSE(brain._pMoveBehaviour());

    Push<BehaveMoveToPosition>(MOVE_TO_POSIITON)._pFiniahOnThreat(true);
    Target(RIGHT);
    Frames();
    EXPECT_FALSE(brain._pMoveBehaviour());

    // Gives the behaviour a goal and returns it at once. The next borrower sets nothing, so
    // neither this goal nor the earlier flags may still apply, although there is a hit and the
    // target was not taken away.
    Push<BehaveMoveToPosition>(MOVE_TO_POSIITON)._pMoveToPos({50, 0, 0});
    brain.RemoveBehaviour(MOVE);
    Push(MOVE_TO_POSIITON);
    actor.Hit(1);
    Frames(5);
    EXPECT_TRUE(brain._pMoveBehaviour());
    EXPECT_THAT(actor.orders, ElementsAre());
}

TEST_F(BrainTest, AtHomeItIsTakenOutOrMovesAsByDefault) {
    // A Ref turns false once its actor is destroyed, which is what the wait below relies on.
    const Ref<TestActor> leaver = Spawn({5, 0, 0});
    dynamic_cast<BehaveReturnHome&>(*leaver->Brain().PushBehaviour(RETURN_HOME, MOVE))._pDestroyOnArrival(true);
    Seconds(2);
    EXPECT_THAT(leaver->orders, ElementsAre()) << "it has no home yet";
    leaver->Brain()._pHomePosition(START);
    EXPECT_TRUE(Until([&] { return !leaver; }));

    const Ref<TestActor> hunter = Spawn({5, 0, 0}, {}, "Hunter");
    hunter->Brain()._pHomePosition(START);
    hunter->Brain().PushBehaviour(RETURN_HOME, MOVE, true);
    Seconds(2);
    // Destruction on arrival was asked for by the previous borrower only. An assertion, because
    // the lines below would use a missing actor.
    ASSERT_TRUE(hunter) << "it borrowed the same behaviour";
    EXPECT_THAT(hunter->_pPosition(), IsAt(START));
    EXPECT_EQ(hunter->Brain().GetCurrentBehaviourIdFromType(MOVE), MOVE_TO_TARGET);
}

TEST_F(BrainTest, ShootsOnceItFacesItsTargetUnlessItIsAPlayer) {
    Push(ATTACK_RANGED_CORE, ATTACK);
    Target(RIGHT * 50.0f);
    actor._pIsPlayer(true);
    // Three frames are as many as the non-player below needs to have attacked twice, yet none is
    // noted for a player.
    Frames(3);
    actor._pIsPlayer(false);
    Frames();
    EXPECT_THAT(brain.attacks, ElementsAre());
    // The first frame after the change brought no attack; each of these two brings one, both with
    // the number 1.
    Frames(2);
    EXPECT_THAT(brain.attacks, ElementsAre(1, 1));
}

TEST_F(BrainTest, PunchesWithinReachAndSeldomWhileWalking) {
    TestActor& enemy = Target(RIGHT * 4.0f);
    Push(ATTACK_MELEE_CORE, ATTACK);
    Frames(5);
    // With no attacks to make, the behaviour does not even turn the actor towards its target on
    // the right.
    EXPECT_THAT(actor._pForward(), IsAt(FORWARD)) << "it has no attacks";

    brain.PushBehaviour(std::make_shared<TwoPunches>(), ATTACK);
    Seconds(1);
    // The set drops repeats, so this checks that both attacks occur, not how often or in what
    // order.
    EXPECT_THAT(std::set(brain.attacks.begin(), brain.attacks.end()), ElementsAre(1, 2));

    brain.attacks.clear();
    // With an order but no speed, the actor counts as walking yet keeps its distance, so only the
    // rate of punches changes.
    actor.speed = 0;
    brain.IssueMoveOrder({50, 0, 0}, 1);
    Seconds(7);
    EXPECT_EQ(brain.attacks.size(), 2u);
    enemy.PutAt(START + RIGHT * 5.1f);
    Seconds(7);
    // The total is still 2: at a distance of 5.1, unlike 4, another 7 s add no punch.
    EXPECT_EQ(brain.attacks.size(), 2u);
}
