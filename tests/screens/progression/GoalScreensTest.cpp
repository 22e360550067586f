/*
 * Follows goals from being achieved to the popup, the claim, and the next goal that slides into
 * the same line of the list. Tables are bought or upgraded to achieve goals, WaitForPopup waits
 * for the completed goal's screen, and the claim is compared with the money before. Other tests
 * tap a line and check where the game ends up. GoalsController holds the active and completed
 * goals for all of them, so tests that need a certain goal first work through the ones in front of
 * it.
 */
#include <gtest/gtest.h>

#include "economy/goals/GoalsController.h"
#include "economy/goals/Reward.h"
#include "economy/inventory/InventoryController.h"
#include "flow/camera/CameraController.h"
#include "gamedata/CafeMenuItem.h"
#include "platform/io/Files.h"
#include "platform/io/Text.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Image.h"
#include "screens/hud/panels/ScreenOverlayAreas.h"
#include "screens/overlays/progression/GoalPanel.h"
#include "screens/overlays/progression/GoalView.h"
#include "screens/overlays/progression/ScreenOverlayCompletedGoal.h"
#include "screens/overlays/progression/ScreenOverlayGoals.h"
#include "services/lifecycle/OnApplicationPauseManager.h"
#include "tests/screens/progression/RewardsTest.h"
#include "ui/localisation/LocalisationFacade.h"

namespace {

class GoalScreensTest : public RewardsTest {
protected:
    static constexpr char CLAIM[] = "ScreenOverlayCompletedGoal/Window/Board/Claim";
    static constexpr char CLOSE[] = "ScreenOverlayGoals/Window/Rail/Close";
    static constexpr char ZONE_PRICE[] = "ScreenCafeRoot/Zone offer/Card/Money/Content/Tag/Amount";

    // Lines count from 1. The slip is the part that slides, and its anchored x is 0 at rest and
    // negative on its way out.
    static std::string Line(int number) {
        return "ScreenOverlayGoals/Window/Board/Line " + std::to_string(number) + "/Slip";
    }
    static Ref<Tile> BuyTable(int seats = 1) {
        const Ref<Tile> table = CafeSetUp::BuyTable(seats);
        GoalsController::_pInstance()->SetEnabled(true);
        return table;
    }
    void OpenList() {
        TryShowOverlay<ScreenOverlayGoals>();
        Wait(0.6);
    }
    /// Completes goals until one of that type is there, and none that is achieved already.
    static void BringToFirstLine(Goal::EGoalType type) {
        const Ref<GoalsController> controller = GoalsController::_pInstance();
        // An achieved goal goes first, whatever its type, because its popup would otherwise come
        // up in the middle of the test. If none is achieved, the front goal is dropped until the
        // wanted type stands there. The goals are read again on each pass, as a claim replaces
        // them. The loop has no other end, so the type must come up sooner or later, and the list
        // must not be empty.
        while (true) {
            const GoalsController::Goals& goals = GoalsController::_pActiveGoals();
            const auto achieved =
                std::ranges::find_if(goals, [](const auto& goal) { return GoalsController::IsGoalAchieved(*goal); });
            if (achieved == goals.end() && goals.front()->_pType() == type) return;
            controller->CompleteGoal(achieved == goals.end() ? goals.front() : *achieved);
            GoalsController::ClaimGoalReward(controller->Object());
        }
    }
    bool WaitForPopup() {
        // Gives up after 5 s and then returns false, which tests also use to show that no further
        // popup comes. The extra 0.6 s lets the popup settle before it is tapped.
        const bool came = game->app.RunUntil(IsScreenShowing<ScreenOverlayCompletedGoal>, 5);
        Wait(0.6);
        return came;
    }
};

TEST_F(GoalScreensTest, AGoalIsPaidOnceAndTheNextTakesItsLine) {
    BuyTable();
    BuyTable();
    const double before = Money();
    ASSERT_TRUE(WaitForPopup());
    // Back must not dismiss a reward that is not claimed yet, so the text is read after it.
    game->PressBack();
    EXPECT_EQ(GameRun::TextAt("ScreenOverlayCompletedGoal/Window/Board/Text"), "Buy <#1A639CFF>table 2</color>");

    TapTwice(CLAIM);
    // Long enough for the popup to go, but short of the end of the slide. The list has to hide its
    // close button and keep the camera locked until then.
    Wait(0.7);
    EXPECT_FALSE(IsScreenShowing<ScreenOverlayCompletedGoal>());
    EXPECT_FALSE(CameraController::_pCanPanAndZoom());
    EXPECT_FALSE(IsSeen(CLOSE));
    EXPECT_TRUE(GameRun::TextAt(Line(3) + "/Text").starts_with("Buy"));
    Wait(FLIGHT_SECONDS);
    // Two taps paying twice would give 60.
    EXPECT_EQ(Money(), before + 30);
    EXPECT_EQ(GameRun::TextAt(Line(3) + "/Reward/Amount"), "56");
    EXPECT_EQ(GameRun::Find(Line(3)).AnchoredPosition().x, 0);

    game->Tap(CLOSE);
    EXPECT_EQ(game->Location(), "ScreenCafeRoot");
    EXPECT_TRUE(CameraController::_pCanPanAndZoom());
}

TEST_F(GoalScreensTest, TheListCompletesWhatIsAchievedAlreadyOneAfterTheOther) {
    // One call achieves two goals, worth 20 and 30: the purchase with its seats, and the decor.
    BuyTable(2)->UpgradeAreaItem(GameDefines::EAreaUpgradeType::DECOR);
    const double before = Money();
    OpenList();
    // Tapping a line while a popup is due must not lead away from the list.
    game->Tap(Line(3));
    EXPECT_TRUE(IsScreenShowing<ScreenOverlayGoals>());
    for (int goal = 0; goal < 2; ++goal) {
        ASSERT_TRUE(WaitForPopup());
        game->Tap(CLAIM);
    }
    // Both rewards are claimed, so a third popup would be a repeat.
    EXPECT_FALSE(WaitForPopup());
    EXPECT_EQ(Money(), before + 20 + 30);
    EXPECT_TRUE(IsSeen(CLOSE));
}

TEST_F(GoalScreensTest, AGoalThatComesOverTheListNeverShowsAnEmptyOrASecondBoard) {
    const std::string popup = "ScreenOverlayCompletedGoal/Window";
    BuyTable(2);
    OpenList();
    ASSERT_TRUE(game->app.RunUntil(IsScreenShowing<ScreenOverlayCompletedGoal>, 5));
    // Eight steps of 1/30 s cover about the first 0.27 s, when a window without content or a board
    // out of place would be seen. The popup's own backdrop has to stay off, and its board has to
    // lie at the height of the list's board in each step.
    for (int frame = 0; frame < 8; ++frame) {
        EXPECT_FALSE(GameRun::Find(popup).Get<Image>()->IsEnabled()) << frame;
        EXPECT_EQ(GameRun::Find(popup + "/Board").ScreenRect().y,
                  GameRun::Find("ScreenOverlayGoals/Window/Board").ScreenRect().y)
            << frame;
        Wait(1 / 30.0);
    }
}

TEST_F(GoalScreensTest, AfterAQuickClaimTheLinesCanBeReadInTheLanguageOfToday) {
    BuyTable();
    // Opens the list once in the first language, so that its lines hold old texts when the
    // language changes.
    OpenList();
    game->Tap(CLOSE);
    LocalisationFacade::Instance()->language("DE");
    BuyTable();
    ASSERT_TRUE(game->app.RunUntil(IsScreenShowing<ScreenOverlayCompletedGoal>, 5));
    // Claims after 0.1 s, while the popup is still coming in. Its board has to vanish at once and
    // not cover the lines.
    Wait(0.1);
    game->Tap(CLAIM);
    EXPECT_EQ(GameRun::Find("ScreenOverlayCompletedGoal/Window/Board").Get<CanvasGroup>()->Alpha(), 0);
    EXPECT_TRUE(GameRun::TextAt(Line(1) + "/Text").starts_with("Stell")) << GameRun::TextAt(Line(1) + "/Text");
}

TEST_F(GoalScreensTest, ADishIsShownBeforeItsLineLeaves) {
    static constexpr char REVEAL[] = "ScreenOverlayCompletedGoal/Reveal";
    const auto claimADish = [this] {
        // Works through goals without their screens until the front one rewards a dish. Only that
        // one is completed and claimed by hand.
        while (GoalsController::_pActiveGoals().front()->_pReward()->_pRewardType() !=
               GameDefines::ERewardType::RANDOM_DISH) {
            GoalsController::_pInstance()->CompleteGoal(GoalsController::_pActiveGoals().front());
            GoalsController::ClaimGoalReward(GoalsController::_pInstance()->Object());
        }
        Wait(FLIGHT_SECONDS);
        // Keeps its own reference, because the goal leaves the active list when it is claimed and
        // its reward is read afterwards.
        const Ref<Goal> goal = GoalsController::_pActiveGoals().front();
        GoalsController::_pInstance()->CompleteGoal(goal);
        EXPECT_TRUE(WaitForPopup());
        TapTwice(CLAIM);
        Wait(2);
        return goal->_pReward()->_pRewardedFood();
    };
    BuyTable();
    const Ref<CafeMenuItem> dish = claimADish();
    ASSERT_TRUE(dish && IsSeen(REVEAL));
    EXPECT_EQ(GameRun::TextAt(std::string(REVEAL) + "/Stage/Words/Name"), dish->GetLocalisedMenuItemName());
    // The line must wait while the dish is shown, and starts to leave only after the dish is
    // collected.
    EXPECT_EQ(GameRun::Find(Line(1)).AnchoredPosition().x, 0);
    game->Tap(std::string(REVEAL) + "/Stage/Collect");
    EXPECT_EQ(game->Location(), "ScreenCafeRoot.ScreenOverlayGoals");
    Wait(1.3);
    EXPECT_LT(GameRun::Find(Line(1)).AnchoredPosition().x, 0);

    // With no dish left to give, the reward has no food, and the popup closes without a reveal.
    InventoryController::UnlockAll();
    EXPECT_FALSE(claimADish()) << "gold in its place";
    EXPECT_FALSE(IsScreenShowing<ScreenOverlayCompletedGoal>());
}

TEST_F(GoalScreensTest, AGoalThatWasPushedAsideIsReportedOnce) {
    const auto reports = [&] {
        // A log that does not exist yet counts as empty, so the result is 0.
        const std::string events = Files::Read(device.folder / "events.jsonl").value_or("");
        return std::ranges::count_if(Text::Split(events, '\n'),
                                     [](std::string_view line) { return line.find("goalReached") != line.npos; });
    };
    GoalsController& goals = *GoalsController::_pInstance();
    // A copy, because the active goals may change while the indices below are still used.
    const GoalsController::Goals first = GoalsController::_pActiveGoals();
    goals.CompleteGoal(first[0]);
    const auto one = reports();
    ASSERT_GT(one, 0);
    goals.CompleteGoal(first[1]);
    goals.CompleteGoal(first[0]);
    EXPECT_EQ(GoalsController::_pCompletedGoal(), first[0]);
    // One goal may write several lines, so the count for the first goal is the unit. Completing
    // first[0] again brings it back as the current goal but must add nothing: two goals give 2 ×
    // one, not 3.
    EXPECT_EQ(reports(), 2 * one);
}

TEST_F(GoalScreensTest, AnUpgradeCountsForItsOwnTableOnly) {
    const Ref<Tile> first = BuyTable(), second = BuyTable();
    // Claims what the purchases achieved, as a goal left over from them would spoil the check for
    // none below.
    GoalsController::ClaimGoalReward(first->Object());
    // Marks the first table as the one the player pressed, without moving the camera or opening
    // its panel by a tap.
    Tile::_OnTilePressed->Raise(*first);
    second->UpgradeAreaItem(GameDefines::EAreaUpgradeType::SEAT);
    EXPECT_FALSE(GoalsController::_pCompletedGoal());
    first->UpgradeAreaItem(GameDefines::EAreaUpgradeType::SEAT);
    EXPECT_TRUE(GoalsController::_pCompletedGoal());
}

TEST_F(GoalScreensTest, AKillNeitherLosesNorRepeatsAReward) {
    BuyTable();
    BuyTable();
    const double before = Money();
    OnApplicationPauseManager::SaveNow();
    // The first kill comes with the goal achieved but unclaimed, and its popup has to return.
    KillAndRestart();

    OpenList();
    ASSERT_TRUE(WaitForPopup());
    TapTwice(CLAIM);
    OnApplicationPauseManager::SaveNow();  // the notes are still in the air
    KillAndRestart();

    OpenList();
    EXPECT_FALSE(WaitForPopup());
    // The second kill came with the reward claimed and saved but its notes not landed. It must be
    // paid in full and offered no more, so both kills together give 30.
    EXPECT_EQ(Money(), before + 30);
}

TEST_F(GoalScreensTest, ALineLeadsToItsTableAlsoAfterAnInterruptedSlide) {
    const Ref<Tile> first = BuyTable();
    BuyTable();
    ASSERT_TRUE(WaitForPopup());
    game->Tap(CLAIM);
    // Stops in the middle of the slide, so that closing everything has to release the camera and
    // leave the lines usable.
    Wait(0.6);
    ScreenBaseProject::CloseAllOverlayScreens();
    Wait(1);
    EXPECT_TRUE(CameraController::_pCanPanAndZoom());

    OpenList();
    Wait(2);
    // The second tap falls on the same point after the first has led away, and must not change
    // where the player arrives.
    TapTwice(Line(2));
    Wait(1);
    EXPECT_EQ(game->Location(), "ScreenCafeRoot.ScreenOverlayAreas");
    EXPECT_TRUE(Cafe()._pCurrentCafeArea().As<Tile>() == first);
}

TEST_F(GoalScreensTest, ALineForATableThatIsNotThereLeadsToItsPurchase) {
    OpenList();
    game->Tap(Line(1));
    ASSERT_TRUE(IsScreenShowing<ScreenOverlayAreas>());
    // The camera has gone to the place of the table, which can be bought there.
    EXPECT_FALSE(Cafe()._pCurrentCafeArea()->IsBought());
}

TEST_F(GoalScreensTest, ALineForATableInALockedZoneLeadsToThePriceOfTheZone) {
    // Fills the open zone, so that the next table to buy lies behind the zone's price. The tables
    // are bought without the fixture's BuyTable.
    for (int table = 0; table < 5; ++table) CafeSetUp::BuyTable();
    BringToFirstLine(Goal::EGoalType::PURCHASE_TABLE);
    Wait(FLIGHT_SECONDS);
    game->Tap(Line(1));
    Wait(1);
    EXPECT_EQ(game->Location(), "ScreenCafeRoot");
    EXPECT_TRUE(IsSeen(ZONE_PRICE));
    EXPECT_EQ(GameRun::TextAt(ZONE_PRICE), "3,400");
}

TEST_F(GoalScreensTest, OnlyLinesThatLeadSomewhereHaveAnArrow) {
    using enum Goal::EGoalType;
    OpenList();
    // The first pair sets the type for the braces after it. Goals about a table have a place to go
    // to, while the other two have none to show.
    for (const auto& [type, leadsSomewhere] :
         {std::pair(UPGRADE_SEATING, true), {PURCHASE_TABLE, true}, {ATTRACT, false}, {SPEED_UP_COOKING, false}}) {
        BringToFirstLine(type);
        Wait(FLIGHT_SECONDS);
        EXPECT_EQ(IsSeen(Line(1) + "/Arrow"), leadsSomewhere) << EnumText(type);
    }
}

TEST_F(GoalScreensTest, AResearchLineOpensResearchAlsoFromATablesPanel) {
    const Ref<Tile> table = BuyTable();
    BringToFirstLine(Goal::EGoalType::RESEARCH);
    // Opens the table's panel and focuses the camera on it, which the tap on the line then has to
    // undo.
    table->OnPressed();
    Wait(FLIGHT_SECONDS);
    game->Tap(Line(1));
    Wait(1);
    EXPECT_EQ(game->Location(), "ScreenCafeRoot.ScreenOverlayResearch");
    // The focus on the table has ended, but the open research overlay still holds the camera.
    EXPECT_FALSE(CameraController::_pIsFocused() || CameraController::_pCanPanAndZoom());
}

TEST_F(GoalScreensTest, ALineThatAsksForATapInTheCafeLeavesATablesPanel) {
    const Ref<Tile> table = BuyTable();
    BringToFirstLine(Goal::EGoalType::ATTRACT);
    table->OnPressed();
    Wait(FLIGHT_SECONDS);
    game->Tap(Line(1));
    Wait(1);
    EXPECT_EQ(game->Location(), "ScreenCafeRoot");
    // This goal is met by tapping in the café itself, so neither the panel nor the list may stay
    // in the way.
    EXPECT_FALSE(CameraController::_pIsFocused());
}

TEST_F(GoalScreensTest, ALineWithoutItsPartsStopsNobody) {
    BuyTable();
    GoalPanel& line = SceneObject::Make("Line").Add<GoalPanel>();
    // The view is a bare component without the children that it normally draws on. The test passes
    // if neither Setup nor StopSliding crashes.
    Field<Ref<GoalView>>(line, "_view") = line.Object().Add<GoalView>();
    // With no goals the loop would run zero times and the test would prove nothing.
    ASSERT_FALSE(GoalsController::_pActiveGoals().empty());
    for (const Ref<Goal>& goal : GoalsController::_pActiveGoals()) line.Setup(goal);
    line.StopSliding();
}

}  // namespace
