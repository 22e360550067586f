#include "actors/behaviours/ZcsInfo.h"
#include "actors/paths/PathNodeGroup.h"
#include "actors/paths/PathSpline.h"
#include "actors/paths/PathSplineTools.h"
#include "tests/actors/ActorsTest.h"

namespace {
using TovixActor::PathNodeGroup;
using TovixActor::PathSpline;
using Mode = PathSpline::ePointControlMode;
using Links = std::vector<std::pair<int, int>>;

Links LinksOf(const PathNodeGroup& group) {
    Links links;
    for (int i = 0; i < group.GetNodeCount(); ++i) {
        for (const auto& link : group.GetNode(i)->_nodeLinkData) links.emplace_back(i, link->_linkToNodeId);
    }
    return links;
}

class PathsTest : public ActorsTest {
protected:
    static constexpr Vec3 A{1, 0, 1}, B{6, 0, 1}, C{6, 0, 6};

    PathsTest() {
        group.SetPosition({10, 0, 0});
        for (const Vec3 place : {A, B, C}) group.MakeNode(place, FORWARD);
    }
    void Link(const Links& links) {
        for (const auto& [from, to] : links) group.MakeLink(from, to);
    }
    void StopAt(int node, float seconds) {
        group.GetNode(node)->_stopTimeMin = group.GetNode(node)->_stopTimeMax = seconds;
    }
    TestActor& Patrol() {
        TestActor& actor = Spawn({});
        EXPECT_TRUE(actor.Brain().ZanderConstructorScriptEnter(group));
        return actor;
    }
    bool Finishes(const TestActor& actor) {
        return Until([&] { return !actor.Brain()._pMoveBehaviour(); });
    }

    PathNodeGroup& group = SceneObject::Make("Path").Add<PathNodeGroup>();
};

class SplineTest : public ActorsTest {
protected:
    /// From (1, 0, 0) to (11, 0, 0), at an even pace.
    SplineTest() {
        spline.Reset();
        for (const int i : {3, 1, 2}) spline.SetControlPoint(i, RIGHT * (1 + static_cast<float>(i) * 10 / 3));
    }
    PathSpline& spline = SceneObject::Make("Lane").Add<PathSpline>();
};
}  // namespace

TEST_F(PathsTest, ARandomChoiceTakesTheLastLinkOnlyInsteadOfGoingBack) {
    Link({{1, 0}, {1, 2}, {2, 1}});
    const auto a = group.GetNode(0), b = group.GetNode(1), c = group.GetNode(2);
    for (int i = 0; i < 10; ++i) {
        EXPECT_EQ(b->GetRandomNextNode(true, a.get()), a);
        EXPECT_EQ(b->GetRandomNextNode(false, a.get()), c);
    }
    EXPECT_FALSE(c->GetRandomNextNode(false, b.get()));
    EXPECT_FALSE(a->GetRandomNextNode());
}

TEST_F(PathsTest, FindsNodesByPlaceAndByDirection) {
    Link({{1, 0}, {1, 2}, {1, 7}});
    const auto a = group.GetNode(0), b = group.GetNode(1), c = group.GetNode(2);
    std::shared_ptr<TovixActor::NodeLink> link;
    EXPECT_EQ(b->GetNodeAndLinkNearestToDirection(true, a.get(), {-1, 0, 0.5f}, link), a);
    EXPECT_EQ(b->GetNodeAndLinkNearestToDirection(false, a.get(), {-1, 0, 0.5f}, link), c);
    EXPECT_EQ(link, group.MakeLink(1, 2));
    EXPECT_EQ(group.GetNearestNode({5, 0, 5}), c);
}

TEST_F(PathsTest, ACopyHasNodesOfItsOwnAndFindsItsHead) {
    Link({{0, 1}, {0, 2}});
    group.SetHeadNode(2);
    EXPECT_EQ(group.GetHeadNode(), group.GetNode(0));
    PathNodeGroup& copy = SceneObject::CopyOf(group);
    copy.SetPosition({10, 1, 0});
    EXPECT_EQ(copy.GetHeadNode()->_pWorldPos(), C + UP);

    copy.RemoveNode(1);
    EXPECT_EQ(LinksOf(copy), Links({{0, 1}}));
    EXPECT_FALSE(copy.GetHeadNode());
    EXPECT_EQ(LinksOf(group), Links({{0, 1}, {0, 2}}));
}

TEST_F(PathsTest, APatrolStandsAtStopsPassesTheRestAndEndsAtADeadEnd) {
    Link({{0, 1}, {1, 0}, {1, 2}, {2, 1}});
    StopAt(0, 1);
    StopAt(2, 2);
    TestActor& actor = Patrol();
    Seconds(1);
    EXPECT_EQ(actor._pPosition(), A);
    EXPECT_TRUE(Finishes(actor));
    EXPECT_NEAR(Clock::Time(), 1 + 1 + 1 + 2, 0.15);
    EXPECT_THAT(actor.orders, ElementsAre(B, C));
    EXPECT_EQ(actor.Brain()._pHomePosition(), C);
    EXPECT_FALSE(actor.Brain()._pZcsInfo()->_pathNodeCurrent);
}

TEST_F(PathsTest, APatrolMayLeadToTheOrigin) {
    group.MakeNode(Vec3(0), FORWARD);
    Link({{0, 3}});
    TestActor& actor = Patrol();
    EXPECT_TRUE(Finishes(actor));
    EXPECT_THAT(actor._pPosition(), IsAt(Vec3(0)));
}

TEST_F(PathsTest, AWaryWalkerWaitsForAThreatToPass) {
    group.MakeLink(0, 1)->_traverseLinkBehaviour = eBehaviourCore::ZCS_TRAVERS_LINK_WAIT_ON_THREAT;
    TestActor &actor = Patrol(), &enemy = Enemy(C);
    Seconds(0.5f);
    actor.Brain()._pIdActorBestTarget(enemy.Id());
    Seconds(3);
    EXPECT_NEAR(actor._pPosition().x, 3.3f, 0.2);
    enemy.Hit(10);
    EXPECT_TRUE(Finishes(actor));
    EXPECT_THAT(actor.orders, ElementsAre(B, B));
}

TEST_F(PathsTest, AnInterruptedWalkerGoesOnToTheSameNode) {
    Link({{0, 1}});
    TestActor& actor = Patrol();
    Seconds(0.5f);
    const auto interruption = actor.Brain().PushBehaviour(eBehaviourCore::RETURN_HOME, eBType::MOVE);
    Seconds(3);
    EXPECT_FALSE(actor._pIsMoving());
    interruption->Finish();
    EXPECT_TRUE(Finishes(actor));
    EXPECT_THAT(actor._pPosition(), IsAt(B));
}

TEST_F(PathsTest, AScriptEndsWhereItCannotGoOn) {
    group.MakeLink(0, 1)->_traverseLinkBehaviour = eBehaviourCore::NO_CHANGE;
    TestActor& actor = Patrol();
    EXPECT_TRUE(Finishes(actor));
    EXPECT_EQ(log.Count(Log::Level::ERROR, "unknown Behaviour type"), 1);
    log.Clear();

    actor.PutAt(C);
    group.GetHeadNode()->_atNodeBehaviour = eBehaviourCore::NONE;
    EXPECT_FALSE(actor.Brain().ZanderConstructorScriptEnter(group));
    EXPECT_FALSE(actor.Brain().ZanderConstructorScriptEnter(SceneObject::Make("Empty").Add<PathNodeGroup>()));
    EXPECT_EQ(actor._pPosition(), C);
}

TEST_F(PathsTest, APatrolOutlastsItsPath) {
    Link({{0, 1}, {1, 2}, {2, 0}});
    TestActor& actor = Patrol();
    Seconds(0.5f);
    SceneObject::Destroy(group.Object());
    EXPECT_TRUE(Finishes(actor));
    EXPECT_THAT(actor._pPosition(), IsAt(B));
}

TEST_F(SplineTest, RunsThroughItsAnchors) {
    spline.AddCurve();
    spline.SetPosition(UP);
    EXPECT_EQ(spline.GetPoint(0.5f), Vec3(11, 1, 0));
    EXPECT_EQ(spline.GetPoint(1), Vec3(14, 1, 0));
    EXPECT_THAT(spline.GetVelocity(0.25f), IsAt(Vec3(10, 0, 0)));

    using TovixActor::PathSplineTools::GetFirstDerivative;
    EXPECT_EQ(GetFirstDerivative(Vec3(0), RIGHT, UP, 2), Vec3(-6, 4, 0));
    EXPECT_EQ(GetFirstDerivative(Vec3(0), RIGHT, UP, FORWARD, 2), GetFirstDerivative(Vec3(0), RIGHT, UP, FORWARD, 1));
}

TEST_F(SplineTest, HandlesFollowTheirAnchorAndEachOther) {
    spline.AddCurve();
    for (const auto& [mode, opposite] :
         {std::pair(Mode::FREE, Vec3(12, 0, 0)), {Mode::ALIGNED, {11, 0, -1}}, {Mode::MIRRORED, {11, 0, -3}}}) {
        spline.SetControlPointMode(3, mode);
        spline.SetControlPoint(2, {11, 0, 3});
        EXPECT_THAT(spline.GetControlPoint(4), IsAt(opposite));
    }
    spline.SetControlPoint(3, {11, 2, 0});
    EXPECT_THAT(spline.GetControlPoint(2), IsAt(Vec3(11, 2, 3)));
    EXPECT_THAT(spline.GetControlPoint(4), IsAt(Vec3(11, 2, -3)));

    spline._pLoop(true);
    spline.SetControlPointMode(0, Mode::MIRRORED);
    spline.SetControlPoint(6, UP);
    EXPECT_EQ(spline.GetControlPoint(0), UP);
    EXPECT_EQ(spline.GetControlPointMode(6), Mode::MIRRORED);
    EXPECT_THAT(spline.GetControlPoint(1) + spline.GetControlPoint(5), IsAt(UP * 2.0f));
}

TEST_F(SplineTest, PlotsEvenlySpacedNodes) {
    spline._pNodeSpacing(3);
    spline.PlotNodes();
    const Ref<PathNodeGroup> first = spline._pNodeGroup();
    EXPECT_EQ(log.Count(Log::Level::INFO, "will allow for 3 nodes. (3.3333"), 1);
    EXPECT_EQ(first->Name(), "PathNodeGroup_Lane");
    EXPECT_THAT(first->GetNode(2)->_pWorldPos(), IsAt(Vec3(7.67f, 0, 0)));
    EXPECT_EQ(LinksOf(*first), Links({{0, 1}, {1, 2}}));

    spline._pLoop(true);
    spline._pTwoWay(true);
    spline._pNodeSpacing(1.8f);
    spline._pNodeTraverseBehaveDefault(eBehaviourCore::ZCS_TRAVERS_LINK_WAIT_ON_THREAT);
    spline.PlotNodes();
    Frames();
    EXPECT_FALSE(first);
    EXPECT_EQ(LinksOf(*spline._pNodeGroup()), Links({{0, 1}, {0, 3}, {1, 0}, {1, 2}, {2, 1}, {2, 3}, {3, 2}, {3, 0}}));
    EXPECT_EQ(spline._pNodeGroup()->MakeLink(0, 3)->_traverseLinkBehaviour,
              eBehaviourCore::ZCS_TRAVERS_LINK_WAIT_ON_THREAT);
}

TEST_F(SplineTest, ASpacingThatDividesTheLengthLosesNoNode) {
    for (const auto& [spacing, nodes] : {std::pair(10.0f, 1), {2.5f, 4}, {1.0f, 10}, {0.1f, 100}}) {
        spline._pNodeSpacing(spacing);
        spline.PlotNodes();
        ASSERT_TRUE(spline._pNodeGroup()) << spacing;
        EXPECT_EQ(spline._pNodeGroup()->GetNodeCount(), nodes);
    }
}

TEST_F(SplineTest, PlotsNothingWhereNothingCanBe) {
    for (const float spacing : {0.0f, -1.0f, 11.0f}) {
        spline._pNodeSpacing(spacing);
        spline.PlotNodes();
        EXPECT_FALSE(spline._pNodeGroup()) << spacing;
    }
    PathSpline& pointless = SceneObject::Make("Pointless").Add<PathSpline>();
    pointless._pLoop(true);
    pointless._pNodeSpacing(1);
    pointless.PlotNodes();
    EXPECT_FALSE(pointless._pNodeGroup());

    spline._pNodeSpacing(1);
    spline._pNodeGroupClassName("HitBox");
    spline.PlotNodes();
    EXPECT_FALSE(spline._pNodeGroup());
    TakeLog(Log::Level::WARNING, {"TovixZelkInterface - Node group class can not be found: HitBox"});
}

TEST_F(SplineTest, DropsOntoGroundAndThroughEverythingElse) {
    constexpr int GROUND = 8;
    for (const auto& [place, layer] :
         {std::pair(Vec3(1, -3, 0), GROUND), {{1, -9, 0}, GROUND}, {{1, 4, 0}, 0}, {{11, -600, 0}, GROUND}}) {
        SceneObject& box = SceneObject::Make("Box");
        box.SetPosition(place);
        box.SetLayer(layer);
        box.Add<HitBox>();
    }
    spline._pGroundLayers({{GROUND}});
    spline._pHeightOffFloor(0.25f);
    spline.WrapToFloor();
    EXPECT_EQ(spline.GetControlPoint(0), Vec3(1, -2.25f, 0));
    EXPECT_EQ(spline.GetControlPoint(3), Vec3(11, 0, 0));
}
