/*
 * Checks the tools that draw lines, faces, labels and frame rates, and those that keep log lines
 * in memory or in a file. What is drawn lands in DebugShapes, which holds the shapes of the
 * current frame, so the tests count its vertices before the next frame begins. The log tools get
 * their lines by direct calls or through Log and are read back as text, while LogCapture counts
 * the messages that the tools give out themselves.
 */
#include <gmock/gmock.h>

#include <numbers>

#include "debug/draw/DebugDraw.h"
#include "debug/draw/DebugFloatingText.h"
#include "debug/draw/FrameRateTracker.h"
#include "debug/log/DebugLogSerializer.h"
#include "debug/log/LogBuffer.h"
#include "debug/log/LogData.h"
#include "debug/spawn/AnimationInstancing.h"
#include "platform/frame/Clock.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/scene/Resources.h"
#include "platform/scene/Scenes.h"
#include "platform/ui/RichText.h"
#include "platform/world/DebugShapes.h"
#include "platform/world/FigureRenderer.h"
#include "tests/support/TestDevice.h"

using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;

namespace {
class DebugToolsTest : public testing::Test {
protected:
    DebugToolsTest() { Resources::AddFolder("tests/scenes/debug"); }

    // Two vertices make one line.
    static std::size_t LineCount() { return DebugShapes::Lines().size() / 2; }
    // Adds up the triangles, each as half the length of the cross product of two sides. The order
    // of the corners makes no difference, but overlapping faces count twice.
    static float FaceArea() {
        const auto corners = DebugShapes::Triangles();
        float area = 0;
        for (std::size_t i = 0; i < corners.size(); i += 3) {
            const Vec3 first = corners[i].position;
            area += glm::length(glm::cross(corners[i + 1].position - first, corners[i + 2].position - first)) / 2;
        }
        return area;
    }
    static std::string TextOf(std::string_view object) {
        return ObjectRegistry::FindObject(object)->Get<RichText>()->Text();
    }
    static std::string LogFile() { return Files::Read(*DebugLogSerializer::_sLogFilePath).value_or("no file"); }

    TestDevice device;
    LogCapture log;
    App app;
};
}  // namespace

TEST_F(DebugToolsTest, ShapesHaveTheirLinesAndLastOneFrame) {
    const struct {
        const char* shape;
        std::function<void()> draw;
        std::size_t lines;
        // Distance from the origin to the farthest line end, which shows whether sizes are taken
        // as whole or half.
        float reach;
    } cases[] = {
        {"box",
         [] {
             // The size counts from the centre: sqrt(1 + 4 + 4) = 3. Taken as whole edges it would
             // reach just 1.5.
             DebugDraw::DrawBox({}, {1, 2, 2}, {});
         },
         12, 3},
        {"star", [] { DebugDraw::DrawStar({}, 1, 5, {}); }, 24, 5},
        {"coarse circle", [] { DebugDraw::DrawCircle({}, 1, 10, {}); }, 4, 1},
        {"cylinder", [] { DebugDraw::DrawCylinder({}, 3, 8, 2, {}); }, 30, 5},
        {"rectangle", [] { DebugDraw::DrawRectangleXZ({}, 3, 4, {}, [](Vec3 point) { return point * 2.0f; }); }, 4, 5},
        {"grid", [] { DebugDraw::DrawPlane({}, UP, 10, Colour()); }, 22, std::sqrt(50.0f)},
        {"raised grid",
         [] {
             // The plane lies at height 1 and the centre is dropped onto it from 9: the corners at
             // (2, 1, 2) are 3 away.
             DebugDraw::DrawPlane4(UP * 9.0f, {0, 1, 0, -1}, 4, {});
         },
         10, 3},
        {"grid along its hint", [] { DebugDraw::DrawPlane({}, FORWARD, 10, Colour()); }, 0, 0},
        {"grid without spacing", [] { DebugDraw::DrawPlane({}, UP, 10, Colour(), {}, 0); }, 0, 0},
        {"scaled box",
         [] {
             SceneObject& space = SceneObject::Make("Space");
             // Turns the box of 1 into one of (1, 2, 2); the rotation leaves the reach at 3.
             space.SetLocalScale({1, 2, 2});
             space.SetEuler({10, 70, 0});
             DebugDraw::DrawBox({}, Vec3(1), {}, &space);
         },
         12, 3},
    };
    for (const auto& c : cases) {
        // Without a new frame the count would include the lines of the case before.
        app.Frame(0.02);
        c.draw();
        EXPECT_EQ(LineCount(), c.lines) << c.shape;
        float reach = 0;
        for (const FlatVertex& end : DebugShapes::Lines()) reach = std::max(reach, glm::length(end.position));
        EXPECT_NEAR(reach, c.reach, 1e-3) << c.shape;
    }
}

TEST_F(DebugToolsTest, AnOverrideCountsForOneWholeShape) {
    DebugDraw::DrawLineFunc(EDrawLineFunc::Gizmos);
    // Refused with a warning. Gizmos stays set, which is why the next box is hidden.
    DebugDraw::DrawLineFunc(EDrawLineFunc::Debug);
    EXPECT_EQ(log.Count(Log::Level::WARNING, "Override draw-line function already set"), 1);
    DebugDraw::DrawBox({}, Vec3(1), {});
    EXPECT_EQ(LineCount(), 0u) << "gizmos are hidden";
    DebugDraw::DrawBox({}, Vec3(1), {});
    // The override went with the whole box before. Had it covered one line, 11 more would have
    // shown up there.
    EXPECT_EQ(LineCount(), 12u);

    DebugShapes::ShowGizmos(true);
    DebugDraw::DrawLineFunc(EDrawLineFunc::Gizmos);
    DebugDraw::DrawBox({}, Vec3(1), {});
    // No frame has passed, so the counts add up: 12 + 12.
    EXPECT_EQ(LineCount(), 24u);

    DebugShapes::ShowGizmos(false);
    DebugDraw::DrawLineFunc(EDrawLineFunc::Gizmos);
    DebugDraw::DrawTriImmediate({}, UP, RIGHT, {}, {0, 0, 0, 0});
    DebugDraw::DrawLine({}, UP, {});
    // 24 + 1. If the face had left the override in place, the line would be hidden and the count
    // still 24.
    EXPECT_EQ(LineCount(), 25u) << "a face uses the override up as well";
}

TEST_F(DebugToolsTest, SectorsAreFilledHoweverFineTheyShouldBe) {
    constexpr float QUARTER = std::numbers::pi_v<float> / 2;
    for (const float inner : {0.0f, 1.0f}) {
        for (const float edgeLength : {0.2f, 0.001f}) {
            app.Frame(0.02);
            DebugDraw::DrawCircleSectorImmediate({}, NO_TURN, inner, 2, 0, QUARTER, edgeLength, {}, {0, 0, 0, 0});
            // Angle / 2 * (outer² - inner²), about 3.14 for the full sector and 2.36 for the ring.
            // The faces cut the arcs short, hence the 6 percent.
            const float area = QUARTER / 2 * (4 - inner * inner);
            EXPECT_NEAR(FaceArea(), area, area * 0.06f) << inner << " " << edgeLength;
            // The outer arc is 3.14 long, so edges of 0.001 would ask for over 3000 pieces; 64
            // triangles are the limit.
            EXPECT_LE(DebugShapes::Triangles().size(), 3u * 64);
            EXPECT_EQ(LineCount(), 0u);
        }
    }
}

TEST_F(DebugToolsTest, LabelsFaceTheCameraAndGoWithTheFrame) {
    SceneObject& camera = SceneObject::Make("Camera");
    camera.SetEuler({0, 90, 0});
    for (int i = 0; i < 20; ++i) DebugFloatingText::Draw(UP, RIGHT, "here", {}, camera);
    const auto labels = ObjectRegistry::FindAll<DebugFloatingText>();
    ASSERT_EQ(labels.size(), 20u);
    // The offset is in the camera's own axes: turned by 90 degrees, its right is the world's
    // -FORWARD.
    EXPECT_LT(glm::distance(labels[0]->Object().Position(), UP - FORWARD), 1e-4);
    EXPECT_LT(AngleBetween(labels[0]->Object().Forward(), RIGHT), 0.1);
    app.Frame(0.02);
    EXPECT_TRUE(ObjectRegistry::FindAll<DebugFloatingText>().empty());

    ASSERT_TRUE(Scenes::Load("debug-drawing"));
    int shownWhileDrawing = 0;
    // Counted in the DRAW phase, as the labels have gone once the frame is over. Twelve per frame
    // means none are left from the frame before.
    app.On(App::Phase::DRAW,
           [&] { shownWhileDrawing += static_cast<int>(ObjectRegistry::FindAll<DebugFloatingText>().size()); });
    for (int i = 0; i < 5; ++i) app.Frame(0.02);
    EXPECT_EQ(shownWhileDrawing, 5 * 12);
    EXPECT_EQ(log.Problems(), "");
}

TEST_F(DebugToolsTest, TheTrackerCountsFramesOfRealTime) {
    TovixEngine::FrameRateTracker tracker(-1);
    Clock::SetScale(0);
    app.Frame(1 / 60.0);
    tracker.Update();
    // One frame gives 2, which fits a count over half a second: 1 / 0.5.
    EXPECT_EQ(tracker._pCurrentFps(), 2);
    for (int i = 0; i < 40; ++i) {
        app.Frame(1 / 60.0);
        tracker.Update();
    }
    EXPECT_NEAR(tracker._pCurrentFps(), 60, 2);
    for (int i = 0; i < 80; ++i) {
        // One frame in four is drawn, so 60 / 4 = 15. The 80 frames last long enough for the
        // earlier ones to drop out.
        app.SetFrameDrawn(i % 4 == 0);
        app.Frame(1 / 60.0);
        tracker.Update();
    }
    EXPECT_NEAR(tracker._pCurrentFps(), 15, 2) << "the others are not seen";
}

TEST_F(DebugToolsTest, TwoThousandFiguresAreSpawnedAndWalk) {
    ASSERT_TRUE(Scenes::Load("spawn-test"));
    app.RunFor(3.9, 1 / 32.0);
    EXPECT_EQ(TextOf("Units"), "0 Units");
    EXPECT_EQ(TextOf("Rate"), "32 FPS");
    app.RunFor(1, 1 / 32.0);
    EXPECT_EQ(TextOf("Units"), "2000 Units");

    const auto figures = ObjectRegistry::FindAll<AnimationInstancing>();
    // One more than the label says, so the scene has a figure besides those spawned.
    ASSERT_EQ(figures.size(), 2001u);
    SceneObject& last = figures.back()->Object();
    const auto leg = [&] {
        // Takes the joint into the figure's own space, so that walking across the ground does not
        // count, and compares its second column, the y axis.
        return (glm::inverse(last.WorldMatrix()) * last.Get<FigureRenderer>()->JointPlace("legL"))[1];
    };
    const Vec4 before = leg();
    app.RunFor(0.2);
    EXPECT_GT(glm::distance(before, leg()), 0.01f);
    EXPECT_EQ(log.Problems(), "");
}

TEST_F(DebugToolsTest, TheRingKeepsTheNewestEntriesThatFit) {
    LogBuffer ring(EBufferSize::TEST, false);
    for (int i = 0; i < 50; ++i) {
        ring.Log("a" + std::to_string(i));
        ring.LogWarning("café");
        ring.LogError("🍔 cold");
        // Checks the end alone, because how many older entries still fit changes as the ring
        // wraps. The accent and the burger take several bytes and must not be cut.
        EXPECT_THAT(ring.ToString(), EndsWith(fmt::format("a{}\nWARN: café\nERROR: 🍔 cold\n", i)));
    }
    const std::string longest(28, 'x');
    // 28 characters just fit and push out the rest; with 29 the message is refused and the ring
    // keeps its content.
    ring.Log(longest);
    ring.Log(longest + "x");
    EXPECT_EQ(ring.ToString(), longest + "\n");
    EXPECT_EQ(log.Count(Log::Level::ERROR, "[LogBuffer] message too long"), 1);

    ring.LogWarning("hot");
    ring.DumpToEngineLog("old: ", true);
    EXPECT_EQ(log.Count(Log::Level::WARNING, "old: hot"), 1);
    EXPECT_EQ(ring.ToString(), "");

    LogBuffer large(EBufferSize::_128K, true);
    // Longer than 65,535, the most a 16-bit length could hold.
    const std::string novel(70'000, 'y');
    large.Log(novel);
    EXPECT_EQ(large.ToString(), "@0: " + novel + "\n");
}

TEST_F(DebugToolsTest, TheLineStoreUsesItsOldestLineAgain) {
    struct Viewer : std::enable_shared_from_this<Viewer> {
        void OnAdded(const LogData::ILine& line) { told.push_back("+" + line._pPartMessage()); }
        void OnRemoved(const LogData::ILine& line) { told.push_back("-" + line._pFullMessage()); }
        std::vector<std::string> told;
    };
    const auto viewer = std::make_shared<Viewer>();
    // Room for two lines, with part messages of three characters.
    LogData store(2, 3);
    store._pOnLineAdded.Add<&Viewer::OnAdded>(*viewer);
    store._pOnLineRemoved.Add<&Viewer::OnRemoved>(*viewer);
    store._pLineFilter([](auto, auto, Log::Level level) { return level != Log::Level::WARNING; });

    for (const char* message : {"A", "B", "éclair"}) store.OnLog(message, "", Log::Level::INFO);
    // Neither a filtered nor a paused line may reach the store, so they push nothing out and the
    // viewer hears nothing of them.
    store.OnLog("filtered", "", Log::Level::WARNING);
    store._pIsLoggingPaused(true);
    store.OnLog("paused", "", Log::Level::INFO);
    EXPECT_EQ(store._pLastLine()->_pFullMessage(), "éclair");
    EXPECT_EQ(store.GetEnumerator().front()->_pFullMessage(), "B");
    store.Reset();
    // A full store gives up its oldest line before it adds the new one. "écl" is three characters
    // though four bytes, and Reset removes from the oldest on.
    EXPECT_THAT(viewer->told, ElementsAre("+A", "+B", "-A", "+écl", "-B", "-éclair"));
    EXPECT_EQ(store._pLastLine(), nullptr);

    // With room for no lines there is no oldest one to use again, and adding must leave the store
    // empty.
    LogData none(0, 3);
    none.AddLine("A", "", Log::Level::INFO);
    EXPECT_EQ(none._pLastLine(), nullptr);
}

TEST_F(DebugToolsTest, TheLogFileTellsWhoSaidWhatAndHowItEnded) {
    SceneObject& first = SceneObject::Make("Log");
    first.Add<DebugLogSerializer>().OnLog("plain", "one line", Log::Level::INFO);
    // An exception is written out at once, so the file can be read without running a frame.
    Log::Exception("burnt");
    EXPECT_THAT(LogFile(), testing::MatchesRegex("plain\r\n\r\nburnt\r\n[^\r]*DrawAndLogTest.cpp:[0-9]+\\)\r\n\r\n"
                                                 "Exception detected! Flushing log file!\r\n\r\n"));
    SceneObject::Destroy(first);
    app.Frame(0.02);
    EXPECT_THAT(LogFile(), EndsWith("External Message Handler destroyed [OnDestroy]\r\n\r\n"));

    SceneObject::Make("Log").Add<DebugLogSerializer>();
    app.SetFocus(false);
    app.SetPaused(true);
    // The whole file: the new serializer has begun it afresh, and losing the focus adds no note of
    // its own.
    EXPECT_EQ(LogFile(), "Application was paused!\r\n\r\n");
    app.SetPaused(false);
    Log::Info("back");
    app.Frame(0.02);
    EXPECT_THAT(LogFile(), HasSubstr("back"));
    app.SaveForQuit();
    // The quit note must stay the last entry, whatever is logged afterwards.
    Log::Info("too late");
    EXPECT_THAT(LogFile(), EndsWith("[OnApplicationQuit]\r\n\r\n"));
}
