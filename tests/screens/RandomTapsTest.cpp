/*
 * Plays the café with seeded random input and checks after each move that no screen is left lying
 * over it and that no balance is below zero. The helpers pick a point, turn it into pointer or key
 * events and advance the app, so each gesture costs game time. After the fumbling, CalmDown must
 * bring the plain café back before each of four places is opened with a tap. Two further tests
 * share the set-up and repeat one action on purpose: a bundle that is hammered pays once, and a
 * café left twice logs one exit.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <random>
#include <string>
#include <vector>

#include "cafe/CafeController.h"
#include "economy/currency/CurrencyController.h"
#include "flow/camera/CameraController.h"
#include "flow/map/CafeOnMap.h"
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
#include "tests/support/GameRun.h"

namespace {

/// A player without any care, in a café with some money to spend.
class CarelessPlayerTest : public testing::Test {
protected:
    static constexpr double FRAME = 1 / 30.0;

    void SetUp() override {
        game.GoToCafe();
        CafeSetUp::BuyTable(2);
        Purse().AddMoney(50'000, GameDefines::EAddCurrencyReason::REWARD);
        Purse().AddGold(200, GameDefines::EAddCurrencyReason::REWARD);
        game.app.RunFor(1);
    }

    static CurrencyController& Purse() { return *CurrencyController::_pInstance(); }
    // Gives 0 to count - 1, so Below(4) == 0 comes true about once in four. The count must not be
    // zero, since the remainder would be undefined.
    unsigned Below(size_t count) { return static_cast<unsigned>(dice() % count); }

    static Vec2 MiddleOf(const Rect& place) { return {place.x + place.width / 2, place.y + place.height / 2}; }

    // Gives the middles, in screen coordinates, of the buttons that are active and in view. The
    // list can be empty, which callers check before they draw from it.
    static std::vector<Vec2> ButtonsOf(SceneObject& root) {
        std::vector<Vec2> points;
        for (const Ref<Button>& button : root.GetAllBelow<Button>()) {
            const Vec2 point = MiddleOf(button->Rectangle().ScreenRect());
            const bool isInView =
                point.x > 0 && point.y > 0 && point.x < Screen::Size().x && point.y < Screen::Size().y;
            if (button->IsActiveAndEnabled() && isInView) points.push_back(point);
        }
        return points;
    }

    // Whole percents from 0 to 99 of each side: draws of 50 and 25 on a 1280 by 720 screen give
    // 640, 180.
    Vec2 Anywhere() { return Screen::Size() * Vec2(Below(100), Below(100)) / 100.f; }

    /// Mostly a button, since blind taps seldom meet one.
    Vec2 Aim() {
        const std::vector<Vec2> buttons = ButtonsOf(*ObjectRegistry::FindObject("Interface/Canvas"));
        // The empty check comes first, so Below never gets a count of zero. With buttons about,
        // three draws in four take one of them.
        return buttons.empty() || Below(4) == 0 ? Anywhere() : buttons[Below(buttons.size())];
    }

    /// One finger on each point, all in the same frame.
    void Fingers(DisplayEvent::Kind kind, const std::vector<Vec2>& points) {
        // Pointer ids are places in the list, from 1. Calls for the same fingers must therefore
        // pass their points in the same order, or the release belongs to another finger.
        int finger = 0;
        // The height is flipped on its way in, as events count it from the opposite edge: 180 on a
        // 720 high screen is fed as 540.
        for (const Vec2 point : points)
            Input::Feed({.kind = kind, .pointer = ++finger, .position = {point.x, Screen::Size().y - point.y}});
        game.app.Frame(FRAME);
    }

    // Down and up come in separate frames, so the app sees the finger held for one frame.
    void Touch(const std::vector<Vec2>& points) {
        Fingers(DisplayEvent::Kind::POINTER_DOWN, points);
        Fingers(DisplayEvent::Kind::POINTER_UP, points);
    }

    void Back() {
        Input::Feed({.kind = DisplayEvent::Kind::KEY_DOWN, .key = "Escape"});
        Input::Feed({.kind = DisplayEvent::Kind::KEY_UP, .key = "Escape"});
        game.app.Frame(FRAME);
    }

    // Four presses on one point: two fingers in the same frame, then, after time away, two single
    // taps in a row.
    void Hammer(Vec2 point) {
        Touch({point, point});
        game.StayAway(1);
        Touch({point});
        Touch({point});
    }

    void DragAndMinimise(Vec2 from, Vec2 to) {
        Fingers(DisplayEvent::Kind::POINTER_DOWN, {from});
        Fingers(DisplayEvent::Kind::POINTER_MOVE, {to});
        // The finger is still down while the game is away and is lifted only afterwards. One time
        // in four the absence is the long one.
        game.StayAway(Below(4) == 0 ? 600 : 2);
        Fingers(DisplayEvent::Kind::POINTER_UP, {to});
    }

    void Fumble() {
        // Drawn before the choice, so the back key uses up draws for a point as well.
        const Vec2 point = Aim();
        switch (Below(8)) {
            case 0:
                return Back();
            case 1:
                return Hammer(point);
            case 2:
                return DragAndMinimise(point, Anywhere());
            case 3:
            case 4:
                return Touch({point, Aim()});
            case 5:
                // The second tap lands on the same point even if the first has opened something
                // there.
                Touch({point});
                return Touch({point});
            default:
                return Touch({point});
        }
    }

    bool IsCafeClear() const {
        // The order matters: the instance is only asked once its screen is known to show. Open
        // popups are part of the location, as in "ScreenCafeRoot.ScreenOverlaySettings", so a
        // search for "Overlay" finds them.
        return IsScreenShowing<ScreenCafeRoot>() && !ScreenCafeRoot::_pInstance()->_pIsShowingLoadingScreen() &&
               game.Location().find("Overlay") == std::string::npos && CameraController::_pCanPanAndZoom();
    }

    /// The name of one that is seen over the café although it does not count as showing.
    static std::string StrayScreen() {
        if (!IsScreenShowing<ScreenCafeRoot>()) return "";
        for (const Ref<ScreenBase>& screen : ObjectRegistry::FindAll<ScreenBase>()) {
            // The object is active in the scene while the screen itself says it is not showing, so
            // it would cover the café with nobody in charge of it.
            if (screen->Object().IsActiveInScene() && !screen->_pIsShowing()) return screen->Name();
        }
        return "";
    }

    void EnterCafeFromMap() {
        for (const Ref<CafeOnMap>& marker : ObjectRegistry::FindAll<CafeOnMap>()) {
            // Aims two units above the marker's origin in its own space, projected to the screen
            // by the main camera.
            if (marker->_pCafe() == GameDefines::ECafe::VARI_REREDAR)
                game.TapAt(Vec2(Camera::Main()->ToScreen(marker->Object().ToWorld({0, 2, 0}))));
        }
        game.app.RunFor(4);
        // If the map is still there after the wait, the board's Enter button has to be pressed
        // too.
        if (IsScreenShowing<ScreenMap>()) game.Tap("ScreenMap/Safe/Open/Rise/Board/Enter");
    }

    /// The back key, and where that is not enough one of the top screen's buttons.
    void CalmDown() {
        // At most 40 rounds of two seconds or more. It gives up silently, so a caller that needs
        // the clear café has to check for it.
        for (int attempt = 0; attempt < 40; ++attempt) {
            game.app.RunFor(2);
            if (IsCafeClear()) return;
            // There may be no current screen. The button list is then empty and an odd round just
            // waits.
            const Ref<ScreenBase> top = Facades<ScreenFacade>::Instance()->_pCurrentScreen();
            if (attempt % 2 == 0) {
                Back();
            } else if (IsScreenShowing<ScreenMap>()) {
                EnterCafeFromMap();
            } else if (const auto buttons = top ? ButtonsOf(top->Object()) : std::vector<Vec2>(); !buttons.empty()) {
                Touch({buttons[Below(buttons.size())]});
            }
        }
    }

    // Declared before the game, which is built from it.
    TestDevice device;
    GameRun game{device};
    // Unseeded, the engine starts from its fixed default, so tests that never call seed also draw
    // the same numbers on each run.
    std::mt19937 dice;
};

/// The parameter seeds the fingers.
class RandomTapsTest : public CarelessPlayerTest, public testing::WithParamInterface<unsigned> {};

TEST_P(RandomTapsTest, TheCafeStillAnswersAfterMinutesOfFumbling) {
    constexpr int MOVES = 300;
    dice.seed(GetParam());
    for (int move = 0; move < MOVES; ++move) {
        Fumble();
        // Up to 19 idle frames, about 0.6 seconds, so moves also land in the middle of animations.
        for (unsigned frames = Below(20); frames > 0; --frames) game.app.Frame(FRAME);
        ASSERT_EQ(StrayScreen(), "") << "move " << move;
        // Purse dereferences the instance, so balances are read only while there is one.
        if (!CurrencyController::_pExists()) continue;
        ASSERT_GE(std::min(Purse().GetTotalMoney(), Purse()._pGold()), 0) << "move " << move;
    }

    // Spelled as std::string because the paths below are joined with +, which two plain literals
    // do not allow.
    for (const std::string place : {"Menu", "Research", "Customise", "Shop"}) {
        CalmDown();
        ASSERT_TRUE(IsCafeClear()) << "before " << place << ": " << game.Location();
        game.Tap("ScreenLayerMainHUD/Safe/Places/" + place);
        EXPECT_NE(game.Location().find(place), std::string::npos) << place << ": " << game.Location();
    }
}

INSTANTIATE_TEST_SUITE_P(Seeds, RandomTapsTest, testing::Values(1u, 2u, 3u));

TEST_F(CarelessPlayerTest, HammeringOnABundleBuysItOnce) {
    const std::string buy = "ScreenOverlayPremiumShop/Safe/Slide/View/List/Gold/COIN_BUNDLE_1/Buy";
    // Returns the gold gained by one way of pressing. Each call starts from the clear café and
    // opens the shop anew, so the two results can be compared.
    const auto goldFrom = [&](const auto& press) {
        CalmDown();
        game.Tap("ScreenLayerTopMain/Safe/Column/Gold");
        game.app.RunFor(1);
        const double before = Purse()._pGold();
        press(MiddleOf(GameRun::Find(buy).ScreenRect()));
        // Long enough for a second payment that comes late to be counted as well.
        game.app.RunFor(10);
        return Purse()._pGold() - before;
    };
    const double once = goldFrom([&](Vec2 point) { Touch({point}); });
    // Without this, two purchases that both paid nothing would pass as equal.
    ASSERT_GT(once, 0);
    EXPECT_EQ(goldFrom([&](Vec2 point) { Hammer(point); }), once);
}

TEST_F(CarelessPlayerTest, ACafeIsLeftOnceHoweverOftenItIsAsked) {
    // No frame runs between the two calls, so the second arrives before the first has been carried
    // through.
    CafeController::ExitCafe();
    CafeController::ExitCafe();
    // The exit is recognised by the ending of its log line, so a change of that wording breaks the
    // count.
    const auto isExit = [](const Log::Line& line) { return line.text.ends_with(" Tweens"); };
    EXPECT_EQ(std::ranges::count_if(game.log.Lines(), isExit), 1);
    EXPECT_TRUE(game.app.RunUntil([] { return IsScreenShowing<ScreenMap>(); }, 10));
}

}  // namespace
