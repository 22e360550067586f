/*
 * Uses the debug cheats on a running café and reads their effects from the till, the tiles, the
 * camera, the clock and the screen. Press works the menu pages directly, whereas Hold and Type
 * send keys through Input and need frames to pass. The last test needs no café: it brings its own
 * device and App to check the title card and the safe area.
 */
#include <gmock/gmock.h>

#include "core/singletons/Facades.h"
#include "debug/cheats/DebugMenu.h"
#include "debug/cheats/MarketingCheats.h"
#include "debug/cheats/ScreenFacadeToggle.h"
#include "debug/screens/ScreenSafeTester.h"
#include "economy/currency/CurrencyController.h"
#include "flow/camera/CameraController.h"
#include "platform/frame/Clock.h"
#include "platform/input/Input.h"
#include "platform/input/Screen.h"
#include "platform/scene/Resources.h"
#include "platform/scene/Scenes.h"
#include "platform/ui/UiRect.h"
#include "platform/world/Camera.h"
#include "platform/world/WorldView.h"
#include "screens/ScreenQueries.h"
#include "screens/hud/map/ScreenMap.h"
#include "services/ads/ProjectAdFacade.h"
#include "tests/support/DebugPages.h"
#include "tests/support/OpenCafeTest.h"
#include "ui/screens/ScreenFacade.h"

namespace {
class CheatsTest : public OpenCafeTest {
protected:
    CheatsTest() {
        game->GoToCafe();
        SceneObject& tools = SceneObject::Make("Tools");
        // The tools must outlive a change of scene, as one test goes on typing commands after the
        // Map scene has come up.
        ObjectRegistry::KeepForever(tools);
        tools.Add<MarketingCheats>();
        tools.Add<ScreenFacadeToggle>().OnStartInitialising();
        DebugMenu::AddDebugMenu();
    }

    void Hold(const char* key, int frames) {
        Input::Feed({.kind = DisplayEvent::Kind::KEY_DOWN, .key = key});
        for (int i = 0; i < frames; ++i) game->app.Frame(0.02);
        Input::Feed({.kind = DisplayEvent::Kind::KEY_UP, .key = key});
        // Lets the release be seen before the next key goes down; otherwise a doubled letter as in
        // "MM" could pass for one long press.
        game->app.Frame(0.02);
    }
    void Type(std::string_view keys) {
        for (const char key : keys) Hold(std::string(1, key).c_str(), 3);
    }
    // An unknown page ends this helper alone; the calling test carries on with the failure
    // recorded.
    static void Press(const char* page, std::string_view button) {
        const auto& pages = TovixDebugMenuManager::RootMenus();
        const auto found = std::ranges::find(pages, page, &TovixDebugMenu::_debugMenuName);
        ASSERT_NE(found, pages.end()) << page;
        (*found)->Show(1);
        PressButton(**found, button);
        (*found)->Hide();
    }
    static CurrencyController& Till() { return *CurrencyController::_pInstance(); }
    static bool AreScreensShown() { return Facades<ScreenFacade>::Instance()->Object().IsActive(); }
    static long Tables() { return std::ranges::count_if(Cafe()._pTiles(), &Tile::IsBought); }
};
}  // namespace

TEST_F(CheatsTest, ThePagesChangeTheGameAndResetIt) {
    const double money = Till()._pMoney(), gold = Till()._pGold();
    Press("MONEY", "ADD 1T");
    Press("GOLD", "ADD 100M");
    EXPECT_EQ(Till()._pMoney(), money + 1e12);
    EXPECT_EQ(Till()._pGold(), gold + 1e8);
    Press("REWARD VIDEOS", "SKIP ALL");
    EXPECT_TRUE(*ProjectAdFacade::_isSkipAll);
    Press("REWARD VIDEOS", "VIEW ALL");
    Press("OSTREVO", "SCHEDULED REFRESH [X]");
    // The label shows the setting, so the second press finds its button only if the first has
    // changed the mark.
    Press("OSTREVO", "SCHEDULED REFRESH [ ]");
    Press("UI", "HIDE");
    EXPECT_FALSE(AreScreensShown());
    game->app.RunFor(1);
    Press("UI", "SHOW");
    Type("MM");

    const Ref<CafeController> old = Cafe();
    Press("GAME", "RESET");
    // The old reference turns empty once its controller has gone. Whether a new one exists is
    // asked before Cafe() is used, as there may be none for some frames in between.
    ASSERT_TRUE(game->app.RunUntil([old] { return !old && CafeController::_pExists() && Cafe()._pIsInitialised(); }));
    EXPECT_EQ(Tables(), 0);
    // The reset goes back to the sums from before the cheats, not to zero.
    EXPECT_EQ(Till()._pMoney(), money);
    EXPECT_EQ(Till()._pGold(), gold);
}

TEST_F(CheatsTest, KeysSteerTheCameraRoundAFrozenCafe) {
    SceneObject& rig = *CameraController::_pInstance()->_pCameraRig();
    const Quat rotation = rig.Rotation();
    const Vec3 position = rig.Position();
    const float fieldOfView = Camera::Main()->FieldOfView();
    // A speed other than 1, so the end of the test can show that thawing sets 1 and does not bring
    // back the 2.
    Clock::SetScale(2);
    Type("FS");
    EXPECT_EQ(Clock::Scale(), 0);
    Hold("Left", 50);
    // 50 frames of 0.02 s are one second, so the rig turns 20 degrees per second. It does so at a
    // clock scale of 0, hence in real time.
    EXPECT_NEAR(AngleBetween(rotation, rig.Rotation()), 20, 0.1);
    Hold("Down", 3);
    EXPECT_GT(Camera::Main()->FieldOfView(), fieldOfView);
    rig.SetPosition(position + RIGHT);
    Type("RF");
    EXPECT_LT(glm::distance(rig.Position(), position), 0.01f);
    EXPECT_EQ(Clock::Scale(), 1);

    Type("EE");
    EXPECT_EQ(WorldView::Quality().samples, 8);
    const Vec2 size = Screen::Size();
    // The third press comes round to the size at the start.
    for (const Vec2 next : {Vec2(1125, 2436), Vec2(2048, 2732), size}) {
        Type("L");
        EXPECT_EQ(Screen::Size(), next);
    }
}

TEST_F(CheatsTest, KeysFillTheCafeAndItPlaysOn) {
    Input::WantText(true);
    Type("M");
    EXPECT_EQ(Tables(), 0) << "a letter in a text field is no command";
    Input::WantText(false);

    Type("IYMMMNNNNVPOOJJBBGGU");
    EXPECT_EQ(Tables(), 3);
    // Exact in spite of any trading: at this size a double cannot show everyday sums, and max()
    // minus 1e12 is still max().
    EXPECT_EQ(Till()._pMoney(), std::numeric_limits<double>::max());
    EXPECT_FALSE(AreScreensShown());
    game->app.RunFor(90);
    Type("UQ");
    EXPECT_TRUE(game->app.RunUntil([] { return Scenes::Active() == "Map"; }));
    game->app.RunFor(4);
    // Much the same commands once more, now outside the café; the map screen must still be showing
    // afterwards.
    Type("IYMNVPOJBGSRQ");
    EXPECT_TRUE(IsScreenShowing<ScreenMap>());
}

TEST(PrototypeTest, TheTitleCardLeadsToAPanelInTheSafeArea) {
    // A key at 0.5 s is too early and the card stays until 4 s, while one at 1.2 s ends it at
    // once.
    for (const auto& [keyAt, loadAt] : {std::pair(0.5, 4.0), std::pair(1.2, 1.2)}) {
        TestDevice device;
        LogCapture log;
        App app;
        Screen::Set({1125, 2436});
        Resources::AddFolder("tests/scenes/debug");
        ASSERT_TRUE(Scenes::Load("prototype"));
        app.RunFor(keyAt);
        Input::Feed({.kind = DisplayEvent::Kind::KEY_DOWN, .key = "Space"});
        app.Frame(0.02);
        Input::Feed({.kind = DisplayEvent::Kind::KEY_UP, .key = "Space"});
        const auto requests = [&] { return log.Count(Log::Level::INFO, "Request To Show Loading Screen"); };
        ASSERT_TRUE(app.RunUntil([&] { return requests() > 0; }));
        EXPECT_NEAR(Clock::Time(), loadAt, 0.25);

        app.RunFor(6);
        // In the second round the 4 s mark passes during this wait, and must not bring another
        // request.
        EXPECT_EQ(requests(), 1);
        EXPECT_EQ(Scenes::Active(), "Game");
        const auto tester = ObjectRegistry::Find<ScreenSafeTester>();
        ASSERT_TRUE(tester);
        const UiRect& panel = UiRect::Of(*tester->Object().Find("Panel"));
        log.Clear();
        tester->Simulate("iPhoneX");
        tester->Refresh();
        EXPECT_EQ(log.Count(Log::Level::INFO, "New safe area applied to"), 1);
        // Anchors are shares of the height, counted from the bottom: 102 / 2436 = 0.04187192 and
        // 2304 / 2436 = 0.9458128.
        EXPECT_NEAR(panel.AnchorMin().y, 0.04187192, 1e-6);
        EXPECT_NEAR(panel.AnchorMax().y, 0.9458128, 1e-6);
        tester->Object().SetActive(false);
        // Switching the tester off gives the panel its full height again.
        EXPECT_EQ(panel.AnchorMax(), Vec2(1));
        EXPECT_EQ(log.Problems(), "");
    }
}
