#include "tests/flow/map/TravellerTest.h"

#include "cafe/CafeController.h"
#include "economy/currency/CurrencyController.h"
#include "economy/goals/GoalsController.h"
#include "flow/GameController.h"
#include "flow/map/CafeOnMap.h"
#include "flow/map/MapController.h"
#include "online/TruskBuildInfo.h"
#include "platform/input/Input.h"
#include "platform/input/Screen.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/ui/Button.h"
#include "platform/ui/UiRect.h"
#include "platform/world/Camera.h"
#include "screens/ScreenQueries.h"
#include "screens/hud/ScreenCafeRoot.h"
#include "screens/hud/map/ScreenMap.h"
#include "tests/support/CafeSetUp.h"

void TravellerTest::Start() {
    game = std::make_unique<GameRun>(device, window, [this] { TruskBuildInfo::Initialize("SEASON_END=" + seasonEnd); });
    ASSERT_TRUE(game->app.RunUntil([] { return CafeController::_pExists(); }));
    if (GameController::_pCurrentCafe() != ECafe::LAPLAND) game->GoToCafe();
}

void TravellerTest::Restart(double secondsAway) {
    game.reset();
    device.now = device.now + TimeSpan::FromSeconds(secondsAway);
    Start();
}

void TravellerTest::Crash() {
    const TestDevice::Disk disk = device.ReadDisk();
    game.reset();
    device.WriteDisk(disk);
    Start();
}

void TravellerTest::OpenMap() {
    game->Tap("ScreenLayerTopMain/Safe/Column/Map");
    WaitForMap();
}

void TravellerTest::WaitForMap() {
    ASSERT_TRUE(game->app.RunUntil([] { return IsScreenShowing<ScreenMap>() && !MapController::_pIsCovered(); }, 10))
        << game->Location();
}

void TravellerTest::WaitForCafe(ECafe cafe) {
    ASSERT_TRUE(game->app.RunUntil([] {
        // Tables that a test has bought complete goals, whose popups would come in every café.
        if (GoalsController::_pExists()) CafeSetUp::SilenceGoals();
        return IsScreenShowing<ScreenCafeRoot>() && !ScreenCafeRoot::_pInstance()->_pIsShowingLoadingScreen();
    })) << game->Location();
    ASSERT_EQ(GameController::_pCurrentCafe(), cafe);
}

void TravellerTest::FlyTo(ECafe cafe) {
    game->TapAt(PlaceOf(cafe));
    ASSERT_EQ(MapController::_pFocusedCafe(), Marker(cafe));
    ASSERT_TRUE(game->app.RunUntil([] { return !Panel().empty(); }, 6));
    game->app.RunFor(0.6);
}

void TravellerTest::EnterFocusedCafe(ECafe cafe) {
    game->Tap("ScreenMap/Safe/Open/Rise/Board/Enter");
    WaitForCafe(cafe);
}

void TravellerTest::TravelTo(ECafe cafe) {
    OpenMap();
    FlyTo(cafe);
    EnterFocusedCafe(cafe);
}

void TravellerTest::Collect(const std::string& screen) {
    ASSERT_TRUE(game->app.RunUntil([&] { return game->Location().ends_with(screen); }, 5)) << game->Location();
    game->app.RunFor(1);
    for (const Ref<Button>& button : GameRun::Find(screen).Object().GetAllBelow<Button>()) {
        const Rect place = button->Rectangle().ScreenRect();
        if (button->Name() == "Collect") game->TapAt({place.x + place.width / 2, place.y + place.height / 2});
    }
    game->app.RunFor(3);
}

void TravellerTest::Drag(Vec2 from, Vec2 to) {
    constexpr int STEPS = 10;
    const auto feed = [&](DisplayEvent::Kind kind, Vec2 point) {
        Input::Feed({.kind = kind, .position = {point.x, Screen::Size().y - point.y}});
        game->app.Frame(1 / 30.0);
    };
    feed(DisplayEvent::Kind::POINTER_DOWN, from);
    for (int step = 1; step <= STEPS; ++step)
        feed(DisplayEvent::Kind::POINTER_MOVE, Blend(from, to, static_cast<float>(step) / STEPS));
    feed(DisplayEvent::Kind::POINTER_UP, to);
}

Ref<CafeOnMap> TravellerTest::Marker(ECafe cafe) {
    for (const Ref<CafeOnMap>& marker : ObjectRegistry::FindAll<CafeOnMap>()) {
        if (marker->_pCafe() == cafe) return marker;
    }
    return {};
}

Vec2 TravellerTest::PlaceOf(ECafe cafe) {
    return Vec2(Camera::Main()->ToScreen(Marker(cafe)->Object().ToWorld({0, 2, 0})));
}

std::string TravellerTest::Panel() {
    std::string shown;
    for (const std::string name : {"Perks", "Open", "For sale", "Coming soon", "To be won"}) {
        if (GameRun::Find("ScreenMap/Safe/" + name).Object().IsActive()) shown += name;
    }
    return shown;
}

CurrencyController& TravellerTest::Purse() { return *CurrencyController::_pInstance(); }
