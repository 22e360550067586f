/*
 * Drives walkers through a loaded hall scene frame by frame and checks how they plan, move, arrive
 * and stop. The fixture loads the scene and runs a frame before a test starts. Walkers are then
 * copied from a template, each with a counter for its arrival event. A destination set on an agent
 * leaves a path request pending until a later frame answers it, so the tests alternate between
 * giving orders and running frames.
 */
#include <gmock/gmock.h>

#include "platform/base/Log.h"
#include "platform/base/Random.h"
#include "platform/frame/App.h"
#include "platform/frame/Clock.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/scene/Resources.h"
#include "platform/scene/Scenes.h"
#include "platform/walking/PathfindingAgent.h"
#include "platform/walking/WalkingGround.h"
#include "platform/walking/WalkingObstacle.h"

namespace {
constexpr float FRAME = 1 / 30.0f;
constexpr float TABLE_RADIUS = 1.37f;

// Distance on the floor plan: height is left out, so a table's origin and a walker's feet compare
// fairly.
float Along(Vec3 a, Vec3 b) { return glm::distance(Vec2(a.x, a.z), Vec2(b.x, b.z)); }

// Sits on the walker's own object, which is how ArrivalsOf finds it again from the agent.
struct Guest : Component {
    void OnReached() { ++arrivals; }
    int arrivals = 0;
};

class WalkingTest : public testing::Test {
protected:
    // The frame has to run before the log is checked, so that complaints from the scene's first
    // frame count too.
    WalkingTest() {
        Resources::AddFolder("tests/platform/walking/data");
        EXPECT_TRUE(Scenes::Load("hall"));
        app.Frame(FRAME);
        EXPECT_EQ(log.Problems(), "");
    }

    PathfindingAgent& AddWalker(Vec3 position) {
        SceneObject& object = SceneObject::Copy(*Resources::Template("walker"), position, NO_TURN);
        PathfindingAgent& agent = *object.Get<PathfindingAgent>();
        agent.SetAgentActive(true);
        agent._OnReachedDestination.Add<&Guest::OnReached>(object.Add<Guest>());
        return agent;
    }
    static int ArrivalsOf(const PathfindingAgent& agent) { return agent.Get<Guest>()->arrivals; }
    // Snapping to the mesh gives a goal that can be stood on, even where the random point falls
    // inside a table.
    Vec3 PointInTheHall() {
        return *WalkingGround::Active()->Mesh().NearestPoint(
            {Random::Range(-6.2f, 6.2f), 0, Random::Range(1.0f, 24.7f)});
    }

    App app;
    LogCapture log;
};

TEST_F(WalkingTest, SixtyPeopleCrossTheHallAndArrive) {
    // A fixed seed gives the same starts and goals in each run, so a failure can be repeated.
    Random::Seed(7);
    struct Trip {
        Ref<PathfindingAgent> agent;
        Vec3 goal;
        double allowed;
    };
    std::vector<Trip> trips;
    const NavigationMesh& mesh = WalkingGround::Active()->Mesh();
    for (int i = 0; i < 60; ++i) {
        const Vec3 start(Random::Range(-13.0f, 13.0f), 0, Random::Range(-5.5f, -0.7f));
        PathfindingAgent& agent = AddWalker(start);
        const Vec3 goal = PointInTheHall();
        float length = 0;
        const std::vector<Vec3> corners = mesh.FindPath(start, goal).corners;
        for (std::size_t c = 1; c < corners.size(); ++c) length += glm::distance(corners[c - 1], corners[c]);
        // Walking time along the planned corners plus 15 percent and 1.5 s for getting going and
        // avoiding others: 15 units at speed 1.5 allow 10 * 1.15 + 1.5 = 13 s.
        trips.push_back({agent, goal, length / agent._pMaxSpeed() * 1.15 + 1.5});
        agent.SetDestination(goal);
        EXPECT_TRUE(agent._pPathPending());
    }
    std::vector<Ref<WalkingObstacle>> tables;
    for (const auto& obstacle : ObjectRegistry::FindAll<WalkingObstacle>())
        if (obstacle->Name() == "Table") tables.push_back(obstacle);
    ASSERT_EQ(tables.size(), 15u);

    // Starts above the bound checked below, so that the first near table replaces it.
    float closest = 9, turned = 0;
    for (double time = 0; time < 40; time += FRAME) {
        std::vector<Quat> before;
        // Taken before the frame, to measure how far each walker turns within it.
        for (const Trip& trip : trips) before.push_back(trip.agent->Object().Rotation());
        app.Frame(FRAME);
        for (std::size_t i = 0; i < trips.size(); ++i) {
            const Trip& trip = trips[i];
            for (const auto& table : tables)
                closest = std::min(closest, Along(trip.agent->Position(), table->Position()));
            // From here on the walker must have arrived exactly once and must no longer turn.
            if (time > trip.allowed) {
                ASSERT_EQ(ArrivalsOf(*trip.agent), 1)
                    << "somebody circles on the way to " << trip.goal.x << " " << trip.goal.z;
                turned = std::max(turned, AngleBetween(before[i], trip.agent->Object().Rotation()));
            }
        }
    }
    EXPECT_GT(closest, TABLE_RADIUS + 0.2f) << "somebody stands in a table";
    EXPECT_LT(turned, 0.01f) << "somebody turns on the spot";
    for (const Trip& trip : trips) EXPECT_LT(Along(trip.agent->Position(), trip.goal), 0.11f);
}

TEST_F(WalkingTest, AnswersComeInTheNextFrame) {
    PathfindingAgent& agent = AddWalker({0, 0, -2});
    agent.SetDestination({0, 0, -2});
    EXPECT_EQ(ArrivalsOf(agent), 1);  // there already: told at once, nothing is asked
    EXPECT_FALSE(agent._pPathPending());

    // Five hundredths away is already far enough to need a path, unlike the spot itself.
    agent.SetDestination({0, 0, -2.05f});
    EXPECT_TRUE(agent._pPathPending());
    EXPECT_EQ(ArrivalsOf(agent), 1);
    app.Frame(FRAME);
    EXPECT_FALSE(agent._pPathPending());
    EXPECT_EQ(ArrivalsOf(agent), 2);

    // On top of a table: as near as it gets counts.
    agent.SetDestination({0, 0, 2.9f});
    app.RunFor(15, FRAME);
    EXPECT_EQ(ArrivalsOf(agent), 3);
    // The table's middle is off the mesh, so the walker ends between 1.47 and 1.97 from it.
    EXPECT_NEAR(Along(agent.Position(), {0, 0, 2.9f}), TABLE_RADIUS + 0.35f, 0.25f);
}

TEST_F(WalkingTest, StaysWhenSentToWhereItStands) {
    PathfindingAgent& agent = AddWalker({0, 0, -2});
    agent.SetDestination({5, 0, -2});
    app.RunFor(1, FRAME);
    agent.SetDestination({-5, 0, -2});
    const Vec3 here = agent.Position();
    // Replaces the request still pending for the other side: the walker halts within the call and
    // is told of its arrival at once.
    agent.SetDestination(here);
    EXPECT_FALSE(agent._pPathPending());
    EXPECT_EQ(agent._pDesiredVelocity(), Vec3(0));
    app.RunFor(1, FRAME);
    EXPECT_EQ(agent.Position(), here);
    EXPECT_EQ(ArrivalsOf(agent), 1);
}

TEST_F(WalkingTest, WaitsForTheGroundAndForItsSwitch) {
    PathfindingAgent& agent = AddWalker({0, 0, -2});
    // Held here because Active() gives nothing while the ground is disabled.
    const Ref<WalkingGround> ground = WalkingGround::Active();
    ground->SetEnabled(false);
    EXPECT_FALSE(WalkingGround::Active());
    agent.SetDestination({5, 0, -2});
    app.RunFor(1, FRAME);
    // The request outlives the second without ground and is answered once the ground is back.
    EXPECT_TRUE(agent._pPathPending());
    ground->SetEnabled(true);
    app.RunFor(1, FRAME);
    EXPECT_FALSE(agent._pPathPending());

    const float x = agent.Position().x;
    EXPECT_GT(x, 0.5f);
    agent.SetAgentActive(false);
    app.RunFor(1, FRAME);
    EXPECT_EQ(agent.Position().x, x);
    agent.SetAgentActive(true);
    app.RunFor(5, FRAME);
    EXPECT_EQ(ArrivalsOf(agent), 1);

    // Switched off with a path on its way: nobody is told.
    agent.SetDestination({-5, 0, -2});
    agent.Object().SetActive(false);
    agent.Object().SetActive(true);
    app.RunFor(10, FRAME);
    EXPECT_FALSE(agent._pHasPath());
    EXPECT_EQ(ArrivalsOf(agent), 1);
}

TEST_F(WalkingTest, ANewWallCountsFromTheNextScan) {
    // The nearest walkable point is the spot itself just when nothing covers it.
    const auto isClear = [] {
        return Along(*WalkingGround::Active()->Mesh().NearestPoint({0, 0, -3}), {0, 0, -3}) < 0.01f;
    };
    SceneObject& crate = SceneObject::Copy(*Resources::Template("table"), {0, 0, -3}, NO_TURN);
    EXPECT_TRUE(isClear());
    // Placing the table leaves the mesh as it was; the area has to be scanned again.
    WalkingGround::Active()->Update({{0, 0, -3}, {1, 1, 1}});
    EXPECT_FALSE(isClear());
    crate.SetActive(false);
    WalkingGround::Active()->Rescan();
    EXPECT_TRUE(isClear());
}

TEST_F(WalkingTest, FastMovementMakesTimeRunFaster) {
    PathfindingAgent& slow = AddWalker({0, 0, -2});
    PathfindingAgent& fast = AddWalker({0, 0, -2});
    fast._pIsFastMovement(true);
    fast._pSpeedBoost(2);
    // The goal lies beyond what either reaches in 2 s, about 3 and 6 units, so the distances show
    // the speeds.
    for (PathfindingAgent* agent : {&slow, &fast}) agent->SetDestination({10, 0, -2});
    app.RunFor(2, FRAME);
    EXPECT_NEAR(fast.Position().x, 2 * slow.Position().x, 0.3f);
    EXPECT_NEAR(glm::length(slow._pDesiredVelocity()), 1.5f, 0.05f);
}
}  // namespace
