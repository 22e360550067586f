#include "core/helpers/Utils.h"
#include "platform/base/Log.h"
#include "platform/frame/App.h"
#include "platform/frame/Clock.h"
#include "platform/input/Screen.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/render/Display.h"
#include "platform/ui/Button.h"
#include "platform/world/Camera.h"
#include "platform/world/FigureRenderer.h"
#include "platform/world/WorldView.h"
#include "tests/toolbox/Near.h"
#include "toolbox/geometry/GeometryExtensions.h"
#include "toolbox/physics/JointExtensions.h"
#include "toolbox/physics/PhysicsJoint.h"
#include "toolbox/physics/RigidBody.h"
#include "toolbox/scene/HierarchyExtensions.h"
#include "toolbox/scene/InvokeExtensions.h"
#include "toolbox/scene/MeshExtensions.h"

using testing::ElementsAre;
using testing::IsEmpty;
namespace Impulses = TovixPhysics::PhysicsHelper;

namespace {
struct EggTimer : Component {
    void Ring() { ++rings; }
    void Tick() { ++ticks; }
    static inline int rings, ticks;
};

class SceneHelpersTest : public testing::Test {
protected:
    SceneHelpersTest() { EggTimer::rings = EggTimer::ticks = 0; }

    static SceneObject& Below(SceneObject& parent, const char* name) { return SceneObject::Make(name, &parent); }
    static RigidBody& Body(Vec3 position = Vec3(0), SceneObject* parent = nullptr) {
        RigidBody& body = SceneObject::Make("Body", parent).Add<RigidBody>();
        body.SetPosition(position);
        return body;
    }
    static PhysicsJoint& Join(const Component& own, Ref<RigidBody> connected) {
        PhysicsJoint& joint = own.Object().Add<PhysicsJoint>();
        joint.SetConnectedBody(connected);
        joint.SetBreakForce(50);
        return joint;
    }
    template <class Renderer = ModelRenderer>
    Renderer& Show(const char* model, Vec3 local) {
        Renderer& renderer = Below(root, model).Add<Renderer>();
        renderer.SetModel(model);
        renderer.Object().SetLocalPosition(local);
        return renderer;
    }

    LogCapture log;
    App app;
    SceneObject& root = SceneObject::Make("Root");
    EggTimer& timer = root.Add<EggTimer>();
};

TEST_F(SceneHelpersTest, CallsInGameTimeRepeatUntilTheirMethodIsCancelled) {
    Extensions::Invoke<&EggTimer::Ring>(timer, 1);
    Extensions::InvokeRepeating<&EggTimer::Tick>(timer, 0.1f, 0.5f);
    Extensions::Invoke<&EggTimer::Tick>(timer, 2);
    app.RunFor(0.8);
    EXPECT_EQ(std::pair(timer.rings, timer.ticks), std::pair(0, 2));
    Extensions::CancelInvoke<&EggTimer::Tick>(timer);
    Extensions::CancelInvoke<&EggTimer::Ring>(root.Add<EggTimer>());
    app.RunFor(3);
    EXPECT_EQ(std::pair(timer.rings, timer.ticks), std::pair(1, 2));
}

TEST_F(SceneHelpersTest, FramesAndRealSecondsPassWhileTheGameIsFrozen) {
    Clock::SetScale(0);
    app.Frame(0.02);
    Extensions::Invoke<&EggTimer::Ring>(timer, 0.01f);
    std::vector<long long> frames;
    const auto note = [&, start = Clock::Frame()] { frames.push_back(Clock::Frame() - start); };
    for (const int wait : {3, 1, 0, -1}) Extensions::Invoke_AfterFrames(timer, note, wait);
    for (const float wait : {0.09f, 0.0f}) Extensions::Invoke_TimeScaleIndependent(timer, note, wait);
    EXPECT_THAT(frames, ElementsAre(0, 0, 0));
    for (int i = 0; i < 10; ++i) app.Frame(0.02);
    EXPECT_THAT(frames, ElementsAre(0, 0, 0, 1, 3, 5));
    EXPECT_EQ(timer.rings, 0);
}

TEST_F(SceneHelpersTest, ADestroyedComponentIsNeverCalled) {
    Extensions::Invoke<&EggTimer::Ring>(timer, 0);
    Extensions::Invoke_AfterFrames(
        timer, [] { ++EggTimer::rings; }, 1);
    Ref<SceneObject> object = root;
    Extensions::hardDestroySceneObject(object);
    EXPECT_FALSE(object);
    app.RunFor(1);
    EXPECT_EQ(EggTimer::rings, 0);
    EXPECT_THAT(ObjectRegistry::Current().Roots(), IsEmpty());
}

TEST_F(SceneHelpersTest, TreesAreSearchedAndMarked) {
    SceneObject& deep = Below(Below(Below(root, "A"), "B"), "X");
    Below(Below(root, "C"), "X");
    EXPECT_EQ(Extensions::GetFullName(*Extensions::FindChildDeep(root, "X"), '.'), ".Root.A.B.X");
    Below(root, "X");
    EXPECT_EQ(Extensions::GetFullName(*Extensions::FindChildDeep(root, "X")), "/Root/X");
    EXPECT_FALSE(Extensions::FindChildDeep(root, "Root"));

    deep.SetActive(false);
    Extensions::SetLayerRecursively(root, 31);
    Extensions::SetLayerRecursively(root, 40);
    Extensions::SetTagRecursively(root, "Tag");
    EXPECT_EQ(std::pair(deep.Layer(), deep.Tag()), std::pair(40, std::string("Tag")));
    EXPECT_EQ(log.Count(Log::Level::INFO, "Layer: "), 1);
}

TEST_F(SceneHelpersTest, ComponentsAreAddedOnceAndCopiesTellWhatTheyLack) {
    int added = 0;
    for (int i = 0; i < 2; ++i) Extensions::EnsureComponent<RigidBody>(timer, [&](RigidBody&) { ++added; });
    EXPECT_EQ(added, 1);

    EXPECT_TRUE(Extensions::Instantiate<Button>("kit/button"));
    EXPECT_FALSE(Extensions::Instantiate<RigidBody>("kit/button"));
    EXPECT_FALSE(Extensions::Instantiate<Button>("nothing"));
    EXPECT_EQ(ObjectRegistry::FindAll<Button>().size(), 2u);
    EXPECT_EQ(log.Count(Log::Level::ERROR, "does not have component \"RigidBody\" attached"), 1);
    EXPECT_EQ(log.Count(Log::Level::ERROR, "Couldn't load prefab \"nothing\" from resources"), 1);
}

TEST_F(SceneHelpersTest, MeshesAreMeasuredAndDrawnInTheObjectsOwnSpace) {
    root.SetPosition({100, 0, 0});
    root.SetEuler({0, 90, 0});
    Show<FigureRenderer>("waiter", {0, 0, -20}).Object().SetLayer(2);
    Show("bin", {5, 0, 0}).Object().SetLayer(3);
    Show("bench", {0, 9, 0}).Object().SetActive(false);
    const Bounds bin = WorldView::Models().Get("bin").bounds;
    EXPECT_THAT(Extensions::GetLocalMeshBounds(root).low, IsAt(0, std::min(bin.low.y, 0.0f), bin.low.z));
    EXPECT_THAT(Extensions::GetLocalMeshBounds(root).high, IsNear(bin.high + Vec3(5, 0, 0)));

    Camera& camera = SceneObject::Make("Camera").Add<Camera>();
    const auto draws = Extensions::ListDraws(root, glm::scale(Mat4(1), Vec3(2)), &camera, 8);
    ASSERT_EQ(draws.size(), 2u);
    EXPECT_THAT(Vec3(draws[0].matrix[3]), IsAt(10, 0, 0));
    EXPECT_TRUE(draws[0].layer == 8 && draws[0].camera);
    EXPECT_TRUE(draws[1].layer == 2 && !draws[1].camera) << "the figure";
    EXPECT_EQ(Extensions::ListDraws(root, Mat4(1))[0].layer, 3);
}

TEST_F(SceneHelpersTest, ADrawnCopyIsInOnePictureOfItsCamera) {
    const auto display = Display::Open({.width = 32, .height = 32, .isOffscreen = true});
    ASSERT_TRUE(display);
    WorldView::Open({.cacheFolder = {}});
    Screen::Set({32, 32});
    Camera& unused = SceneObject::Make("Unused").Add<Camera>();
    Camera& camera = SceneObject::Make("Camera").Add<Camera>();
    Show("bin", Vec3(0));
    root.SetPosition({0, 0, -100});
    const auto picture = [&] {
        WorldView::Draw();
        return display->Read().pixels;
    };
    const auto empty = picture();
    Extensions::Draw(root, {0, -0.3f, 2}, NO_TURN, Vec3(1), &camera);
    EXPECT_TRUE(picture() != empty);
    Extensions::Draw(root, {0, -0.3f, 2}, NO_TURN, Vec3(1), &unused);
    EXPECT_TRUE(picture() == empty);
    WorldView::Close();
}

TEST_F(SceneHelpersTest, LeftOverIndicesMakeNoTriangle) {
    const std::uint32_t indices[] = {0, 1, 2, 2, 1, 3, 4};
    std::string seen;
    Extensions::ForEachTriangle(indices, [&](auto... numbers) { seen += fmt::format("{}{}{}{} ", numbers...); });
    EXPECT_EQ(seen, "0012 1213 ");
    EXPECT_EQ(Extensions::FindTriangle(indices, [](int, auto... corners) { return ((corners == 3) || ...); }), 1);
    EXPECT_EQ(Extensions::FindTriangle(indices, [](int, auto... corners) { return ((corners == 4) || ...); }), -1);
    EXPECT_EQ(Extensions::FindTriangle(indices, {}), -1);
}

TEST_F(SceneHelpersTest, BodiesAreConnectedBothWaysAndRingsEnd) {
    const Ref<RigidBody> body = Body(), c = Body(), d = Body(), e = Body();
    Join(*body, c);
    Join(*body, d);
    Join(*e, body);
    Join(*e, nullptr);
    Join(timer, body);
    EXPECT_THAT(Extensions::GetConnectedBodies(*body), ElementsAre(e, d, c));
    EXPECT_THAT(Extensions::GetConnectedBodies(*c), ElementsAre(body, e, d));
    Join(*c, d);
    EXPECT_THAT(Extensions::GetConnectedBodies(*body), ElementsAre(e, d, c));
    e->Object().SetLayer(4);
    EXPECT_THAT(Extensions::GetConnectedBodies(*body, 1 << 4), ElementsAre(e));
    EXPECT_THAT(Extensions::GetConnectedBodies(*body, 0), IsEmpty());
}

TEST_F(SceneHelpersTest, AMoveTakesTheOthersAlongAndTheirJointsHoldForTwoSteps) {
    RigidBody& trailer = Body({0, 0, -2});
    RigidBody& lorry = Body();
    RigidBody& load = Body({0, 1, -3}, &trailer.Object());
    const PhysicsJoint& hitch = Join(trailer, lorry);
    Join(load, lorry);
    Extensions::MoveTo(lorry, {10, 0, 0}, FromEuler({0, 90, 0}));
    EXPECT_THAT(trailer.Position(), IsAt(8, 0, 0));
    EXPECT_THAT(load.Position(), IsAt(7, 1, 0));
    EXPECT_THAT(load.Object().Forward(), IsAt(1, 0, 0));

    // A second move meanwhile must not leave it unbreakable for good.
    std::vector<bool> isUnbreakable;
    for (int step = 0; step < 3; ++step) {
        app.Frame(Clock::FIXED_STEP + 1e-4);
        if (step == 0) Extensions::MoveTo(lorry, Vec3(0), NO_TURN);
        isUnbreakable.push_back(std::isinf(hitch.BreakForce()));
    }
    EXPECT_THAT(isUnbreakable, ElementsAre(true, true, false));

    Extensions::MoveTo(lorry, Vec3(0), NO_TURN);
    SceneObject::Destroy(lorry.Object());
    SceneObject::Destroy(load.Object());
    app.RunFor(0.1);
    EXPECT_EQ(hitch.BreakForce(), 50) << "also when what was moved has gone";
}

TEST_F(SceneHelpersTest, ImpulsesAndOverlaps) {
    EXPECT_EQ(Impulses::CalculateCollisionImpulse(1, 1, 5, 1, 0.5f), -3);
    EXPECT_EQ(Impulses::CalculateBrakingImpulse(1, 1, 5, 1, 10), -2);
    EXPECT_EQ(Impulses::CalculateBrakingImpulse(1, 1, 1, 5, 1), 1);
    EXPECT_EQ(Impulses::CalculateFrictionImpulse(1, 1, 5, 1, -2, 0.25f), -0.5f);

    const Bounds b = Extensions::BoundsAround(Vec3(0), Vec3(0.5f));
    for (const Vec3 side : {UP, -UP, RIGHT, -RIGHT, FORWARD, -FORWARD}) {
        for (const float apart : {0.9f, 1.0f, 1.5f}) {
            Vec3 normal;
            float depth;
            const Bounds a = Extensions::BoundsAround(side * apart, Vec3(0.5f));
            EXPECT_EQ(Impulses::DoBoundsCollisionTest(a, b, normal, depth), apart <= 1);
            EXPECT_THAT(normal, IsNear(side));
            EXPECT_NEAR(depth, 1 - apart, 1e-5);
        }
    }

    const std::tuple<Vec2, Vec2, bool, float> rays[] = {{{-5, 0}, {1, 0}, true, 4},  {{0, 0}, {1, 0}, true, 0},
                                                        {{-5, 0}, {0, 1}, false, 0}, {{5, 0}, {1, 0}, false, -6},
                                                        {{-5, 0}, {2, 0}, true, 2},  {{0, 0}, {0, 0}, false, 0}};
    for (const auto& [start, direction, hits, distance] : rays) {
        float found = 9;
        EXPECT_EQ(Impulses::DoRayCircleTest(start, direction, Vec2(0), 1, found), hits);
        EXPECT_EQ(found, distance);
    }
}

TEST(UtilsTest, SizesLabelsAndPlainPictures) {
    const std::pair<long long, const char*> sizes[] = {
        {0, "0.0 B"}, {1023, "1023.0 B"}, {1536, "1.5 KB"}, {-2048, "-2.0 KB"}, {1LL << 50, "1024.0 TB"}};
    for (const auto& [bytes, text] : sizes) EXPECT_EQ(Utils::MemSizeToString(bytes), text);
    EXPECT_EQ(Utils::MemSizeToString(1024, "0.0", 3), "1.0 KB ");
    const std::tuple<long long, const char*, const char*> formats[] = {
        {1000, "0.##", "1000 B"}, {1536, "0.##", "1.5 KB"}, {1020, "#,0.0#", "1,020.0 B"}, {1536, "0", "2 KB"}};
    for (const auto& [bytes, format, text] : formats) EXPECT_EQ(Utils::MemSizeToString(bytes, format), text);

    const std::pair<const char*, const char*> labels[] = {{"_myFieldName", "My Field Name"},
                                                          {"value2", "Value 2"},
                                                          {"ABCValue", "ABCValue"},
                                                          {"m_Speed", "M_Speed"},
                                                          {"___", ""}};
    for (const auto& [name, label] : labels) EXPECT_EQ(Utils::FormatLikeInspectorVariable(name), label);
    EXPECT_THAT(Utils::GetSolidTexture({1, 0, 0.2f, 1}, 1, 2)->pixels, ElementsAre(255, 0, 51, 255, 255, 0, 51, 255));
}
}  // namespace
