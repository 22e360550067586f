#include "core/maths/MathHelper.h"
#include "platform/frame/App.h"
#include "platform/input/Screen.h"
#include "platform/ui/Canvas.h"
#include "platform/world/Camera.h"
#include "platform/world/ModelRenderer.h"
#include "tests/toolbox/Near.h"
#include "toolbox/geometry/EngineTransformRotationWrapper.h"
#include "toolbox/geometry/GeometryExtensions.h"
#include "toolbox/geometry/LineMaths.h"
#include "toolbox/geometry/SimEqSolver.h"
#include "toolbox/geometry/SimpleTransform.h"
#include "toolbox/geometry/Transform2d.h"
#include "toolbox/geometry/VectorMaths.h"

namespace {
constexpr float QUARTER_TURN = MathHelper::TAU / 4;

class GeometryTest : public testing::Test {
protected:
    GeometryTest() {
        Screen::Set({1000, 1000});
        turned.SetPosition({1, 0, 0});
        turned.SetEuler({0, 90, 0});
        // It sees from -5 to 5, with 100 pixels to the metre.
        camera.SetOrthographic(true);
    }

    App app;
    /// At (1, 0, 0), looking along x.
    SceneObject& turned = SceneObject::Make("Turned");
    Camera& camera = SceneObject::Make("Camera").Add<Camera>();
};

TEST_F(GeometryTest, TheLocalPositionIsTurnedWithThePoint) {
    turned.SetLocalScale({2, 1, 3});
    EXPECT_THAT(Extensions::LocalTransformPoint(turned, Vec3(0)), IsAt(0, 0, -1));
    EXPECT_THAT(Extensions::LocalTransformPoint(turned, {1, 1, 1}), IsAt(3, 1, -3));
    EXPECT_THAT(Extensions::LocalTransformVector(turned, {1, 1, 1}), IsAt(3, 1, -2));
    EXPECT_THAT(Extensions::LocalTransformDirection(turned, {1, 1, 1}), IsAt(1, 1, -1));
    EXPECT_THAT(Extensions::WrapAngles({180, -190, 540}), IsAt(-180, 170, -180));
    EXPECT_EQ(Extensions::MagnitudeXZ({3, 100, 4}), 5);
}

TEST_F(GeometryTest, TheTestsOfTheViewDifferAtItsEdges) {
    const struct {
        Vec3 point;
        float margin;
        bool isInFrustum, isInView, isOnScreen;
    } cases[] = {{{0, 0, 5}, 0.1f, true, true, true},      {{4.5f, 0, 5}, 0.1f, false, true, true},
                 {{5.5f, 0, 5}, 0.1f, false, true, false}, {{0, 6.5f, 5}, 0.1f, false, false, false},
                 {{-5, 0, 5}, 0, false, false, true},      {{0, 0, -5}, 0, false, false, true}};
    for (const auto& c : cases) {
        SCOPED_TRACE(VectorParts::ToString(c.point));
        EXPECT_EQ(Extensions::IsPointInFrustrum(camera, c.point, c.margin), c.isInFrustum);
        EXPECT_EQ(Extensions::IsInView(camera, c.point, c.margin), c.isInView);
        EXPECT_EQ(Extensions::IsOnScreen(c.point, &camera), c.isOnScreen);
    }
    EXPECT_FALSE(Extensions::IsOnScreen({0, 0, 5}, nullptr));
}

TEST_F(GeometryTest, BoxesAndModelsAreSeenWhenAnyOfThemIs) {
    const Bounds atTheEdge = Extensions::BoundsAround({5.5f, 0, 5}, {1, 2, 3});
    EXPECT_TRUE(Extensions::AreBoundsInView(camera, atTheEdge));
    EXPECT_FALSE(Extensions::AreBoundsInView(camera, Extensions::BoundsAround({6.5f, 0, 5}, Vec3(1))));
    EXPECT_THAT(Extensions::WorldToScreenBounds(camera, atTheEdge).low, IsAt(950, 300, 2));
    EXPECT_THAT(Extensions::WorldToScreenBounds(camera, atTheEdge).high, IsAt(1150, 700, 8));

    ModelRenderer& bin = SceneObject::Make("Bin").Add<ModelRenderer>();
    bin.SetPosition({5.1f, 0, 5});
    EXPECT_FALSE(RendererExtensions::IsVisibleFrom(bin, camera)) << "without a model";
    bin.SetModel("bin");
    EXPECT_TRUE(RendererExtensions::IsVisibleFrom(bin, camera));
    EXPECT_TRUE(Extensions::IsInfrontOf(bin, camera, 4.9f));
    EXPECT_FALSE(Extensions::IsInfrontOf(bin, camera, 5));
    bin.SetPosition({7, 0, 5});
    EXPECT_FALSE(RendererExtensions::IsVisibleFrom(bin, camera));
}

TEST_F(GeometryTest, AScreenRectangleCountsFromEitherEdge) {
    Screen::Set({540, 960});
    UiRect& rect = SceneObject::Make("Box", &SceneObject::Make("Canvas").Add<Canvas>().Object()).Add<UiRect>();
    rect.SetInsetAndSize(UiRect::Edge::TOP, 100, 200);
    app.Frame(0.02);
    EXPECT_NEAR(Extensions::GetScreenSpaceRect(rect, true).y, 810, 0.01);
    EXPECT_NEAR(Extensions::GetScreenSpaceRect(rect, false).y, 50, 0.01);
    EXPECT_EQ(Extensions::Combine({0, 0, 10, 10}, Extensions::Translate({0, 0, 10, 10}, 5, -5)), (Rect{0, -5, 15, 15}));
}

TEST_F(GeometryTest, VectorsAreTurnedAndTakenApart) {
    EXPECT_THAT(MathHelper::RotateVector2({1, 0}, QUARTER_TURN), IsAt(0, 1));
    EXPECT_THAT(MathHelper::RotateVector3({1, 2, 0}, UP, QUARTER_TURN), IsAt(0, 2, -1));
    EXPECT_THAT(MathHelper::RotateExtents2({1, 2}, -QUARTER_TURN), IsAt(2, 1));
    EXPECT_THAT(MathHelper::ClipVector3({1, 2, 3}, UP * 2.0f), IsAt(1, -6, 3));
    EXPECT_THAT(MathHelper::TripleProduct({1, 2, 3}, {4, 5, 6}, {7, 8, 10}), IsAt(-12, 9, -2));
    EXPECT_THAT(MathHelper::GetUphillVector(UP), IsAt(0, 0, 0));
    EXPECT_THAT(MathHelper::GetUphillVector({-0.6f, 0.8f, 0}), IsAt(0.8f, 0.6f, 0));
    EXPECT_THAT(MathHelper::GetBoxMaxCorner(NO_TURN, Vec3(0)), IsAt(1, 1, 1));
    EXPECT_THAT(MathHelper::GetBoxMaxCorner(turned.Rotation(), {1, -1, 1}), IsAt(-1, -1, 1));
    const std::pair<Vec3, Vec3> perpendiculars[] = {{RIGHT, UP}, {UP, FORWARD}, {FORWARD, RIGHT}, {Vec3(0), Vec3(0)}};
    for (const auto& [of, wanted] : perpendiculars) EXPECT_THAT(MathHelper::GeneratePerpVector3(of), IsNear(wanted));
}

TEST_F(GeometryTest, BoxesGoOutOfASpaceAndBack) {
    // Takes x to y, y to z and z to x: unlike a quarter turn, not its own transpose.
    turned.SetRotation(glm::angleAxis(MathHelper::TAU / 3, Normalised(Vec3(1))));
    const auto check = [](const auto& space) {
        const Bounds out = MathHelper::TransformBounds(space, Extensions::BoundsAround({0, 0, 4}, {1, 2, 3}));
        EXPECT_THAT(out.Centre(), IsAt(5, 0, 0));
        EXPECT_THAT(Extensions::Extents(out), IsAt(3, 1, 2));
        EXPECT_THAT(MathHelper::TransformExtents(space, {1, 2, 3}), IsAt(3, 1, 2));
        const Bounds back = MathHelper::InverseTransformBounds(space, out);
        EXPECT_THAT(back.Centre(), IsAt(0, 0, 4));
        EXPECT_THAT(Extensions::Extents(back), IsAt(1, 2, 3));
    };
    check(turned);
    check(SimpleTransform(turned));

    Vec3 position;
    Quat rotation;
    MathHelper::InvertTransform({1, 2, 3}, turned.Rotation(), position, rotation);
    MathHelper::CombineTransforms({1, 2, 3}, turned.Rotation(), position, rotation, position, rotation);
    EXPECT_THAT(position, IsAt(0, 0, 0));
    EXPECT_EQ(AngleBetween(rotation, NO_TURN), 0);
}

TEST_F(GeometryTest, APlaneKeepsItsPoints) {
    const Plane local = Plane::Through({0, 0, 2}, FORWARD);
    const Plane world = MathHelper::TransformPlane(&turned, local);
    EXPECT_THAT(world.normal, IsAt(1, 0, 0));
    EXPECT_NEAR(world.DistanceTo(turned.ToWorld({7, 8, 2})), 0, 1e-4);
    EXPECT_NEAR(MathHelper::InverseTransformPlane(&turned, world).distance, local.distance, 1e-4);
    EXPECT_EQ(MathHelper::TransformPlane(nullptr, local).distance, local.distance);
}

TEST_F(GeometryTest, ArcsAreAlikeOnEitherSideAndEndlessStraightAhead) {
    for (const float side : {-1.0f, 1.0f}) {
        const Vec3 destination(3 * side, 0, 4);
        EXPECT_NEAR(MathHelper::GetCircleRadius(Vec3(0), NO_TURN, destination), 6.6667, 1e-3);
        EXPECT_THAT(MathHelper::GetCircleCenter(Vec3(0), NO_TURN, destination), IsAt(-6.6667f * side, 0, 0));
        EXPECT_NEAR(MathHelper::GetArcDistance(Vec3(0), NO_TURN, destination), 2.6156, 1e-3);
    }
    for (const Vec3 straight : {FORWARD, -FORWARD, Vec3(0)}) {
        EXPECT_TRUE(std::isinf(MathHelper::GetArcDistance(Vec3(0), NO_TURN, straight)));
        EXPECT_NEAR(MathHelper::GetMaxSpeed(Vec3(0), NO_TURN, straight, 0, 1, 1, 9.81f), 313.2, 0.05);
    }
    EXPECT_NEAR(MathHelper::GetMaxSpeed(Vec3(0), NO_TURN, {3, 0, 4}, 2, 1, 1, 9.81f), 4.6156, 1e-3) << "has to brake";
    EXPECT_EQ(MathHelper::GetMaxSpeed(Vec3(0), NO_TURN, RIGHT, 0, 1, 1, 9.81f), 1);
}

TEST_F(GeometryTest, LinearSystemsAreSolvedUnlessSingular) {
    using Equations = MathHelper::SimEqSolver::Equations;
    const std::pair<Equations, std::vector<float>> cases[] = {{{{2, 1, 5}, {1, -1, 1}}, {2, 1}},
                                                              {{{1, -1, 1}, {2, 1, 5}}, {2, 1}},
                                                              {{{0, 1, 9, 29}, {2, 0, 1, 5}, {1, 5, 0, 11}}, {1, 2, 3}},
                                                              {{{0x1p-60f, 1}}, {0x1p60f}}};
    MathHelper::SimEqSolver solver;
    for (const auto& [equations, solution] : cases)
        EXPECT_THAT(solver.Solve(equations), testing::Pointee(testing::Pointwise(testing::FloatNear(1e-5f), solution)));
    for (const Equations& bad : {Equations{{0, 0, 1}, {0, 0, 2}}, {{1, 2, 3}, {2, 4, 5}}, {{1, 2, 3}, {1}}, {{1}}})
        EXPECT_EQ(solver.Solve(bad), nullptr);
}

TEST_F(GeometryTest, RootsAndClosestPointsAreZeroWithoutAnAnswer) {
    const std::pair<Vec3, std::optional<Vec2>> quadratics[] = {
        {{1, -3, 2}, Vec2(1, 2)}, {{-1, 3, -2}, Vec2(2, 1)}, {{1, 2, 1}, Vec2(-1)}, {{0, 1, 1}, {}}, {{1, 0, 1}, {}}};
    Vec2 found(9);
    for (const auto& [abc, roots] : quadratics) {
        EXPECT_EQ(MathHelper::SolveQuadratic(abc.x, abc.y, abc.z, found.x, found.y), roots.has_value());
        EXPECT_EQ(found, roots.value_or(Vec2(0)));
    }
    EXPECT_TRUE(MathHelper::ClosestPointOnLines(Vec3(0), RIGHT, {0, 1, 5}, FORWARD, found.x, found.y));
    EXPECT_THAT(found, IsAt(0, -5));
    EXPECT_TRUE(MathHelper::ClosestPointOnLines(Vec3(0), RIGHT * 2.0f, {0, 1, 4}, {1, 0, -1}, found.x, found.y));
    EXPECT_THAT(found, IsAt(2, 4));
    EXPECT_FALSE(MathHelper::ClosestPointOnLines(Vec3(0), RIGHT, UP, RIGHT, found.x, found.y));
    EXPECT_THAT(found, IsAt(0, 0));
    EXPECT_TRUE(MathHelper::ClosestPointOnLine({3, 4, 0}, Vec3(0), RIGHT, found.x));
    EXPECT_EQ(found.x, 3);
    EXPECT_FALSE(MathHelper::ClosestPointOnLine({3, 4, 0}, Vec3(0), Vec3(0), found.x));
    EXPECT_EQ(found.x, 0);
}

TEST_F(GeometryTest, AFlatTransformTurnsAndMirrors) {
    Transform2d transform({5, 5}, QUARTER_TURN);
    EXPECT_THAT(transform.TransformPoint({1, 2}), IsAt(3, 6));
    EXPECT_THAT(transform.InverseTransformPoint({3, 6}), IsAt(1, 2));
    transform.IsRightHanded(true);
    EXPECT_THAT(transform.TransformPoint({1, 2}), IsAt(7, 6));
    transform.SetIdentity();
    transform.IsRotated(true);
    EXPECT_THAT(transform.TransformPoint({1, 2}), IsAt(-1, 2));
    EXPECT_THAT(transform.Right(), IsAt(1, 0));
    EXPECT_EQ(transform.At(2, 0), 0);
    EXPECT_THROW(transform.At(0, 2), std::out_of_range);
    EXPECT_EQ(transform.ToString(), "[(0.00, 0.00),0]");
}

TEST_F(GeometryTest, SettingOneAxisTurnsTheOthersAlong) {
    using TovixEngine::IRotation3D;
    const struct {
        void (IRotation3D::*set)(Vec3);
        Vec3 to, up, forward;
    } cases[] = {{&IRotation3D::_pRight, -FORWARD * 2.0f, UP, RIGHT},
                 {&IRotation3D::_pUp, FORWARD, FORWARD, -UP},
                 {&IRotation3D::_pForward, RIGHT, UP, RIGHT},
                 {&IRotation3D::_pForward, Vec3(0), UP, FORWARD}};
    TovixEngine::EngineTransformRotationWrapper rotation(turned);
    for (const auto& c : cases) {
        rotation._pQuaternion(NO_TURN);
        (rotation.*c.set)(c.to);
        EXPECT_THAT(rotation._pUp(), IsNear(c.up));
        EXPECT_THAT(SimpleTransform(turned)[2], IsNear(c.forward));
    }
    EXPECT_THAT(SimpleTransform(turned)[-1], IsAt(0, 0, 0));
}
}  // namespace
