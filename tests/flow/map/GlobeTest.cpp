#include <cmath>

#include "flow/map/CafeOnMap.h"
#include "flow/map/MapController.h"
#include "platform/input/Input.h"
#include "platform/object/ClassRegistry.h"
#include "platform/object/SceneObject.h"
#include "platform/world/Camera.h"
#include "tests/flow/map/TravellerTest.h"

namespace {

class GlobeTest : public TravellerTest {
protected:
    GlobeTest() { OpenMap(); }

    static SceneObject& Eye() { return Camera::Main()->Object(); }
    /// Pitch and heading, from -180 to 180.
    static float Pitch() { return std::remainder(Eye().Euler().x, 360.0f); }
    static float Heading() { return std::remainder(Eye().Euler().y, 360.0f); }
};

TEST_F(GlobeTest, SpinsByItselfUnderTheFingerAndUnderTheWheel) {
    game->app.RunFor(5);
    EXPECT_NEAR(Heading(), 10, 0.3);

    const Vec2 start = PlaceOf(ECafe::MEXICAN);
    Drag(start, start + Vec2(30, 0));
    EXPECT_NEAR(Heading(), 20, 0.3);
    EXPECT_FALSE(MapController::_pIsCafeFocused()) << "a drag that ends on a café is no tap";

    const float before = Heading();
    Drag({100, 100}, {400, 100});
    EXPECT_NEAR(Heading(), before, 2) << "the counter is not the globe";

    for (int again = 0; again < 4; ++again) Drag({270, 750}, {270, 320});
    EXPECT_NEAR(Pitch(), 80, 0.1) << "never over the pole";
    game->app.RunFor(12);
    EXPECT_NEAR(Pitch(), 0, 0.1);

    const float resting = Heading();
    Input::Feed({.kind = DisplayEvent::Kind::WHEEL, .position = {270, 480}, .wheel = -2});
    game->app.RunFor(1);
    EXPECT_NEAR(Heading() - resting, -30 + 2, 0.5);
}

TEST_F(GlobeTest, FliesToEachCafeAndBackOnEveryScreen) {
    const std::pair<ECafe, const char*> cafes[] = {{ECafe::MEXICAN, "To be won"},
                                                   {ECafe::GOLDEN_DRAGON, "For sale"},
                                                   {ECafe::LAPLAND, "Open"},
                                                   {ECafe::VARI_REREDAR, "Open"}};
    for (const Vec2 size : {Vec2(540, 1170), Vec2(768, 1024), Vec2(1280, 720)}) {
        window = size;
        Restart();
        OpenMap();
        for (const auto& [cafe, panel] : cafes) {
            SCOPED_TRACE(EnumText(cafe));
            FlyTo(cafe);
            EXPECT_EQ(Panel(), panel);
            EXPECT_LT(glm::distance(Eye().Position(), Marker(cafe)->_pCameraPoint()->Position()), 0.01f);
            game->app.RunFor(1);
            game->PressBack();
            EXPECT_EQ(Panel(), "Perks");
            EXPECT_LT(AngleBetween(Eye().LocalRotation(), NO_TURN), 0.1f) << "the camera sways on";
            EXPECT_NEAR(Eye().Position().y, 1.8, 0.01);
        }
    }
}

TEST_F(GlobeTest, NothingInterruptsAFlightAndTheFarSideTakesNoTaps) {
    const Vec2 other = PlaceOf(ECafe::LAPLAND);
    game->TapAt(PlaceOf(ECafe::MEXICAN));
    game->TapAt(other);
    game->Tap(TOP + "Back");
    game->app.RunFor(1);
    EXPECT_EQ(Panel(), "To be won");
    game->Tap(TOP + "Back");

    Drag({2, 400}, {538, 400});
    game->TapAt(PlaceOf(ECafe::MEXICAN));
    EXPECT_FALSE(MapController::_pIsCafeFocused());
    game->Tap(TOP + "Back");
    WaitForCafe(ECafe::VARI_REREDAR);
}

TEST_F(GlobeTest, ACafeThatIsComingSoonOnlySaysSo) {
    CafeOnMap& marker = *Marker(ECafe::GOLDEN_DRAGON);
    *static_cast<bool*>(ClassInfo::Of(marker)->Field("_isComingSoon")->address(&marker)) = true;
    int presses = 0, arrivals = 0;
    CafeOnMap::_OnCafePressed->Add(marker, [&] { ++presses; });
    CafeOnMap::_OnCameraReachedCafe->Add(marker, [&] { ++arrivals; });
    FlyTo(ECafe::GOLDEN_DRAGON);
    EXPECT_EQ(Panel(), "Coming soon");
    EXPECT_EQ(std::pair(presses, arrivals), std::pair(1, 0));
}
}  // namespace
