#include <deque>

#include "actors/behaviours/BehavePool.h"
#include "actors/knowledge/KnowledgeSystemProject.h"
#include "platform/input/Screen.h"
#include "platform/world/Camera.h"
#include "tests/actors/ActorsTest.h"
#include "tests/scenes/actors/cast/FighterSquad.h"

namespace {
using KnowledgeSystem::Knowledge;
using KnowledgeSystem::SENSE;

struct ShortSight final : KnowledgeSystem::KnowledgeSystemProject {
    ShortSight() {
        _sightRangeSqrd = 10 * 10;
        _memoryTime = 2;
    }
};

class KnowledgeTest : public ActorsTest {
protected:
    void Scan() { Seconds(1.6f); }
    std::vector<int> Known() const {
        std::vector<int> ids;
        for (const Knowledge* record : knowledge._pKnowledgeList()) ids.push_back(record->_idActorTarget);
        return ids;
    }

    TestActor& watcher = Spawn({}, eAllegiance::PLAYER, "Watcher");
    KnowledgeSystem::KnowledgeSystemBase& knowledge = *watcher.Brain()._pKnowledgeSys();
};

struct PickySquad final : FighterSquad {
    int refused = NO_ACTOR;
    float armour = 0;

    bool CanTargetBeAddedToThisSquad(const TovixActor::ActorLogicBase& actor) const override {
        return actor._pIdActor() != refused;
    }
    void OnSquadMemberTakeDamage(int, float& amount) override { amount -= armour; }
};

class SquadTest : public ActorsTest {
protected:
    static PickySquad& MakeSquad() { return SceneObject::Make("Squad").Add<PickySquad>(); }
    TestActor& Member(Vec3 at, std::string_view blueprint = "Actor") {
        TestActor& actor = Spawn(at, eAllegiance::PLAYER, blueprint);
        squad.AddMember(actor);
        return actor;
    }
    /// For a member that knows these enemies with these threats.
    int Assign(const TestActor& member, const std::vector<std::pair<int, float>>& enemies) {
        std::deque<Knowledge> records;
        std::vector<Knowledge*> list;
        for (const auto& [id, threat] : enemies) {
            list.push_back(&records.emplace_back(id, member.Id()));
            list.back()->_idActorTarget = id;
            list.back()->_threatValue = threat;
        }
        return squad.IssueBestTargetFromCollection(list, member.Id());
    }

    PickySquad& squad = MakeSquad();
    TestActor &a = Member({1, 0, 0}), &b = Member({5, 0, 0});
    TestActor& enemy = Enemy({});
    const int e = enemy.Id(), f = Enemy({}).Id();
};
}  // namespace

TEST_F(KnowledgeTest, RanksEnemiesByDistanceAndHeightAndIgnoresTheRest) {
    Spawn(RIGHT, eAllegiance::PLAYER);
    Spawn(RIGHT, eAllegiance::NEUTRAL);
    Enemy(RIGHT).Hit(10);
    Scan();
    EXPECT_EQ(watcher.Brain()._pIdActorBestTarget(), NO_ACTOR);

    TestActor &above = Enemy({0, 20, 0}), &near = Enemy({10, 0, 0});
    Scan();
    EXPECT_THAT(Known(), ElementsAre(near.Id(), above.Id()));
    EXPECT_FLOAT_EQ(knowledge._pKnowledgeList()[0]->_threatValue, 290);
    EXPECT_FLOAT_EQ(knowledge._pKnowledgeList()[1]->_threatValue, 278.8f);
    EXPECT_EQ(watcher.Brain()._pIdActorBestTarget(), near.Id());

    near.PutAt({30, 0, 0});
    Seconds(0.7f);
    EXPECT_EQ(watcher.Brain()._pIdActorBestTarget(), above.Id());
}

TEST_F(KnowledgeTest, EqualThreatsGoBySenseThenDistanceThenAge) {
    const auto record = [](int id, float threat, SENSE sense, float distance) {
        Knowledge made(id, 0);
        std::tie(made._threatValue, made._senseType, made._distanceSqrd) = std::tie(threat, sense, distance);
        return made;
    };
    const Knowledge inOrder[] = {record(5, 2, SENSE::HEARING, 9), record(4, 1, SENSE::TOUCH, 9),
                                 record(3, 1, SENSE::VISION, 1), record(1, 1, SENSE::VISION, 4),
                                 record(2, 1, SENSE::VISION, 4)};
    for (int i = 1; i < 5; ++i) EXPECT_TRUE(inOrder[i - 1] < inOrder[i] && inOrder[i] > inOrder[i - 1]) << i;
}

TEST_F(KnowledgeTest, ForgetsWithinAFrameWhatIsNoEnemyAnyMore) {
    std::vector<TestActor*> enemies;
    for (int i = 0; i < 12; ++i) enemies.push_back(&Enemy({i + 1, 0, 0}));
    Scan();
    ActorDataBase::DestroyActor(enemies[0]->Id());
    Frames();
    enemies[1]->Hit(10);
    enemies[2]->Brain()._pAllegiance(eAllegiance::PLAYER);
    Frames();
    EXPECT_EQ(Known().size(), 9u);
    EXPECT_EQ(watcher.Brain()._pIdActorBestTarget(), enemies[3]->Id());

    const int idBefore = knowledge.GetNewKnowledgeId();
    for (int i = 0; i < 3; ++i) Enemy(UP);
    Scan();
    EXPECT_EQ(Known().size(), 12u);
    EXPECT_EQ(knowledge.GetNewKnowledgeId(), idBefore + 1) << "the records are used again";
    watcher.Hit(10);
    EXPECT_FALSE(knowledge._pHasKnowledge());
}

TEST_F(KnowledgeTest, APlayerIsOnlyNoticedOnCameraButStaysKnown) {
    Screen::Set({1000, 1000});
    TestActor& player = Enemy(RIGHT);
    player._pIsPlayer(true);
    Frames();
    knowledge.ClearAllKnowledge();
    Scan();
    EXPECT_THAT(Known(), ElementsAre());
    Camera& camera = SceneObject::Make("Camera").Add<Camera>();
    camera.SetPosition({0, 0, -10});
    Scan();
    camera.SetEnabled(false);
    Scan();
    EXPECT_THAT(Known(), ElementsAre(player.Id()));
}

TEST_F(KnowledgeTest, WhatIsOutOfSightIsRememberedForAWhile) {
    ShortSight eyes;
    eyes.Initialise(watcher, watcher.Brain());
    const auto knowsAfter = [&](int tenths) {
        for (int i = 0; i < tenths; ++i) {
            app.Frame(0.1);
            eyes.Update();
        }
        return eyes._pHasKnowledge();
    };
    TestActor& enemy = Enemy({10.1f, 0, 0});
    EXPECT_FALSE(knowsAfter(20));
    enemy.PutAt({10, 0, 0});
    EXPECT_TRUE(knowsAfter(17));
    for (int i = 0; i < 40; ++i) EXPECT_TRUE(knowsAfter(1));
    enemy.PutAt({11, 0, 0});
    EXPECT_TRUE(knowsAfter(3));
    EXPECT_FALSE(knowsAfter(18));
}

TEST_F(SquadTest, AnEnemyIsSharedOnlyWhenNoOtherIsFree) {
    EXPECT_EQ(Assign(a, {{e, 290}, {f, 280}}), e);
    EXPECT_EQ(Assign(b, {{e, 294}}), e);
    Seconds(1.4f);
    EXPECT_EQ(Assign(b, {{f, 299}}), e) << "a fresh choice is kept";
    Seconds(0.2f);
    EXPECT_EQ(Assign(b, {{e, 294}, {f, 200}}), f);
    EXPECT_EQ(Assign(a, {{e, 290}, {f, 280}}), e);

    EXPECT_EQ(Assign(b, {}), NO_ACTOR);
    EXPECT_FALSE(squad.IsTargetOfSquad(f));
    EXPECT_EQ(Assign(enemy, {{f, 1}}), NO_ACTOR);
}

TEST_F(SquadTest, AClearlyBetterScorePushesOutTheWeakestTargeter) {
    squad._pMaxTargetersPerTarget(-1);
    EXPECT_EQ(squad._pMaxTargetersPerTarget(), 2);
    squad._pMaxTargetersPerTarget(1);
    Assign(a, {{e, 290}});
    EXPECT_EQ(Assign(b, {{e, 294}}), NO_ACTOR);
    EXPECT_EQ(Assign(b, {{e, 295}, {f, 294}}), e);
    EXPECT_EQ(squad.IsMemberTargeting(a.Id()), NO_ACTOR);

    squad._pMaxTargetersPerTarget(3);
    Assign(a, {{e, 280}});
    TestActor& c = Member({});
    EXPECT_FALSE(squad.ShouldWeKickLowPriorityTargeter(c.Id(), e, 300, true, true)) << "there is room";
    EXPECT_EQ(Assign(c, {{e, 300}}), e);
    EXPECT_EQ(squad.IsMemberTargeting(a.Id()), NO_ACTOR);
    EXPECT_EQ(squad.IsMemberTargeting(b.Id()), e);
}

TEST_F(SquadTest, AnEnemyThatTheSquadRefusesIsPassedOver) {
    squad.refused = e;
    EXPECT_EQ(Assign(a, {{e, 290}}), NO_ACTOR);
    EXPECT_EQ(Assign(a, {{e, 290}, {f, 280}}), f);
    EXPECT_FALSE(squad.IsAnyMemberTargetingTarget(e));
    EXPECT_TRUE(squad.IsAnyMemberTargetingTarget(f));
}

TEST_F(SquadTest, AnEnemyThatIsRefusedAfterAKickIsPassedOverToo) {
    for (const int other : {NO_ACTOR, f}) {
        squad.refused = NO_ACTOR;
        ASSERT_EQ(Assign(a, {{e, 290}}), e);
        squad.refused = e;
        std::vector known{std::pair(e, 300.0f)};
        if (other != NO_ACTOR) known.emplace_back(other, 280);

        EXPECT_EQ(Assign(b, known), other);
        EXPECT_EQ(squad.IsMemberTargeting(b.Id()), other) << "the brain and the squad must agree";
        EXPECT_FALSE(squad.IsTargetOfSquad(e));
    }
}

TEST_F(SquadTest, AMemberKeepsTheEnemyWhoseLastPlaceItFills) {
    squad._pMaxTargetersPerTarget(2);
    for (const TestActor* member : {&a, &b}) Assign(*member, {{e, 290}});
    Seconds(1.6f);
    EXPECT_EQ(Assign(a, {{e, 290}}), e);
    EXPECT_EQ(squad.IsMemberTargeting(a.Id()), e);
}

TEST_F(SquadTest, OneAttacksAtATimeUntilItOrTheTargetDies) {
    for (const TestActor* member : {&a, &b}) Assign(*member, {{e, 290}});
    EXPECT_TRUE(squad.CanBeAttacked(e, b.Id()));
    EXPECT_FALSE(squad.CanBeAttacked(f));
    squad.UpdateAttackStatus(a.Id(), true);
    EXPECT_FALSE(squad.CanBeAttacked(e, b.Id()));
    a.Hit(10);
    EXPECT_TRUE(squad.CanBeAttacked(e, b.Id()));

    enemy.Hit(10);
    Frames();
    EXPECT_EQ(squad._pNumTargets(), 0);
    EXPECT_EQ(Assign(b, {{f, 1}}), f) << "however fresh the old choice was";
}

TEST_F(SquadTest, MembersLeaveForAnotherSquadOrWhenTheyAreGone) {
    Assign(a, {{e, 290}});
    a._pSquad(squad);
    EXPECT_EQ(squad._pNumMembers(), 2);
    PickySquad& other = MakeSquad();
    other.AddMember(a);
    EXPECT_EQ(a._pSquad().Get(), &other);
    EXPECT_FALSE(squad.GetSquadMemberActor(a.Id()));
    EXPECT_EQ(squad._pNumTargets(), 0);

    ActorDataBase::DestroyActor(b.Id());
    Frames(2);
    EXPECT_EQ(squad._pNumMembersTotal(), 0);
    EXPECT_TRUE(squad._pAllMembersVisibleFull());
    EXPECT_FALSE(other._pAllMembersVisibleFull());
    int nearest = 77;
    EXPECT_EQ(squad.GetDistanceToNearestSquadMember(UP, nearest), 0);
    EXPECT_EQ(nearest, 77);
}

TEST_F(SquadTest, FindsHealsAndHurtsItsMembers) {
    int nearest = NO_ACTOR;
    EXPECT_EQ(squad.GetNearestSquadMember({3, 0, 0}), a.Id());
    EXPECT_EQ(squad.GetVectorToNearestSquadMember({2, 0, 0}, nearest, a.Id()), Vec3(3, 0, 0));
    EXPECT_EQ(nearest, b.Id());

    squad.armour = 1;
    squad.DamageAllMembers(4, 0);
    EXPECT_EQ(b._pHealth(), 7);
    squad.RestoreAllMemberHealth();
    EXPECT_EQ(b._pHealth(), 10);
    squad.DamageAllMembers(11, 0);
    EXPECT_TRUE(a._pIsDead() && b._pIsDead());
    EXPECT_FALSE(squad._pHasMembers());
}

TEST_F(SquadTest, TakesItsMembersWithItAndLosesNoBehaviour) {
    const Ref<TestActor> bystander = a, hunter = Member({}, "Hunter");
    SceneObject::Destroy(hunter->Object());
    SceneObject::Destroy(squad.Object());
    Frames();
    EXPECT_FALSE(bystander || hunter);
    EXPECT_TRUE(TovixActor::BehavePool::_pInstance().FindExistingBehaviour(eBehaviourCore::MOVE_TO_TARGET));
}
