/*
 * Tests the café's HUD by tapping it as a player would and reading back what is seen, where it
 * lies and which screens are open. A test brings about a state, such as a boost, a lesson, a popup
 * or a camera focus, by a tap, a raised event or a direct call, then runs the app and compares.
 * Those waits belong to the checks, since fades and slides need game time to finish. The last test
 * uses another fixture, because it has to build the HUD a second time.
 */
#include <gmock/gmock.h>

#include "cafe/CafeController.h"
#include "cafe/bubbles/WorldBubble.h"
#include "cafe/tables/Tile.h"
#include "economy/buffs/BuffModifierController.h"
#include "economy/buffs/CafeSpeedController.h"
#include "economy/currency/CurrencyController.h"
#include "economy/inventory/InventoryController.h"
#include "flow/GameController.h"
#include "flow/TimedEventController.h"
#include "flow/camera/CameraController.h"
#include "gamedata/GameData.h"
#include "gamedata/InventoryItemBase.h"
#include "platform/input/Pointers.h"
#include "platform/input/Screen.h"
#include "platform/services/NotificationList.h"
#include "platform/ui/Button.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Image.h"
#include "platform/ui/RichText.h"
#include "screens/ScreenQueries.h"
#include "screens/hud/panels/PanelParts.h"
#include "screens/hud/panels/ScreenOverlayAssignTable.h"
#include "screens/hud/panels/ScreenOverlayLockedArea.h"
#include "screens/hud/shop/ScreenOverlayEarnings.h"
#include "screens/hud/shop/ScreenOverlayHireStaff.h"
#include "screens/hud/shop/ScreenOverlayRemoveAds.h"
#include "screens/overlays/adverts/ScreenOverlayAdWatchGoal.h"
#include "screens/overlays/settings/ScreenOverlayLocalNotifications.h"
#include "screens/overlays/settings/ScreenOverlayRateThisApp.h"
#include "screens/overlays/settings/ScreenOverlaySettings.h"
#include "services/review/ProjectInAppReviewFacade.h"
#include "tests/screens/hud/HudFixture.h"
#include "tests/support/OpenCafeTest.h"
#include "ui/UIData.h"
#include "ui/screens/ScreenAnimation.h"

namespace {
using MainHudTest = HudFixture;
using GameDefines::EBuffModifierType;
using GameDefines::ECafe;
using testing::HasSubstr;

bool TakesPressAt(const std::string& path) {
    const Rect place = GameRun::Find(path).ScreenRect();
    // Asks what a press on the middle would really hit. It is false when nothing is there or when
    // the object hit has no HUD above it, such as the café showing through.
    const Ref<SceneObject> hit = Pointers::HitTest({place.x + place.width / 2, place.y + place.height / 2}).object;
    return hit && hit->GetAbove<ScreenLayerMainHUD>();
}

TEST_F(MainHudTest, ABoostShowsWhileItRunsAndTellsWhatItDoesForFourSeconds) {
    const std::string tab = HUD + "Left edge/Speed boost";
    // Lets time pass first, then reads the info's offset: 0 is slid out, -250 is tucked away.
    const auto slideAfter = [&](double seconds) {
        app.RunFor(seconds);
        return GameRun::Find(tab + "/Window/Info").Object().LocalPosition().x;
    };
    EXPECT_FALSE(IsSeen(tab));
    // The boost is on while a timer with this id runs, so adding the timer is enough to start it.
    TimedEventController::AddEventTimer(
        BuffModifierController::GetEventId(ECafe::VARI_REREDAR, EBuffModifierType::MOD_MOVEMENT_SPEED_BOOST), 12);
    app.RunFor(0.5);
    EXPECT_EQ(GameRun::TextAt(tab + "/Window/Info/Text"), "x2 speed boost");

    game.Tap(tab);
    // Three seconds after the tap the text is still out, and at four and a half it is back, which
    // puts the four seconds in between.
    EXPECT_NEAR(slideAfter(3), 0, 1);
    EXPECT_NEAR(slideAfter(1.5), -250, 1);
    // The second tap puts the text away at once instead of starting its time again.
    game.Tap(tab);
    game.Tap(tab);
    EXPECT_NEAR(slideAfter(0.5), -250, 1);
    app.RunFor(5);
    EXPECT_FALSE(IsSeen(tab));
}

TEST_F(MainHudTest, ALessonBringsItsButtonAndTakesTheOthersAway) {
    const auto lesson = AddLesson(Lesson::STAR_RATING, /*hidesCounter=*/true);
    const Ref<CanvasGroup> counter = GameRun::Find(HUD + "Places").Get<CanvasGroup>();
    // A new player has no Menu button yet; the lesson has to bring it.
    EXPECT_FALSE(IsSeen(HUD + "Places/Menu"));

    Begin(*lesson);
    EXPECT_TRUE(IsSeen(HUD + "Places/Menu"));
    EXPECT_FALSE(IsSeen(HUD + "Places/Goals") || IsSeen(HUD + "Column/Settings"));
    // Half faded is how the counter looks while a lesson hides it.
    EXPECT_EQ(counter->Alpha(), 0.5f);
    // Called directly, since a tap might be stopped by the faded counter before it reached them.
    // The handlers themselves must refuse during a lesson.
    Hud().OnBtnShopPressed();
    Hud().OnBtnCustomisePressed();
    game.Tap(TOP + "Gold");
    game.Tap(TOP + "Cafe Name");
    // One check covers all four attempts, as a screen opened by any of them would be part of the
    // location.
    EXPECT_EQ(game.Location(), "ScreenCafeRoot");

    lesson->ShowCounter();
    app.RunFor(0.1);
    EXPECT_TRUE(counter->IsInteractable()) << "a later step points at it";

    // The lesson's own button stays afterwards, while the others return.
    FtueController::_pInstance()->OnModuleFinish();
    app.RunFor(0.1);
    EXPECT_TRUE(IsSeen(HUD + "Places/Menu") && IsSeen(HUD + "Column/Settings"));
    EXPECT_EQ(counter->Alpha(), 1);
}

TEST_F(MainHudTest, ButtonsBesideAPageInAWideWindowGoWhileTheyCannotBeUsed) {
    const Ref<CanvasGroup> side = GameRun::Find(HUD + "Column").Get<CanvasGroup>();
    // At 1280 by 720 the column must fade out beside the open page; at 540 by 960 it keeps its
    // full alpha.
    for (const Vec2 window : {Vec2(1280, 720), Vec2(540, 960)}) {
        Screen::Set(window);
        Hud().OnBtnShopPressed();
        app.RunFor(1);
        EXPECT_EQ(side->Alpha(), window.x > window.y ? 0 : 1);
        game.Tap(TOP + "Map");
        app.RunFor(1);
        EXPECT_EQ(side->Alpha(), 1);
        // Full alpha alone would not show that the button can be pressed again.
        EXPECT_TRUE(TakesPressAt(HUD + "Column/Settings"));
    }
}

TEST_F(MainHudTest, ButtonsWaitForSlidesAndForLessonsThatLockThem) {
    const std::string settings = HUD + "Column/Settings";
    // A start without its finish holds the HUD in the middle of a slide, so the next tap must do
    // nothing.
    ScreenAnimation::_OnStart->Raise();
    game.Tap(settings);
    ScreenAnimation::_OnFinish->Raise();
    ASSERT_TRUE(Hud()._pMapButton());
    Hud().DisableAllButtonsExcept(Hud()._pMapButton());
    game.Tap(settings);
    // Covers both taps, the one during the slide and the one under the lock, since settings opened
    // by either would still be there.
    EXPECT_EQ(game.Location(), "ScreenCafeRoot");

    Hud().EnableAllButtons();
    game.Tap(settings);
    EXPECT_THAT(game.Location(), HasSubstr("Settings"));
}

TEST_F(MainHudTest, ASecondFocusDuringTheFadeInKeepsTheHudAway) {
    CameraController& camera = *CameraController::_pInstance();
    const Ref<CanvasGroup> group = Hud().Get<CanvasGroup>();
    const Ref<Tile> table = CafeSetUp::BuyTable();
    camera.FocusCameraOnArea(table);
    app.RunFor(1);
    camera.UnFocusCamera();
    // Stops part of the way through the fade-in, so the second focus has to overrule a fade that
    // is still running.
    app.RunFor(0.3);
    camera.FocusCameraOnArea(table);
    // Gives the interrupted fade time to end, which would bring the HUD back if it had been left
    // to run.
    app.RunFor(2);
    EXPECT_EQ(group->Alpha(), 0);
    EXPECT_FALSE(group->IsInteractable());
    EXPECT_FALSE(TakesPressAt(HUD + "Column/Settings")) << "the café behind it does";

    camera.UnFocusCamera();
    app.RunFor(1.1);
    EXPECT_EQ(group->Alpha(), 1);
    EXPECT_TRUE(group->IsInteractable());
    EXPECT_TRUE(TakesPressAt(HUD + "Column/Settings"));
}

TEST_F(MainHudTest, OnlyNewDecorLightsTheStyleBadge) {
    const auto give = [](GameDefines::EInventoryItem item) {
        // Only the event is raised, with the item's data, so the test need not buy anything.
        InventoryController::_OnItemAddedToInventory->Raise(InventoryController::GetInventoryItemDataFromAnyCafe(item));
    };
    const std::string badge = HUD + "Places/Customise/Badge";
    give(GameDefines::EInventoryItem::PIZZA);
    EXPECT_FALSE(IsSeen(badge));
    give(GameDefines::EInventoryItem::FLOOR_BASIC);
    EXPECT_TRUE(IsSeen(badge));
    // Opening the place counts as having seen what is new.
    game.Tap(HUD + "Places/Customise");
    EXPECT_FALSE(IsSeen(badge));
}

TEST_F(MainHudTest, TheSpeedWidgetsFollowTheGauge) {
    for (const char* widget : {"Speed button", "Speed meter"}) {
        EXPECT_FALSE(IsSeen(HUD + widget));
        // Both widgets start hidden, so they are switched on by hand before they are tapped and
        // read.
        GameRun::Find(HUD + widget).Object().SetActive(true);
    }
    game.Tap(HUD + "Speed button");
    // The tap brings up the time, which has gone again a second later.
    EXPECT_NE(GameRun::TextAt(HUD + "Speed button/Time"), "");
    app.RunFor(1);
    EXPECT_EQ(GameRun::TextAt(HUD + "Speed button/Time"), "");

    CafeSpeedController::_pInstance()->OnBoostCafeSpeed(10.1f);
    app.RunFor(0.1);
    // The label is one above the level: level 1 reads "x2".
    const std::string level = "x" + std::to_string(CafeSpeedController::_pInstance()->_pCafeSpeedLevel() + 1);
    // Makes sure the boost raised the level at all, as labels left at "x1" would otherwise match
    // too.
    EXPECT_NE(level, "x1");
    EXPECT_EQ(GameRun::TextAt(HUD + "Speed button/Marker/Level"), level);
    EXPECT_EQ(GameRun::TextAt(HUD + "Speed meter/Front/Middle/Level"), level);
    // The needle's right-hand direction has a height of about 1, so it stands turned a quarter
    // from level.
    EXPECT_NEAR(GameRun::Find(HUD + "Speed meter/Front/Pivot/Needle").Object().Right().y, 1, 0.01);
}

TEST_F(MainHudTest, TheCameraIsLockedUntilTheLastPopupHasGoneHoweverItEnds) {
    game.Tap(HUD + "Column/Settings");
    TryShowOverlay<ScreenOverlayLocalNotifications>();
    // Lets the prompt finish opening before its button is tapped.
    app.RunFor(0.6);
    game.Tap("ScreenOverlayLocalNotifications/Window/Board/Pick/Buttons/Yes");
    EXPECT_EQ(game.Location(), "ScreenCafeRoot.ScreenOverlaySettings");
    // Settings is still open beneath the prompt just closed, so the lock must outlast the upper
    // popup.
    EXPECT_FALSE(CameraController::_pCanPanAndZoom());
    EXPECT_FALSE(ScreenBaseProject::IsBaseScreenOnTop());

    // No frame runs after this, so the lock has to go within the call itself.
    ScreenOverlaySettings::_pInstance()->EndFlow();
    EXPECT_TRUE(CameraController::_pCanPanAndZoom());
    EXPECT_TRUE(ScreenBaseProject::IsBaseScreenOnTop());

    TryShowOverlay<ScreenOverlaySettings>();
    // Here the popup is closed by the café's exit event and not by the player, and must give up
    // its lock all the same.
    CafeController::_OnExitCafe->Raise(ECafe::VARI_REREDAR);
    EXPECT_FALSE(IsScreenShowing<ScreenOverlaySettings>());
    EXPECT_TRUE(CameraController::_pCanPanAndZoom());
}

TEST_F(MainHudTest, NoPopupLetsTheCafeSlideAboutBehindIt) {
    // The type travels as an argument so that the lambda can deduce Popup; naming a template
    // argument on a lambda call is clumsy.
    const auto expectLock = [&]<class Popup>(std::type_identity<Popup>) {
        // All popups share these checks, so the trace tells which one failed.
        SCOPED_TRACE(Popup::_pInstance()->Name());
        TryShowOverlay<Popup>();
        app.RunFor(0.1);
        EXPECT_TRUE(IsScreenShowing<Popup>());
        EXPECT_FALSE(CameraController::_pCanPanAndZoom());
        Popup::_pInstance()->EndFlow();
        app.RunFor(1);
        EXPECT_TRUE(CameraController::_pCanPanAndZoom());
    };
    expectLock(std::type_identity<ScreenOverlayAdWatchGoal>());
    expectLock(std::type_identity<ScreenOverlayRemoveAds>());
    expectLock(std::type_identity<ScreenOverlayHireStaff>());
    expectLock(std::type_identity<ScreenOverlayEarnings>());
    expectLock(std::type_identity<ScreenOverlayLockedArea>());
    expectLock(std::type_identity<ScreenOverlayAssignTable>());
}

TEST_F(MainHudTest, PromptsTurnToTheirSecondPageAndOpenOnTheFirstAgain) {
    const std::string window = "ScreenOverlayLocalNotifications/Window/", reminders = window + "Board/";
    // The first round closes the prompt on its second page. The second round shows that it opens
    // on the first page again.
    for (int round = 0; round < 2; ++round) {
        TryShowOverlay<ScreenOverlayLocalNotifications>();
        app.RunFor(0.6);
        EXPECT_FALSE(IsSeen(reminders + "Confirm/Title"));
        game.Tap(reminders + "Pick/Buttons/No");
        EXPECT_FALSE(IsSeen(reminders + "Pick/Title"));
        EXPECT_FALSE(NotificationList::IsAllowed());
        game.Tap(reminders + "Confirm/Buttons/Yes");
        EXPECT_EQ(game.Location(), "ScreenCafeRoot");
    }
    // The order matters: "Yes" allows reminders first, so closing the next prompt has to take that
    // back.
    for (const bool isAgreed : {true, false}) {
        TryShowOverlay<ScreenOverlayLocalNotifications>();
        app.RunFor(0.6);
        game.Tap(isAgreed ? reminders + "Pick/Buttons/Yes" : window + "Rail/Close");
        EXPECT_EQ(game.Location(), "ScreenCafeRoot");
        EXPECT_EQ(NotificationList::IsAllowed(), isAgreed);
    }

    TryShowOverlay<ScreenOverlayRateThisApp>();
    app.RunFor(0.6);
    game.Tap("ScreenOverlayRateThisApp/Window/Board/HavingFun/Buttons/Yes");
    // Saying yes to the first question is not yet a rating; only the second page makes it one.
    EXPECT_FALSE(ProjectInAppReviewFacade::_pHasRatedApp());
    game.Tap("ScreenOverlayRateThisApp/Window/Board/Rate/Buttons/Yes");
    EXPECT_TRUE(app.RunUntil([&] { return game.Location() == "ScreenCafeRoot"; }));
    EXPECT_TRUE(ProjectInAppReviewFacade::_pHasRatedApp());
}

TEST_F(MainHudTest, TheNextTablesSignShowsItsPriceOpensItsPlaceAndKeepsOutOfTheWay) {
    const std::string sign = "ScreenCafeRoot/Safe/Next table/Sign", button = sign + "/Button";
    const auto isAffordableWith = [&](double money) {
        CurrencyController& purse = *CurrencyController::_pInstance();
        // Adds the difference, which may be negative, to reach an exact balance: for 500 with 800
        // in the purse it adds -300.
        purse.AddMoney(money - purse._pMoney(), GameDefines::EAddCurrencyReason::REWARD, false);
        app.RunFor(0.1);
        return GameRun::Find(button).Get<Image>()->GetSprite() == UIData::GetButtonSpriteUpgrade();
    };
    CafeSetUp::BuyTable();
    app.RunFor(1);
    // Tiles count from 0, so this one is "Table 2".
    const Ref<Tile> next = CafeController::_pInstance()->_pTiles()[1];
    const double price = next->GetAreaUpgradeCost();
    EXPECT_EQ(GameRun::TextAt(button + "/Content/Word"), "Table 2");
    // The amount must be a plain number: std::stod stops at the first character that does not fit,
    // so "1,200" would read as 1.
    EXPECT_EQ(std::stod(GameRun::TextAt(button + "/Content/Tag/Amount")), price);
    // The sign must sort between bubbles two units further along FORWARD and those two units the
    // other way.
    const int order = GameRun::Find("ScreenCafeRoot/Safe/Next table").Get<Canvas>()->SortingOrder();
    EXPECT_GT(order, WorldBubble::SortOrderAt(next->Position() + FORWARD * 2.0f)) << "it covers the rings behind it";
    EXPECT_LT(order, WorldBubble::SortOrderAt(next->Position() - FORWARD * 2.0f));
    // One coin short and the exact price mark the edge: having just enough already counts as
    // affordable.
    EXPECT_FALSE(isAffordableWith(price - 1));
    EXPECT_TRUE(isAffordableWith(price));

    CameraController::OnUIButtonPressed();  // as after a tap on a ring
    game.Tap(button);
    // The panel must be about this very tile, not merely be open.
    EXPECT_EQ(Panels::CurrentArea().Get(), next.Get());
    EXPECT_FALSE(IsSeen(sign));
    game.PressBack();
    app.RunFor(2);
    EXPECT_TRUE(IsSeen(sign));

    CameraController::_pInstance()->AutoMoveCamera({7, 0, 9});
    app.RunFor(2);
    EXPECT_FALSE(IsSeen(sign)) << "the free places are at the edge, under the HUD's tabs";
    CameraController::_pInstance()->ResetCameraPosition();
    app.RunFor(2);
    EXPECT_TRUE(IsSeen(sign));
    // The temporary pointer from AddLesson lives until the end of the statement, so the reference
    // stays valid throughout Begin.
    Begin(*AddLesson(Lesson::RESEARCH));
    app.RunFor(0.2);
    EXPECT_FALSE(IsSeen(sign));
}

TEST_F(MainHudTest, TheCountersThingsComeBackAfterASheetAndLeaveNoGapInALesson) {
    // Measures the picture anew on each call, since it moves while its button stays put.
    const auto heightOfShop = [] { return GameRun::Find(HUD + "Places/Shop/Stand/Lift/Picture").ScreenRect().y; };
    const float standing = heightOfShop();
    game.Tap(HUD + "Places/Customise");
    // A lower y is further down the screen, so the picture has to sink by more than 80.
    EXPECT_LT(heightOfShop(), standing - 80);
    game.PressBack();
    app.RunFor(1);
    EXPECT_FLOAT_EQ(heightOfShop(), standing);

    // The cup is absent in the ordinary café and appears in a lesson, when other things have left
    // the counter.
    EXPECT_FALSE(IsSeen(HUD + "Places/Cup"));
    Begin(*AddLesson(Lesson::RESEARCH));
    EXPECT_TRUE(IsSeen(HUD + "Places/Cup"));
}

using HudLayoutTest = OpenCafeTest;

TEST_F(HudLayoutTest, TheBalanceChoosesTheLayout) {
    // Set before leaving, because the layout is chosen when the café is entered again; the HUD
    // already standing would not change.
    Field<bool>(*GameController::_pGameData(), "_useAltHudButtons") = true;
    LeaveAndComeBack();
    game->GoToCafe();
    // Asks for the object's own switch, so a hidden parent cannot make this pass.
    EXPECT_FALSE(GameRun::Find("ScreenLayerMainHUD/Safe/Places").Object().IsActive());
    const Ref<Button> map = GameRun::Find("ScreenLayerMainHUD/Safe/Six places/Map").Get<Button>();
    EXPECT_TRUE(map->Object().IsActiveInScene());
    // Code that asks the HUD for its map button must get the one of the chosen layout, not the
    // hidden one.
    EXPECT_EQ(ScreenLayerMainHUD::_pInstance()->_pMapButton(), map);
}
}  // namespace
