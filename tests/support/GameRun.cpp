/*
 * Runs the whole game on a test device and gives tests the means to look at it and touch it. The
 * constructor sets up clock, screen, language and save before the first scene loads, and the
 * destructor checks the log for errors. Time is driven by the frames that are run, and Now carries
 * it over to the device's clock, where it outlasts the run. Taps are found by a path in the
 * interface and sent as display events.
 */
#include "tests/support/GameRun.h"

#include <gtest/gtest.h>

#include <stdexcept>
#include <utility>

#include "core/singletons/Facades.h"
#include "gamedata/GlobalDefines.h"
#include "online/TruskBuildInfo.h"
#include "persistence/SaveManager.h"
#include "platform/frame/Clock.h"
#include "platform/input/Input.h"
#include "platform/input/Screen.h"
#include "platform/io/SystemLanguage.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/scene/Scenes.h"
#include "platform/ui/RichText.h"
#include "platform/ui/UiRect.h"
#include "screens/hud/ScreenCafeRoot.h"
#include "ui/screens/ScreenFacade.h"

namespace {
constexpr double FRAME_SECONDS = 1 / 30.0;
/// Long enough for any screen to come or go.
constexpr double SETTLING_SECONDS = 0.6;

void MarkLessonsAsDone() {
    // A save that already knows about lessons keeps its own record.
    if (SaveManager::HasKey(GlobalDefines::SK_COMPLETED_FTUE_MODULES)) return;
    SaveManager::SaveField(GlobalDefines::SK_COMPLETED_FTUE_MODULES,
                           "PURCHASE_TABLE~GAME_LOOP~UPGRADE_SEATING~UPGRADE_STAFF~UPGRADE_BAR~UPGRADE_KITCHEN~"
                           "UPGRADE_FOOD_STORE~HAPPINESS_1~HAPPINESS_2");
}
}  // namespace

// The order counts: the options come after the lessons are marked, so they can still write to the
// save, and before the scene loads, which is when the game starts to read it.
GameRun::GameRun(TestDevice& device, Vec2 screenSize, const std::function<void()>& setOptions) : device(device) {
    DateTime::UseClock([this] { return Now(); });
    Screen::Set(screenSize);
    UseSystemLanguage(SystemLanguage::English);
    if (!device.isNewPlayer) MarkLessonsAsDone();
    if (setOptions) setOptions();
    Scenes::Load("start");
}

GameRun::~GameRun() {
    // The clock in use refers to this object, so it is replaced by one that stands still at the
    // last moment. The time is held by value and can be read after the run is gone.
    DateTime::UseClock([end = Now()] { return end; });
    if (_allowsErrors) return;
    for (const Log::Line& line : log.Lines()) {
        EXPECT_LT(line.level, Log::Level::ERROR) << line.text << " " << line.about;
    }
}

// Returns options for the constructor. The first café needs none, and Lapland also needs a season
// that is set.
std::function<void()> GameRun::StartingIn(GameDefines::ECafe cafe) {
    return [cafe] {
        if (cafe == GameDefines::ECafe::VARI_REREDAR) return;
        SaveManager::SaveField(GlobalDefines::SK_CAFE_LAST_SESSION, EnumText(cafe));
        SaveManager::SaveField(GlobalDefines::SK_UNLOCK_CAFES, EnumText(cafe));
        if (cafe != GameDefines::ECafe::LAPLAND) return;
        TruskBuildInfo::Initialize("SEASON_END=2030-03-20 23:59");
    };
}

DateTime GameRun::Now() {
    const double realTime = Clock::RealTime();
    // Adds just the time since the last call. If 10 seconds were counted and the clock shows 12.5,
    // the device moves on by 2.5, and a second call at the same moment adds 0. Because it adds to
    // the device's time, a test may move that as well.
    device.now = device.now + TimeSpan::FromSeconds(realTime - std::exchange(_realTimeCounted, realTime));
    return device.now;
}

void GameRun::GoToCafe() {
    // A failed assertion leaves only this function, and the calling test goes on.
    ASSERT_TRUE(app.RunUntil([] {
        const auto cafe = ScreenCafeRoot::_pInstance();
        return cafe && cafe->_pIsShowing() && !cafe->_pIsShowingLoadingScreen();
    })) << log.Problems();
}

std::string GameRun::Location() const { return Facades<ScreenFacade>::Instance()->_pCurrentLocation(); }

UiRect& GameRun::Find(std::string_view path) {
    const Ref<SceneObject> found = ObjectRegistry::FindObject("Interface/Canvas")->Find(path);
    // Throws with the path in the message, so the callers here can use the result without a test
    // for null.
    if (!found) throw std::runtime_error("the interface has no " + std::string(path));
    return UiRect::Of(*found);
}

std::string GameRun::TextAt(std::string_view path) { return Find(path).Get<RichText>()->Text(); }

void GameRun::TapAt(Vec2 point) {
    // When a finger is set, it takes the whole tap and no events are sent from here.
    if (finger) return finger(point);
    for (const auto kind : {DisplayEvent::Kind::POINTER_DOWN, DisplayEvent::Kind::POINTER_UP}) {
        // Display events count from the other edge in height: on a screen 960 high, a point at 100
        // is sent as 860. Press and release get a frame each, so the game sees them one after the
        // other.
        Input::Feed({.kind = kind, .position = {point.x, Screen::Size().y - point.y}});
        app.Frame(FRAME_SECONDS);
    }
}

void GameRun::Tap(std::string_view path, float across) {
    const Rect place = Find(path).ScreenRect();
    // The share of the width to tap at: 0.25 on a place that starts at 100 and is 200 wide gives
    // 150. The height is always the middle.
    TapAt({place.x + place.width * across, place.y + place.height / 2});
    app.RunFor(SETTLING_SECONDS);
}

void GameRun::PressBack() {
    Input::Feed({.kind = DisplayEvent::Kind::KEY_DOWN, .key = "Escape"});
    Input::Feed({.kind = DisplayEvent::Kind::KEY_UP, .key = "Escape"});
    app.RunFor(SETTLING_SECONDS);
}

void GameRun::StayAway(double seconds) {
    app.SetPaused(true);
    // The whole absence is one long frame while paused, so even hours away cost a single step.
    app.Frame(seconds);
    app.SetPaused(false);
}
