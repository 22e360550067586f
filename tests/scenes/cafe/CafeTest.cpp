#include <gmock/gmock.h>

#include "life/ShowGuest.h"
#include "life/ShowHost.h"
#include "platform/base/Log.h"
#include "platform/base/Random.h"
#include "platform/frame/App.h"
#include "platform/input/Input.h"
#include "platform/input/Screen.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/walking/WalkingGround.h"
#include "platform/world/Camera.h"

namespace {
constexpr double FRAME = 1 / 30.0;

float Along(Vec3 a, Vec3 b) { return glm::distance(Vec2(a.x, a.z), Vec2(b.x, b.z)); }

class CafeTest : public testing::Test {
protected:
    CafeTest() {
        Random::Seed(5);
        Screen::Set({1080, 1920});
        EXPECT_TRUE(ShowHost::Open());
        app.Frame(FRAME);
    }
    ~CafeTest() override { EXPECT_EQ(log.Problems(), ""); }

    LogCapture log;
    App app;
};

TEST_F(CafeTest, ThreeMinutesOfALunchHour) {
    const std::vector<Ref<FigureRenderer>> figures = ObjectRegistry::FindAll<FigureRenderer>();
    ASSERT_EQ(figures.size(), 60u);
    const NavigationMesh& ground = WalkingGround::Active()->Mesh();
    std::vector<Vec3> heads;
    double longestWay = 0;
    for (double time = 0; time < 180; time += FRAME) {
        app.Frame(FRAME);
        for (std::size_t i = 0; i < figures.size(); ++i) {
            const Vec3 head(figures[i]->JointPlace("head")[3]), at = figures[i]->Object().Position();
            if (heads.size() == i) heads.push_back(head);
            ASSERT_LT(glm::distance(std::exchange(heads[i], head), head), 0.25f)
                << "a jerk at " << at.x << " " << at.z << " after " << time << " s";

            const Ref<ShowPerson> person = figures[i]->Object().GetAbove<ShowPerson>();
            if (!person) continue;
            longestWay = std::max(longestWay, person->SecondsOnTheWay());
            if (person->IsOffTheFloor()) continue;
            // The ground ends an elbow's width before walls and tables.
            ASSERT_LT(Along(at, *ground.NearestPoint(at)), 0.2f)
                << person->Name() << " stands in something at " << at.x << " " << at.z << " after " << time << " s";
        }
    }
    EXPECT_LT(longestWay, 40) << "somebody is stuck, or walks in circles";
    int meals = 0;
    for (const Ref<ShowGuest>& guest : ObjectRegistry::FindAll<ShowGuest>()) meals += guest->Meals();
    EXPECT_GT(meals, 45);
}

class CafeCameraTest : public CafeTest {
protected:
    using Kind = DisplayEvent::Kind;
    void Feed(Kind kind, Vec2 position, int finger = 0) {
        Input::Feed({.kind = kind, .pointer = finger, .position = position});
        app.Frame(FRAME);
    }
    void Drag(Vec2 from, Vec2 to) {
        Feed(Kind::POINTER_DOWN, from);
        for (int i = 1; i <= 10; ++i) Feed(Kind::POINTER_MOVE, Blend(from, to, static_cast<float>(i) / 10));
        app.RunFor(1);
    }
    /// Of a point of the window, from its top left corner.
    static Vec3 FloorAt(Vec2 pixel) {
        const Ray ray = Camera::Main()->RayThroughScreen({pixel.x, Screen::Size().y - pixel.y});
        return ray.origin - ray.direction * (ray.origin.y / ray.direction.y);
    }
};

TEST_F(CafeCameraTest, TheFloorStaysUnderTheFinger) {
    const Vec3 touched = FloorAt({500, 900});
    Drag({500, 900}, {620, 1100});
    EXPECT_LT(Along(FloorAt({620, 1100}), touched), 0.2f);
    Feed(Kind::POINTER_UP, {620, 1100});

    // However far one pulls, the café stays in the picture.
    for (int i = 0; i < 5; ++i) {
        Drag({100, 300}, {1000, 1800});
        Feed(Kind::POINTER_UP, {1000, 1800});
    }
    EXPECT_LT(Along(FloorAt({540, 960}), {-4, 0, 19}), 0.05f);
}

TEST_F(CafeCameraTest, FingersAndWheelZoom) {
    const auto wheel = [&](float notches) {
        Input::Feed({.kind = Kind::WHEEL, .wheel = notches});
        app.RunFor(1);
        return Camera::Main()->FieldOfView();
    };
    const float view = Camera::Main()->FieldOfView();
    EXPECT_LT(wheel(2), view - 1);
    EXPECT_NEAR(wheel(100), 20, 0.01f);
    EXPECT_NEAR(wheel(-100), 60, 0.01f);

    Feed(Kind::POINTER_DOWN, {500, 900}, 1);
    Feed(Kind::POINTER_DOWN, {580, 900}, 2);
    Feed(Kind::POINTER_MOVE, {620, 900}, 2);
    app.RunFor(1);
    EXPECT_NEAR(Camera::Main()->FieldOfView(), 40, 0.1f);
}
}  // namespace
