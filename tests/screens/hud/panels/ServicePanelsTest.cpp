/*
 * Plays the sheet of the kitchen, the bar and the other service areas: buying from its cards,
 * walking between its pages, holding a button down and closing it again. A case opens an area,
 * sets a balance, touches the buttons and compares levels and money. Where the length or overlap
 * of touches decides the outcome, it uses Press, Release, RunFrames or TapTogether instead of a
 * plain tap. Levels count from 0 in the code and from 1 on the card, so level 1 reads "Level 2".
 */
#include <functional>
#include <vector>

#include "PanelTest.h"
#include "platform/io/NumberText.h"
#include "screens/hud/panels/UpgradeSlot.h"
#include "screens/hud/shop/ScreenOverlayPremiumShop.h"
#include "tutorial/FtueController.h"

namespace {

class ServicePanelsTest : public PanelTest {
protected:
    static inline const std::string UPGRADE = PAGES + "Kitchen/Top/Card/Upgrade";
    static inline const std::string CHEFS = PAGES + "Kitchen/Middle/Card/";
};

// A lesson that can start at once and blocks the close button of the panel while it is active.
class KitchenLesson final : public FtueModuleBase {
public:
    KitchenLesson() { _blockAreaCloseButton = true; }
    EModuleType _pModuleType() const override { return EModuleType::ASSIGN_FOOD; }
    bool CanStart() override { return true; }
};

TEST_F(ServicePanelsTest, TheArrowsWalkTheRingAndEveryPageSellsWhatItShows) {
    // Pages in the order in which the right arrow visits them, each with the tracks sold on its
    // lower cards.
    const struct {
        std::string name;
        std::vector<ETrack> tracks;
    } ring[] = {{"Kitchen", {ETrack::EXTRA_STAFF, ETrack::STORE_ROOM}},
                {"Management", {ETrack::EXTRA_STAFF, ETrack::OFFLINE_EARNINGS}},
                {"Front of house", {ETrack::ATTRACT}},
                {"Bar", {ETrack::EXTRA_STAFF, ETrack::STORE_ROOM}}};
    // Tries the button with one less than the price it shows, which must change nothing, and then
    // with exactly that price. Ending on 0 proves that the shown price is the one charged.
    const auto buy = [&](const std::string& button) {
        const double price = *NumberText::ToDouble(GameRun::TextAt(button + "/Content/Tag/Amount"));
        SetMoney(price - 1);
        game->Tap(button);
        EXPECT_EQ(Money(), price - 1) << button;
        SetMoney(price);
        RunFrames(1);
        game->Tap(button);
        EXPECT_EQ(Money(), 0) << button;
    };
    Open(Area("Kitchen"));
    for (const auto& page : ring) {
        ASSERT_EQ(Cafe()._pCurrentCafeArea().Get(), &Area(page.name));
        buy(PAGES + page.name + "/Top/Card/Upgrade");
        EXPECT_EQ(GameRun::TextAt(PAGES + page.name + "/Top/Card/Level"), "Level 2");
        buy(PAGES + page.name + "/Middle/Card/Money");
        // A page with a single track, such as the front of house, has no second card to buy from.
        if (page.tracks.size() > 1) buy(PAGES + page.name + "/Bottom/Card/Money");
        // After the fourth page this arrow leads back to the kitchen, where the next checks are
        // made.
        game->Tap(SHEET + "Arrows/Right");
    }
    EXPECT_EQ(GameRun::TextAt(PAGES + "Kitchen/Top/Card/Figures/Staff/Amount"), "2");
    EXPECT_EQ(GameRun::TextAt(PAGES + "Management/Top/Card/Figures/Speed/Amount"), "0.42 <#F3D069FF>mph");
    // Leftwards the ring runs in reverse, so the first step from the kitchen reaches the bar.
    for (const std::string name : {"Bar", "Front of house", "Management", "Kitchen"}) {
        game->Tap(SHEET + "Arrows/Left");
        EXPECT_TRUE(IsSeen(PAGES + name)) << name;
    }

    // The areas are looked up again after the restart, and the levels bought above must still be
    // there.
    Restart();
    for (const auto& page : ring) {
        EXPECT_EQ(Area(page.name)._pLevel(), 1) << page.name;
        for (const ETrack track : page.tracks) EXPECT_EQ(LevelOf(Area(page.name), track), 1) << page.name;
    }
}

TEST_F(ServicePanelsTest, AnUnhurriedClickBuysOneLevel) {
    CafeAreaBase& kitchen = Area("Kitchen");
    SetMoney(1e12);
    Open(kitchen);
    Press(UPGRADE);
    // A quarter of a second is too short to count as holding. The 30 frames after the release show
    // that no further level follows.
    RunFrames(15);
    Release(UPGRADE);
    RunFrames(30);
    EXPECT_EQ(kitchen._pLevel(), 1);
}

TEST_F(ServicePanelsTest, AHeldButtonBuysEverFasterUntilThePauseOrTheLastLevel) {
    CafeAreaBase& kitchen = Area("Kitchen");
    SetMoney(1e12);
    Open(kitchen);
    EXPECT_EQ(GameRun::TextAt(PAGES + "Kitchen/Top/Card/Figures/Speed/Amount"), "14.00<#F3D069FF> sec");
    Press(UPGRADE);
    // A third of a second into the press nothing has been bought yet, so a short click gets its
    // level from the release and not from the touch.
    RunFrames(20);
    EXPECT_EQ(kitchen._pLevel(), 0);
    // After 47 frames about five levels are bought, and after 87 at least twenty: the second
    // stretch is only half as long again but brings about three times as many.
    RunFrames(27);
    EXPECT_NEAR(kitchen._pLevel(), 5, 1);
    RunFrames(40);
    EXPECT_GE(kitchen._pLevel(), 20);

    // Being away ends the hold although the finger was never lifted, so half a second later the
    // level is still the same. Buying starts again only with a new press.
    game->StayAway(1);
    const int levelAtPause = kitchen._pLevel();
    RunFrames(30);
    EXPECT_EQ(kitchen._pLevel(), levelAtPause);

    Release(UPGRADE);
    Press(UPGRADE);
    game->app.RunFor(5);
    // Buying stops by itself at the last level, where the button gives way to the Max sign.
    // Lifting the finger then must not cost anything.
    EXPECT_EQ(kitchen._pLevel(), 99);
    EXPECT_FALSE(IsSeen(UPGRADE));
    EXPECT_TRUE(IsSeen(PAGES + "Kitchen/Top/Card/Max"));
    const double left = Money();
    Release(UPGRADE);
    EXPECT_EQ(Money(), left);
}

TEST_F(ServicePanelsTest, TwoFingersPayOnceAndATrackEndsWithItsPriceList) {
    SetMoney(1e6);
    AddGold(1000);
    Open(Area("Kitchen"));
    const double gold = Gold();
    // With both ways of paying touched in one frame, only the price of 500 in money is taken.
    TapTogether({CHEFS + "Money", CHEFS + "Gold"});
    EXPECT_EQ(Money(), 1e6 - 500);
    EXPECT_EQ(Gold(), gold);

    // Four taps are more than the track has left after the purchase with money. The surplus ones
    // find the price list at its end, and the count stays at 4/4.
    for (int i = 0; i < 4; ++i) game->Tap(CHEFS + "Gold");
    EXPECT_EQ(GameRun::TextAt(CHEFS + "Count"), "4/4");
    EXPECT_EQ(CafeController::_pChefs().size(), 4u);
    EXPECT_LT(Gold(), gold);
    EXPECT_TRUE(IsSeen(CHEFS + "Max"));
}

TEST_F(ServicePanelsTest, TooLittleGoldLeadsToTheShop) {
    // With the gold emptied completely, the price of a chef is certain to be too high. The shop
    // then takes the place of the panel, and nothing is bought.
    CurrencyController::_pInstance()->DeductGold(Gold(), GameDefines::EDeductCurrencyReason::FREE_GOLD, true);
    Open(Area("Kitchen"));
    game->Tap(CHEFS + "Gold");
    EXPECT_TRUE(IsScreenShowing<ScreenOverlayPremiumShop>());
    EXPECT_FALSE(IsOpen());
    EXPECT_EQ(LevelOf(Area("Kitchen"), ETrack::EXTRA_STAFF), 0);
}

TEST_F(ServicePanelsTest, ALessonGivesALevelAndAStoreRoomAwayAndKeepsThePanelOpen) {
    ScreenOverlayAreas& panels = *ScreenOverlayAreas::_pInstance();
    int slidIn = 0;
    ScreenOverlayAreas::_OnAnimateInComplete->Add(panels, [&] { ++slidIn; });
    SetMoney(0);
    Open(Area("Kitchen"));
    EXPECT_EQ(slidIn, 1);

    FtueController::_pInstance()->TryInitializeAndAddModule(std::make_shared<KitchenLesson>());
    // The level and the store room are made free one by one while the balance is 0, so a purchase
    // below can only be a gift.
    panels.ToggleAreaPurchaseOrUpgradeFree(GameDefines::EAreaType::KITCHEN, true);
    panels.GetUpgradeSlot(ETrack::STORE_ROOM, GameDefines::EAreaType::KITCHEN)->_pIsFree(true);
    RunFrames(2);
    ASSERT_TRUE(FtueController::_pIsFtueModuleActive());
    Press(UPGRADE);
    // The button is held for half a second, which must still give just one free level.
    RunFrames(30);
    Release(UPGRADE);
    game->Tap(PAGES + "Kitchen/Bottom/Card/Money");
    EXPECT_EQ(Area("Kitchen")._pLevel(), 1);
    EXPECT_EQ(LevelOf(Area("Kitchen"), ETrack::STORE_ROOM), 1);
    EXPECT_EQ(Money(), 0);

    // Three ways that could leave the panel. The gold button is one of them because too little
    // gold leads to the shop.
    game->Tap(CLOSE);
    game->PressBack();
    game->Tap(CHEFS + "Gold");
    EXPECT_TRUE(IsOpen());
}

TEST_F(ServicePanelsTest, APressOpensAnAreaHoweverLongItLastsAndADragOrAPinchDoesNot) {
    using Kind = DisplayEvent::Kind;
    const Vec2 kitchen(Camera::Main()->ToScreen(Area("Kitchen")._pTapPosition()));
    const auto touch = [&](Kind kind, Vec2 offset, int finger = 1) {
        // The kitchen's point and the offset count y upwards, while the pointer event counts it
        // downwards, hence the subtraction from the screen height.
        Input::Feed({.kind = kind,
                     .pointer = finger,
                     .position = {kitchen.x + offset.x, Screen::Size().y - kitchen.y - offset.y}});
        game->app.Frame(FRAME);
    };
    // Lifts the first finger, notes whether a panel came up and closes it, so that the next round
    // starts from the bare café.
    const auto opensAtLast = [&] {
        touch(Kind::POINTER_UP, {2, 2});
        game->app.RunFor(0.6);
        const bool isOpen = IsOpen();
        if (isOpen) game->PressBack();
        game->app.RunFor(1);
        return isOpen;
    };
    for (const double seconds : {0.05, 0.2, 0.4, 1.0}) {
        touch(Kind::POINTER_DOWN, {});
        // A finger that trembles by a few pixels still makes a press, however long it rests.
        touch(Kind::POINTER_MOVE, {3, -2});
        game->app.RunFor(seconds);
        EXPECT_TRUE(opensAtLast()) << seconds;
    }
    // In the first round one finger moves 200 pixels away and returns to its start, so the drag
    // has to be remembered, not judged by the final distance. In the second round another finger
    // does the moving and is lifted first. The finger on the kitchen stays still, and its release
    // must not open anything either.
    for (const int finger : {1, 2}) {
        touch(Kind::POINTER_DOWN, {});
        if (finger == 2) touch(Kind::POINTER_DOWN, {0, -300}, finger);
        touch(Kind::POINTER_MOVE, {0, -200}, finger);
        touch(Kind::POINTER_MOVE, {}, finger);
        if (finger == 2) touch(Kind::POINTER_UP, {}, finger);
        game->app.RunFor(0.5);
        EXPECT_FALSE(opensAtLast()) << finger << " fingers";
    }
}

TEST_F(ServicePanelsTest, ADoubleTapBuysOnceAtThePriceThatWasSeen) {
    const std::string steps = PAGES + "Kitchen/Bottom/Card/Money";
    Open(Area("Kitchen"));
    SetMoney(1e6);
    RunFrames(1);
    for (const std::string& button : {steps, UPGRADE}) {
        TapTogether({button});
        // Only five frames, about 0.08 seconds, lie between the taps. By then the button stands
        // for the next level at a new price, so the second tap must buy nothing. The longer wait
        // afterwards keeps the two buttons apart.
        RunFrames(5);
        TapTogether({button});
        game->app.RunFor(0.6);
    }
    EXPECT_EQ(LevelOf(Area("Kitchen"), ETrack::STORE_ROOM), 1);
    EXPECT_EQ(Area("Kitchen")._pLevel(), 1);
}

TEST_F(ServicePanelsTest, EveryWayOutGivesTheCameraBackWhateverIsPressedMeanwhile) {
    CafeSetUp::BuyTable();
    CafeSetUp::BuyTable();
    // The first way touches an arrow in the same frame as the close button, so changing the page
    // must not keep the panel or the camera.
    const std::function<void()> ways[] = {[&] {
                                              TapTogether({CLOSE, SHEET + "Arrows/Right"});
                                          },
                                          [&] { game->PressBack(); },
                                          [&] {
                                              game->TapAt({100, 750});
                                          }};
    for (const auto& close : ways) {
        // A finger might hit the timer that lies on the table by now.
        Place(0).OnPressed();
        game->app.RunFor(0.6);
        ASSERT_TRUE(IsOpen());
        EXPECT_FALSE(CameraController::_pCanPanAndZoom());
        close();
        game->app.RunFor(0.6);
        EXPECT_FALSE(IsOpen());
        // Closing has to clear three things together: the current area, the focus of the camera
        // and the lock on panning. One left behind would disturb the next round.
        EXPECT_FALSE(Cafe()._pCurrentCafeArea());
        EXPECT_FALSE(CameraController::_pIsFocused());
        EXPECT_TRUE(CameraController::_pCanPanAndZoom());
    }
}

TEST_F(ServicePanelsTest, AnAreaStandsBetweenTheTopBarAndItsPanelInEveryWindow) {
    CafeSetUp::BuyTable();
    for (const Vec2 window : {Vec2(540, 1170), Vec2(768, 1024), Vec2(960, 540)}) {
        Screen::Set(window);
        for (CafeAreaBase* area : std::initializer_list<CafeAreaBase*>{&Place(0), &Area("Kitchen"), &Area("Bar"),
                                                                       &Area("Management"), &Area("Front of house")}) {
            area->OnPressed();
            game->app.RunFor(0.6);
            const Vec3 seen = Camera::Main()->ToScreen(area->_pTapPosition());
            const Rect panel = GameRun::Find("ScreenOverlayAreas/Safe/Slide/Root/Column").ScreenRect();
            // The panel is 1080 units wide, which turns the margins into pixels for each window.
            // For a panel of 540 pixels a unit is 0.5, so 100 units become 50 pixels.
            const float unit = panel.width / 1080;
            // The area must appear at least 100 units above the panel, at least 400 below the
            // upper edge of the window, and within 200 of the middle.
            EXPECT_GT(seen.y, panel.y + panel.height + 100 * unit) << area->Name() << window.x;
            EXPECT_LT(seen.y, window.y - 400 * unit) << area->Name() << window.x;
            EXPECT_NEAR(seen.x, window.x / 2, 200 * unit) << area->Name() << window.x;
            game->PressBack();
        }
    }
}

TEST_F(ServicePanelsTest, TheCafeIsInThePictureAfterAPanelThatWasOpenedFromCloseUp) {
    // Taken before the camera is moved in and aside. After the panel closes, the camera must be
    // exactly here and not at the close-up it was opened from.
    const Vec3 wholeCafe = Camera::Main()->Object().Position();
    CameraController::_pInstance()->SetCameraFieldOfView(-1);
    CameraController::_pInstance()->AutoMoveCamera({-3, 0, -1});
    game->app.RunFor(1.1);
    Place(0).OnPressed();
    game->app.RunFor(0.6);
    EXPECT_TRUE(IsOpen());
    game->PressBack();
    game->app.RunFor(0.6);
    EXPECT_EQ(Camera::Main()->Object().Position(), wholeCafe);
}

}  // namespace
