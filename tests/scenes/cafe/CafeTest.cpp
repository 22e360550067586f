#include <gmock/gmock.h>

#include "life/ShowGuest.h"
#include "life/ShowHost.h"
#include "life/TouchCamera.h"
#include "platform/base/Log.h"
#include "platform/base/Random.h"
#include "platform/frame/App.h"
#include "platform/input/Input.h"
#include "platform/input/Screen.h"
#include "platform/object/World.h"
#include "platform/walking/WalkingGround.h"

namespace {
constexpr double FRAME = 1 / 30.0;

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
    const std::vector<Ref<ShowPerson>> people = World::FindAll<ShowPerson>();
    ASSERT_EQ(people.size(), 53u);  // and seven who stay at their place
    const NavigationMesh& ground = WalkingGround::Active()->Mesh();
    int farthestOff = 0;
    double longestWay = 0;
    for (double time = 0; time < 180; time += FRAME) {
        app.Frame(FRAME);
        for (const Ref<ShowPerson>& person : people) {
            longestWay = std::max(longestWay, person->SecondsOnTheWay());
            if (person->SecondsOnTheWay() > 40 && int(time * 30) % 30 == 0) printf("stuck %s %.2f %.2f t %.1f way %.1f\n", person->Name().c_str(), person->Position().x, person->Position().z, time, person->SecondsOnTheWay());
            if (int(time * 30 + 0.5) == 1800 && person->SecondsOnTheWay() == 0 && !person->IsOffTheFloor()) printf("idle %s %.2f %.2f t %.1f\n", person->Name().c_str(), person->Position().x, person->Position().z, time);
            if (person->IsOffTheFloor()) continue;
            const Vec3 at = person->Position(), nearest = *ground.NearestPoint(at);
            const float off = glm::distance(Vec2(at.x, at.z), Vec2(nearest.x, nearest.z));
            if (off > 0.25f) printf("%s %.2f %.2f off %.2f t %.1f\n", person->Name().c_str(), at.x, at.z, off, time);
            farthestOff = std::max(farthestOff, static_cast<int>(off * 100));
        }
    }
    EXPECT_LT(longestWay, 40) << "somebody is stuck, or walks in circles";
    int meals = 0, without = 0;
    for (const Ref<ShowGuest>& guest : World::FindAll<ShowGuest>()) {
        meals += guest->Meals();
        without += guest->Meals() == 0;
    }
    EXPECT_GT(meals, 90);
    EXPECT_LT(without, 8);
}
}  // namespace
TEST_F(CafeTest, Debug) {
    const NavigationMesh& ground = WalkingGround::Active()->Mesh();
    for (auto [a, b] : {std::pair(Vec3(1.2f, 0, 23.2f), Vec3(0, 0, 26.9f)), std::pair(Vec3(-4.3f, 0, 24.6f), Vec3(0, 0, 4.6f))}) {
        for (Vec3 c : ground.FindPath(a, b).corners) {
            Vec3 n = *ground.NearestPoint(c);
            printf("corner %.2f %.2f (%.2f) off %.2f\n", c.x, c.z, c.y, glm::distance(Vec2(c.x, c.z), Vec2(n.x, n.z)));
        }
    }
    for (float z = 23; z < 27; z += 0.2f) {
        for (float x = -2; x < 2; x += 0.1f) { Vec3 n = *ground.NearestPoint({x, 0, z}); printf("%c", glm::distance(Vec2(x, z), Vec2(n.x, n.z)) < 0.01f ? '.' : '#'); }
        printf("  %.1f\n", z);
    }
}
