/*
 * Follows the way from scanned shapes to somebody walking: the mesh turns shapes into paths, the
 * queue hands paths out in a later step, the interpolator leads a point along the corners, and
 * steering turns that point into velocity. Walker joins interpolator and steering in the order a
 * moving person needs them. A mesh has to be scanned before it can answer. The last test puts
 * sixty walkers into the Hall for a minute and repeats it from the same seed, expecting the same
 * final positions.
 */
#include <gmock/gmock.h>

#include <fmt/format.h>

#include <chrono>
#include <iostream>

#include "Hall.h"
#include "platform/base/Log.h"
#include "platform/base/Random.h"
#include "platform/navigation/PathInterpolator.h"
#include "platform/navigation/PathQueue.h"
#include "platform/navigation/Steering.h"

namespace {
using Shape = NavigationShape;
using enum NavigationShape::Kind;

// Distance on the ground; the height is left out.
float Along(Vec3 a, Vec3 b) { return glm::distance(Vec2(a.x, a.z), Vec2(b.x, b.z)); }

float LengthOf(const NavigationPath& path) {
    float length = 0;
    for (std::size_t i = 1; i < path.corners.size(); ++i) length += glm::distance(path.corners[i - 1], path.corners[i]);
    return length;
}

/// Somebody on a path, with the numbers of a guest.
struct Walker {
    Vec3 position{0};
    // Facing and velocity hold the x and z of the world, so {0, 1} looks along positive z.
    Vec2 facing{0, 1};
    Vec2 velocity{0};
    // Metres and seconds, and degrees for turning.
    float speed = 1.5f;
    float turningRate = 360;
    float acceleration = 100;
    // Radius of the circle round the walker in which the point to head for is sought.
    float headsFor = 0.5f;
    PathInterpolator path;

    void Take(const NavigationPath& answer) {
        std::vector<Vec3> corners = answer.corners;
        // A path of one corner means staying where one is. Doubling the corner gives the
        // interpolator a piece to stand on, if one of no length.
        if (corners.size() == 1) corners.push_back(corners[0]);
        path.Set(corners);
        // Starts from where the walker is now, which need not be the first corner.
        path.MoveToLocallyClosest(position);
    }
    // The point led along the path runs ahead of the walker, so the remaining distance alone would
    // be 0 before the walker has arrived.
    float DistanceToEnd() const { return Along(position, path.Point()) + path.RemainingDistance(); }
    void Step(float seconds) {
        // This comes first, because the direction and the distance left are both measured from the
        // point it moves.
        path.MoveToCircle(position, headsFor, {});
        const Vec2 to = MovementPlane().ToPlane(path.Point() - position);
        const float left = DistanceToEnd();
        // Over the last 0.6 m the speed falls with the root of the distance, as under even
        // braking: 0.15 m before the end the factor is 0.5.
        const float slowdown = std::min(1.0f, std::sqrt(left / 0.6f));
        // A vector of length zero cannot be normalized, so a walker exactly on its point wants no
        // speed.
        const Vec2 wanted = glm::length(to) > 0 ? glm::normalize(to) * speed : Vec2(0);
        velocity += Steering::Acceleration(to, wanted, velocity, {acceleration, turningRate, speed}, seconds) * seconds;
        velocity = Steering::Clamp(velocity, speed, slowdown, &facing);
        Vec2 step = velocity * seconds;
        // Keeps a long step from leaping over the goal: 0.3 m with 0.1 m left is scaled to a
        // third.
        if (glm::length(step) > left) step *= left / glm::length(step);
        position += MovementPlane().ToWorld(step);
        // Without velocity there is no direction to turn to, so the facing stays.
        if (glm::length(velocity) > 0) {
            // Degrees allowed in this step: 360 a second make 6 in a sixtieth of a second, before
            // the share for slowing down.
            const float rate = turningRate * Steering::TurningShare(slowdown) * seconds;
            const Quat turned =
                TurnTowards(LookRotation({facing.x, 0, facing.y}), LookRotation({velocity.x, 0, velocity.y}), rate);
            // Brought back to length one, so that rounding errors do not add up over many steps.
            facing = glm::normalize(MovementPlane().ToPlane(turned * FORWARD));
        }
    }
};

TEST(NavigationMeshTest, WalksRoundObstaclesAndThroughTheGate) {
    const Hall hall;
    NavigationMesh mesh;
    // Before the first Rescan there is no floor: a path is an error and the nearest point is
    // empty.
    EXPECT_TRUE(mesh.FindPath({0, 0, 0}, {1, 0, 0}).hasError);
    EXPECT_EQ(mesh.NearestPoint({0, 0, 0}), std::nullopt);
    mesh.Rescan(hall.shapes);

    const Vec3 from(2, 0, -3), to(5.4f, 0, 24.6f);
    const NavigationPath path = mesh.FindPath(from, to);
    ASSERT_FALSE(path.hasError);
    EXPECT_EQ(path.askedFrom, from);
    EXPECT_LT(Along(path.corners.front(), from), 0.01f);
    EXPECT_LT(Along(path.corners.back(), to), 0.01f);
    // The shortest way leads through the gate.
    const float direct = Along(from, Hall::GATE) + Along(Hall::GATE, to);
    // By the middle of the gate it is about 6.44 + 26.23 = 32.67 m. The path may be a little
    // shorter, as it can keep to one side of the gap, or longer, as it has to go round tables.
    EXPECT_LT(LengthOf(path), direct * 1.06f);
    EXPECT_GT(LengthOf(path), direct * 0.97f);
    for (std::size_t i = 1; i < path.corners.size(); ++i) {
        // Looks between the corners as well, because a straight piece can cut through a table
        // although both its ends are clear.
        for (float part = 0; part <= 1; part += 0.05f) {
            const Vec3 p = Blend(path.corners[i - 1], path.corners[i], part);
            EXPECT_NEAR(p.y, 0, 0.001f);
            // The table's radius plus the 0.35 that the mesh keeps from obstacles, less 0.15 of
            // tolerance.
            for (const Vec3& table : hall.tables) EXPECT_GT(Along(p, table), 1.37f + 0.35f - 0.15f);
        }
    }
}

TEST(NavigationMeshTest, GoalsOutOfReachGiveTheNearestReachablePoint) {
    NavigationMesh mesh;
    const std::vector<Shape> shapes{Shape::Floor({0, 1, 0}, {10, 1, 10}), Shape::Floor({12, 1, 0}, {20, 1, 10}),
                                    Shape::Cylinder(BLOCK, {5, 1, 5}, 1, 1),
                                    // A cage with a little floor inside: no place to be.
                                    Shape::Box(BLOCK, {8.5f, 1, 0.8f}, {0.1f, 1, 1.7f}),
                                    Shape::Box(BLOCK, {9.2f, 1, 1.7f}, {1.6f, 1, 0.1f})};
    mesh.Rescan(shapes);
    struct Case {
        Vec3 from, to, end;
    };
    // The ends follow from the margin of 0.35: 10 - 0.35 = 9.65 on the first island, 12 + 0.35 =
    // 12.35 on the second, and 5 - 1 - 0.35 = 3.65 beside the cylinder.
    for (const Case& c : {Case{{1, 1, 5}, {16, 1, 5}, {9.65f, 1, 5}},      // the other island
                          Case{{1, 1, 5}, {5, 1, 4.1f}, {5, 1, 3.65f}},    // inside an obstacle
                          Case{{1, 1, 5}, {-300, 1, 5}, {0.35f, 1, 5}},    // far off the mesh
                          Case{{9.2f, 1, 0.8f}, {1, 1, 5}, {1, 1, 5}},     // out of the cage
                          Case{{16, 1, 5}, {1, 1, 5}, {12.35f, 1, 5}}}) {  // from the other side
        const NavigationPath path = mesh.FindPath(c.from, c.to);
        // A goal out of reach is not an error: the path leads as near as it can.
        ASSERT_FALSE(path.hasError);
        ASSERT_FALSE(path.corners.empty());
        EXPECT_LT(glm::distance(path.corners.back(), c.end), 0.2f)
            << c.to.x << ": " << path.corners.back().x << " " << path.corners.back().z;
    }
}

TEST(NavigationMeshTest, TagsKeepPeopleOut) {
    NavigationMesh mesh;
    mesh.Rescan(
        std::vector<Shape>{Shape::Floor({0, 0, 0}, {12, 0, 12}), Shape::Box(TAGGED, {6, 0, 5}, {2, 0, 10}, 0, 3)});
    const Vec3 from(2, 0, 2), to(10, 0, 2), across(6, 0, 2);
    // The tagged strip covers x 5 to 7 and z 0 to 10. Without a mask it can be crossed, so the way
    // is the straight 8 m.
    EXPECT_NEAR(LengthOf(mesh.FindPath(from, to)), 8, 0.1f);
    // The mask has a bit for each tag: 1 allows plain floor only, and 1 << 3 the strip only. Round
    // the corners of the strip it is about 8.54 + 2 + 8.54 = 19.1 m.
    EXPECT_GT(LengthOf(mesh.FindPath(from, to, 1)), 17);
    EXPECT_NEAR(mesh.NearestPoint(across, 1)->x, 5, 1.01f);
    // The border of a tag keeps no margin as an obstacle does: the strip is reached at x 5, not
    // 5.35.
    EXPECT_NEAR(mesh.NearestPoint(from, 1 << 3)->x, 5, 0.15f);
    // Nowhere for this tag: stay.
    EXPECT_THAT(mesh.FindPath(from, to, 1 << 7).corners, testing::ElementsAre(from));
}

TEST(NavigationMeshTest, AnUpdateInABoxEqualsARescan) {
    Hall hall;
    NavigationMesh updated, rescanned;
    updated.Rescan(hall.shapes);
    const NavigationPath running = updated.FindPath({0, 0, 1}, {0, 0, 22.6f});
    const std::vector<Vec3> corners = running.corners;
    // Reaches from x -0.6 to 6.6, the right edge of the floor, so people on the right have to go
    // round its left end.
    hall.shapes.push_back(Shape::Box(BLOCK, {3, 0, 12.8f}, {7.2f, 1, 0.4f}));  // no way through on the right
    // The box of the update has half sizes: 3.6 for a width of 7.2, and 0.2 for a depth of 0.4.
    // The whole list of shapes goes along, not just the new one.
    updated.Update({{3, 0, 12.8f}, {3.6f, 1, 0.2f}}, hall.shapes);
    rescanned.Rescan(hall.shapes);
    // A path handed out earlier keeps its corners when the mesh changes.
    EXPECT_EQ(running.corners, corners);
    Random::Seed(3);
    for (int i = 0; i < 50; ++i) {
        const Vec3 from(Random::Range(-6.0f, 6.0f), 0, Random::Range(0.0f, 25.0f));
        const Vec3 to(Random::Range(-6.0f, 6.0f), 0, Random::Range(0.0f, 25.0f));
        EXPECT_NEAR(LengthOf(updated.FindPath(from, to)), LengthOf(rescanned.FindPath(from, to)), 0.05f);
    }
    // Only 2 m apart, but some 6 m to the end of the new box and the same back again.
    EXPECT_GT(LengthOf(updated.FindPath({5.5f, 0, 12}, {5.5f, 0, 14})), 10);
}

TEST(NavigationMeshTest, ASlantedGroundGivesItsPlane) {
    NavigationMesh::Settings settings;
    settings.turn = FromEuler({30, 0, 0});
    NavigationMesh mesh(settings);
    // Turns a point given in the ground's own x and z into the world, with the same turn the mesh
    // is set to.
    const auto onSlope = [&](float x, float z) { return settings.turn * Vec3(x, 0, z); };
    mesh.Rescan(
        std::vector<Shape>{Shape::Polygon(FLOOR, {onSlope(0, 0), onSlope(0, 10), onSlope(10, 10), onSlope(10, 0)})});
    const NavigationPath path = mesh.FindPath(onSlope(1, 1), onSlope(9, 9));
    EXPECT_LT(glm::distance(path.corners.back(), onSlope(9, 9)), 0.1f);
    // Not 0, so the check below fails unless ToPlane writes the elevation.
    float elevation = 1;
    EXPECT_LT(glm::distance(path.plane.ToPlane(onSlope(3, 4), elevation), Vec2(3, 4)), 0.001f);
    EXPECT_NEAR(elevation, 0, 0.001f);
}

TEST(PathQueueTest, AnswersInTheNextStepOnlyAndNobodyAfterACancel) {
    // Without a scan each request ends in an error, which is enough to count answers.
    NavigationMesh empty;
    PathQueue queue;
    LogCapture log;
    int answers = 0, cancelled = 0;
    // Asks again after every error, as people do: must not go round in circles within one step.
    std::function<void(std::shared_ptr<const NavigationPath>)> retry = [&](auto path) {
        EXPECT_TRUE(path->hasError);
        ++answers;
        queue.Request({}, {}, 1, retry);
    };
    queue.Request({}, {}, 1, retry);
    // Request only takes the question down; the answer comes from Step.
    EXPECT_EQ(answers, 0);
    queue.Step(empty);
    EXPECT_EQ(answers, 1);

    int second = 0;
    // Holds second by reference, because its number is known only after the request below. The
    // cancel must stop a request of the same step, and the exception must not keep the third from
    // its answer.
    queue.Request({}, {}, 1, [&](auto) {
        queue.Cancel(second);
        throw std::runtime_error("spilt");
    });
    second = queue.Request({}, {}, 1, [&](auto) { ++cancelled; });
    queue.Request({}, {}, 1, [&](auto) { ++answers; });
    queue.Step(empty);
    // One from the first step, one from the retry made in it, and one from the last request. The
    // newest retry is still waiting.
    EXPECT_EQ(answers, 3);
    EXPECT_EQ(cancelled, 0);
    EXPECT_EQ(log.Count(Log::Level::EXCEPTION, "spilt"), 1);
}

TEST(PathInterpolatorTest, LeadsAlongThePath) {
    PathInterpolator path;
    EXPECT_FALSE(path.IsValid());
    // The repeated corner makes a piece without length, which must neither count nor stop the
    // point: 4 + 0 + 4 = 8.
    path.Set({{0, 0, 0}, {4, 0, 0}, {4, 0, 0}, {4, 0, 4}});
    EXPECT_EQ(path.RemainingDistance(), 8);
    path.MoveToCircle({0, 0, 0}, 1, {});
    EXPECT_EQ(path.Point(), Vec3(1, 0, 0));
    path.MoveToCircle({3.4f, 0, 0}, 1, {});
    // The circle leaves the path on the second leg: 0.6 across and 0.8 along give a distance of 1.
    EXPECT_LT(glm::distance(path.Point(), Vec3(4, 0, 0.8f)), 0.001f);
    path.MoveToCircle({0, 0, 0}, 1, {});  // outside: waits
    EXPECT_NEAR(path.RemainingDistance(), 3.2f, 0.001f);
    // Unlike the circle, this may lead the point back along the path, here from the second leg to
    // the first.
    path.MoveToLocallyClosest({2, 0, -0.5f});
    EXPECT_EQ(path.Point(), Vec3(2, 0, 0));
    path.MoveToLocallyClosest({5, 0, 3});
    EXPECT_EQ(path.Point(), Vec3(4, 0, 3));
    std::vector<Vec3> rest;
    path.AppendRemaining(rest);
    EXPECT_THAT(rest, testing::ElementsAre(Vec3(4, 0, 3), Vec3(4, 0, 4)));
    // The rest of the path lies inside the circle, so the point goes to the end.
    path.MoveToCircle({4, 0, 3}, 5, {});
    EXPECT_EQ(path.RemainingDistance(), 0);
    // A path with no length at all must still give its point, not a division by zero.
    path.Set({{2, 0, 2}, {2, 0, 2}});
    path.MoveToCircle({2, 0, 2}, 1, {});
    path.MoveToLocallyClosest({0, 0, 0});
    EXPECT_EQ(path.Point(), Vec3(2, 0, 2));
}

TEST(SteeringTest, ArrivesFromAnywhereWithoutCircling) {
    for (const float speed : {0.6f, 1.5f, 4.0f}) {
        for (const float turningRate : {90.0f, 360.0f}) {
            for (const float acceleration : {3.0f, 100.0f}) {
                for (const float seconds : {0.008f, 0.033f, 0.2f}) {
                    for (int from = 0; from < 12; ++from) {
                        // Steps of 30 degrees, in radians.
                        const float angle = static_cast<float>(from) * 0.5236f;
                        for (const float distance : {0.1f, 0.4f, 3.0f}) {
                            Walker walker{.speed = speed, .turningRate = turningRate, .acceleration = acceleration};
                            // Already at full speed along positive z, so goals to the side and
                            // behind need a turn first.
                            walker.velocity = {0, speed};
                            const Vec3 goal(std::sin(angle) * distance, 0, std::cos(angle) * distance);
                            walker.path.Set({Vec3(0), goal});
                            // The way at half speed, half a turn, time to change speed, and 1.5 s
                            // to spare. For 3 m at 1.5 m/s, 360 degrees and 100 m/s2 that is 4 +
                            // 0.5 + 0.06 + 1.5 = 6.06 s.
                            const float allowed =
                                2 * distance / speed + 180 / turningRate + 4 * speed / acceleration + 1.5f;
                            float time = 0;
                            // The time limit ends the loop for a walker that circles for ever, so
                            // that the check below fails instead of hanging.
                            while (time < allowed && walker.DistanceToEnd() > 0.05f)
                                walker.Step(seconds), time += seconds;
                            EXPECT_LE(walker.DistanceToEnd(), 0.05f)
                                << speed << " m/s, " << turningRate << " deg/s, " << acceleration << " m/s2, step "
                                << seconds << ", " << distance << " m at " << from * 30;
                        }
                    }
                }
            }
        }
    }
}

TEST(NavigationTest, SixtyPeopleWalkAboutInTheHall) {
    using Clock = std::chrono::steady_clock;
    const auto since = [](Clock::time_point start) {
        return std::chrono::duration<double, std::micro>(Clock::now() - start).count();
    };
    const Hall hall;
    NavigationMesh mesh;
    auto start = Clock::now();
    mesh.Rescan(hall.shapes);
    const double rescan = since(start);
    start = Clock::now();
    // The shapes are the same as before; this call is here to be timed.
    mesh.Update({{0, 0, 12}, {1, 1, 1}}, hall.shapes);
    const double update = since(start);

    const auto run = [&](bool isMeasured) {
        // Seeded inside the run, so that both runs draw the same places and goals.
        Random::Seed(11);
        std::vector<Walker> walkers(60);
        std::vector<int> trips(60, 0);
        std::vector<float> allowed(60, 0);
        double paths = 0, steps = 0;
        float closest = 9, detour = 0;
        int pathCount = 0;
        const auto point = [&] {
            const Vec3 p(Random::Range(-6.2f, 6.2f), 0, Random::Range(-5.0f, 24.7f));
            // A random spot may lie inside a table. The mesh has been scanned, so there is a
            // nearest point to take.
            return *mesh.NearestPoint(p);
        };
        for (Walker& walker : walkers) walker.position = point();
        for (int frame = 0; frame < 60 * 60; ++frame) {
            for (std::size_t i = 0; i < walkers.size(); ++i) {
                Walker& walker = walkers[i];
                allowed[i] -= 1 / 60.0f;
                // A new walker has no path and gets its first trip here. This has to come before
                // the check of the time allowed, which starts at zero and is already below it.
                if (!walker.path.IsValid() || walker.DistanceToEnd() < 0.1f) {
                    const Vec3 goal = point();
                    const auto begin = Clock::now();
                    const NavigationPath path = mesh.FindPath(walker.position, goal);
                    paths += since(begin);
                    ++pathCount;
                    walker.Take(path);
                    // The way back is sought after the clock has been read, so it does not count
                    // towards the time of a path.
                    detour = std::max(detour, LengthOf(path) - LengthOf(mesh.FindPath(goal, walker.position)));
                    // A path of 9 m at 1.5 m/s takes 6 s and is allowed 6 * 1.2 + 2 = 9.2 s.
                    allowed[i] = LengthOf(path) / walker.speed * 1.2f + 2;
                    ++trips[i];
                }
                // Ends the run early with words in place of positions; the check after the first
                // run looks for them.
                if (allowed[i] < 0) return std::string("somebody does not arrive");
            }
            const auto begin = Clock::now();
            // Everybody has a path by now, so only the walking is timed.
            for (Walker& walker : walkers) walker.Step(1 / 60.0f);
            steps += since(begin);
            for (const Walker& walker : walkers)
                for (const Vec3& table : hall.tables) closest = std::min(closest, Along(walker.position, table));
        }
        EXPECT_GT(std::ranges::min(trips), 2);
        EXPECT_GT(closest, 1.37f) << "somebody walks through a chair";
        if (isMeasured) {
            std::cout << fmt::format(
                "rescan {:.0f} us, update {:.0f} us, path {:.1f} us, step {:.2f} us a person, closest {:.2f} m, "
                "there and back differ by {:.2f} m\n",
                rescan, update, paths / pathCount, steps / 60 / 3600, closest, detour);
        }
        // The shortest digits that still tell two floats apart, so equal text means equal
        // positions.
        std::string end;
        for (const Walker& walker : walkers) end += fmt::format("{} {},", walker.position.x, walker.position.z);
        return end;
    };
    const std::string first = run(true);
    EXPECT_THAT(first, testing::Not(testing::HasSubstr("arrive")));
    EXPECT_EQ(run(false), first);
}
}  // namespace
