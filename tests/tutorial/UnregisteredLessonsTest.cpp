/*
 * Tests lesson modules one at a time, each added by hand to the controller of an open café. The
 * fixture buys the tutorial's table, Register adds the module under test, and FollowToTheEnd taps
 * through it and returns what the manager said. Where a lesson has a condition, ExpectToWait first
 * shows that it holds back, and then the test brings the condition about. Register must come
 * before the other helpers, as they ask for the state of the lesson it stores.
 */
#include <gtest/gtest.h>

#include <memory>
#include <string>
#include <vector>

#include "cafe/areas/Management.h"
#include "economy/currency/CurrencyController.h"
#include "economy/inventory/InventoryController.h"
#include "economy/inventory/StarRatingController.h"
#include "flow/GameController.h"
#include "flow/TimedEventController.h"
#include "platform/ui/Button.h"
#include "screens/ScreenQueries.h"
#include "screens/hud/ScreenLayerMainHUD.h"
#include "screens/overlays/adverts/ScreenOverlayBoost.h"
#include "screens/overlays/cafe/ScreenOverlayManager.h"
#include "screens/overlays/progression/ScreenOverlayNewMenuItem.h"
#include "tests/support/LessonFollower.h"
#include "tests/support/OpenCafeTest.h"
#include "tutorial/FtueController.h"
#include "tutorial/modules/FtueModuleAssignFood.h"
#include "tutorial/modules/FtueModuleCashBonus.h"
#include "tutorial/modules/FtueModuleDoneBasics.h"
#include "tutorial/modules/FtueModuleMenuPurchase.h"
#include "tutorial/modules/FtueModuleResearch.h"
#include "tutorial/modules/FtueModuleStarRating.h"
#include "tutorial/modules/FtueModuleUpgradeManager.h"
#include "tutorial/modules/FtueModuleUpgradeTable.h"

namespace {
using Lesson = FtueModuleBase::EModuleType;

// Starts each test in a café whose tutorial table has been levelled up once, with no lesson of its
// own added yet.
class UnregisteredLessonsTest : public OpenCafeTest {
protected:
    UnregisteredLessonsTest() {
        game->GoToCafe();
        // One place must be marked for the tutorial, as the table is used unchecked right after
        // the loop.
        for (const Ref<Tile>& place : Cafe()._pTiles()) {
            if (place->_pIsFtueTile()) table = place;
        }
        table->LevelUp();
    }

    template <class Module>
    void Register() {
        // The fixture keeps a share in the module, so that IsComplete can ask for its type later.
        lesson = std::make_shared<Module>();
        FtueController::_pInstance()->TryInitializeAndAddModule(lesson);
    }

    // Waiting differs from being skipped: a skipped lesson does not run either, but it is
    // complete.
    void ExpectToWait() {
        game->app.RunFor(0.5);
        EXPECT_FALSE(LessonFollower::IsLessonRunning());
        EXPECT_FALSE(IsComplete());
    }

    /// Answers the lines that the manager said.
    std::vector<std::string> FollowToTheEnd() {
        std::vector<std::string> lines;
        // A lesson can be marked complete while it still runs, so both must be settled. The limit
        // of 1000 steps turns a lesson that hangs into a failure instead of an endless test.
        for (int step = 0; step < 1000 && (!IsComplete() || LessonFollower::IsLessonRunning()); ++step) {
            // Read before the step, whose tap may take the line away. A line is noted only when a
            // tap is due, so steps that merely wait do not add it again.
            if (IsScreenShowing<ScreenOverlayManager>() && LessonFollower::NextTap())
                lines.push_back(GameRun::TextAt("ScreenOverlayManager/Safe/Stand/Panel/Line"));
            LessonFollower::Step(*game);
        }
        // Not an ASSERT, which cannot be used in a function that returns a value.
        EXPECT_TRUE(IsComplete() && !LessonFollower::IsLessonRunning()) << game->Location();
        // Gives closing screens time to go before the tests look at the location.
        game->app.RunFor(1);
        return lines;
    }

    bool IsComplete() const { return FtueController::IsFtueModuleComplete(lesson->_pModuleType()); }

    Ref<Tile> table;
    std::shared_ptr<FtueModuleBase> lesson;
};

// The purse is empty from the start, yet the table has to reach level 9: the lesson may not depend
// on the player's money.
TEST_F(UnregisteredLessonsTest, UpgradeTable) {
    CurrencyController::_pInstance()->_pMoney(0);
    Register<FtueModuleUpgradeTable>();
    EXPECT_EQ(FollowToTheEnd().size(), 1u);
    EXPECT_EQ(table->_pLevel(), 9);
    EXPECT_EQ(game->Location(), "ScreenCafeRoot");
}

// Probes the threshold from both sides: 99.99 is not enough, 100 is. The purse must hold at least
// 100 at the end, so the levels have not used up what the player had.
TEST_F(UnregisteredLessonsTest, UpgradeManager) {
    CurrencyController::_pInstance()->_pMoney(99.99);
    Register<FtueModuleUpgradeManager>();
    ExpectToWait();
    CurrencyController::_pInstance()->_pMoney(100);
    EXPECT_EQ(FollowToTheEnd().size(), 1u);
    EXPECT_EQ(Management::_pInstance()->_pLevel(), 9);
    EXPECT_GE(CurrencyController::_pInstance()->_pMoney(), 100);
}

TEST_F(UnregisteredLessonsTest, ALessonOnWhatThePlayerHasDoneIsSkipped) {
    // The fixture has already levelled the table once; this second time goes beyond what the
    // lesson would teach, so it completes without running.
    table->LevelUp();
    Register<FtueModuleUpgradeTable>();
    game->app.RunFor(0.1);
    EXPECT_TRUE(IsComplete());
    EXPECT_FALSE(LessonFollower::IsLessonRunning());
}

TEST_F(UnregisteredLessonsTest, Research) {
    // Counted beforehand, because the lesson must add exactly one item to whatever the café starts
    // with.
    const int items = InventoryController::_pNumCurrentCafeInventoryItems();
    Register<FtueModuleResearch>();
    EXPECT_EQ(FollowToTheEnd().size(), 5u);
    EXPECT_EQ(InventoryController::_pNumCurrentCafeInventoryItems(), items + 1);
    // The overlay with the new item outlives the lesson, and its button has to be free for the
    // player.
    EXPECT_TRUE(ScreenOverlayNewMenuItem::_pInstance()->_pCollectButton()->IsResponsive());
}

TEST_F(UnregisteredLessonsTest, StarRating) {
    InventoryController::UnlockAll();
    Register<FtueModuleStarRating>();
    // Nothing is changed between this and the following, so the lesson must start by itself after
    // a longer wait.
    ExpectToWait();
    const std::vector<std::string> lines = FollowToTheEnd();
    // An ASSERT, since lines[1] is read next.
    ASSERT_EQ(lines.size(), 2u);
    EXPECT_NE(lines[1].find(std::to_string(StarRatingController::NUM_STARS)), std::string::npos) << lines[1];
    EXPECT_EQ(game->Location(), "ScreenCafeRoot");
}

TEST_F(UnregisteredLessonsTest, AssignFood) {
    InventoryController::UnlockAll();
    Register<FtueModuleAssignFood>();
    // This lesson works without the manager: no line is expected, only a table that no longer has
    // the basic item.
    EXPECT_TRUE(FollowToTheEnd().empty());
    EXPECT_NE(table->_pCurrentTableItem(), GameDefines::EInventoryItem::TABLE_BASIC);
    EXPECT_EQ(game->Location(), "ScreenCafeRoot");
}

TEST_F(UnregisteredLessonsTest, CashBonus) {
    SceneObject& button = ScreenLayerMainHUD::_pInstance()->_pCashBoostButton()->Object();
    // The lesson points at this button, so it must wait for as long as the button is hidden.
    button.SetActive(false);
    Register<FtueModuleCashBonus>();
    ExpectToWait();
    button.SetActive(true);
    // Stops as soon as the boost overlay shows, to check in the middle of the lesson that it
    // cannot be closed.
    for (int step = 0; step < 1000 && !IsScreenShowing<ScreenOverlayBoost>(); ++step) LessonFollower::Step(*game);
    EXPECT_FALSE(ScreenOverlayBoost::_pInstance()->_pCloseButton()->IsResponsive());
    FollowToTheEnd();

    float seconds = 0;
    TimedEventController::TryGetEventTime("VARI_REREDARMOD_2X_CASH_BOOST", seconds);
    // Some of the 600 seconds run off while the lesson is followed to its end, hence the tolerance
    // of 20.
    EXPECT_NEAR(seconds, 600, 20) << "one free boost";
    EXPECT_EQ(game->Location(), "ScreenCafeRoot");
    EXPECT_TRUE(ScreenLayerMainHUD::_pInstance()->_pGoalsButton()->IsResponsive());
}

TEST_F(UnregisteredLessonsTest, CashBonusIsSkippedForWhoHasBoostedBefore) {
    // The counterpart of CashBonus: with this set beforehand, the lesson counts as complete at
    // once and never shows.
    GameController::SetHasBoostedCash();
    Register<FtueModuleCashBonus>();
    game->app.RunFor(0.1);
    EXPECT_TRUE(IsComplete());
    EXPECT_FALSE(LessonFollower::IsLessonRunning());
}

TEST_F(UnregisteredLessonsTest, DoneBasics) {
    Register<FtueModuleDoneBasics>();
    ExpectToWait();
    // The lesson waits for these three. They are marked complete directly, without being
    // registered or played here.
    for (const Lesson type : {Lesson::UPGRADE_TABLE, Lesson::CASH_BONUS, Lesson::UPGRADE_MANAGER})
        FtueController::_pInstance()->ForceModuleCompleted(type);
    EXPECT_EQ(FollowToTheEnd().size(), 1u);
}

TEST_F(UnregisteredLessonsTest, MenuPurchase) {
    // Taken from the game's data, so the test follows a change of the number. Were it 50, the
    // lesson would wait at 49 customers and start at 50.
    const int required = FtueController::_pFtueData()->_pMenuPurchaseCustomersRequired();
    CafeController::_pNumCustomersServed(required - 1);
    Register<FtueModuleMenuPurchase>();
    ExpectToWait();
    CafeController::_pNumCustomersServed(required);
    EXPECT_TRUE(FollowToTheEnd().empty());
}

}  // namespace
