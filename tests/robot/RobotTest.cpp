/*
 * Lets the robot play the whole game and checks what has come of it. Most tests start from a
 * SeasonedPlayer, bring the purse, the goals or the road to the point of interest directly, and
 * then have the robot play until a condition holds or its time runs out. The state under test
 * lives in the game's singletons, so each test builds its own run, and checks are made while that
 * run still exists.
 */
#include "tests/robot/Robot.h"

#include <gtest/gtest.h>

#include <utility>

#include "cafe/CafeController.h"
#include "cafe/areas/Management.h"
#include "cafe/tables/Tile.h"
#include "economy/currency/CurrencyController.h"
#include "economy/goals/GoalsController.h"
#include "economy/happiness/HappinessController.h"
#include "flow/GameController.h"
#include "gamedata/CafeData.h"
#include "platform/base/Random.h"
#include "platform/frame/Clock.h"
#include "screens/overlays/adverts/MrToast.h"
#include "screens/overlays/adverts/ScreenOverlayAdPlacementBase.h"
#include "tests/robot/RobotReport.h"
#include "tests/robot/RobotWishes.h"
#include "tests/robot/Tour.h"
#include "tests/support/CafeSetUp.h"
#include "tests/support/GameRun.h"

namespace {
using enum GameDefines::ECafe;
constexpr double MINUTE = 60;

// Asked anew at each use, because a test may build more than one game and a kept reference would
// belong to the earlier one.
CurrencyController& Purse() { return *CurrencyController::_pInstance(); }
HappinessController& Happiness() { return *HappinessController::_pInstance(); }

/// A player past the lessons, with three tables and all waiters in the first café.
struct SeasonedPlayer {
    explicit SeasonedPlayer(RobotHabits habits = {}) : robot(game, habits) {
        for (int table = 0; table < 3; ++table) CafeSetUp::BuyTable(2);
        CafeSetUp::BuyTrack(*Management::_pInstance(), GameDefines::EAreaUpgradeType::EXTRA_STAFF);
    }

    // Carries the robot's whereabouts and its trouble into the message, so that a failed
    // expectation tells where it got stuck.
    testing::AssertionResult PlaysUntil(const std::function<bool()>& condition, double maxSeconds) {
        if (robot.PlayUntil(condition, maxSeconds)) return testing::AssertionSuccess();
        return testing::AssertionFailure() << "it stands at " << game.Location() << " " << robot.Trouble();
    }

    testing::AssertionResult ArrivesIn(GameDefines::ECafe cafe, double maxSeconds) {
        return PlaysUntil(
            [cafe] {
                // Between two cafés there may be no controller, or one that is not ready, so both
                // are tested before its data is read.
                const Ref<CafeController> open = CafeController::_pInstance();
                return open && open->_pIsInitialised() && open->_pCafeData()->_pCafe() == cafe;
            },
            maxSeconds);
    }

    testing::AssertionResult ServesGuests() {
        // The count is taken when the condition is made, before any play, so only a bill paid from
        // now on fulfils it.
        return PlaysUntil([this, before = BillsPaid()] { return BillsPaid() > before; }, 3 * MINUTE);
    }

    int BillsPaid() const {
        int bills = 0;
        for (const RobotDiary::Takings& minute : robot.Diary().TakingsByMinute()) bills += minute.bills;
        return bills;
    }

    // Each needs the one above it. Members are built in this order and destroyed in reverse, so
    // the robot goes before the game it plays.
    TestDevice device;
    GameRun game{device};
    Robot robot;
};
// Compared with an empty set, rather than asked whether it is empty, so that a failure prints the
// names of the screens.
TEST(TourTest, HasAStopAtEveryScreen) { EXPECT_EQ(ScreensWithoutStop(), std::set<std::string>()); }

}  // namespace

TEST(RobotTest, ANewPlayerGrowsTheCafeByTouchesAlone) {
    TestDevice device;
    device.isNewPlayer = true;
    GameRun game(device);
    Robot robot(game);

    ASSERT_TRUE(robot.Play(12 * MINUTE)) << robot.Trouble();

    // The report appears only in the messages of checks that fail below.
    SCOPED_TRACE(RobotReport::ByMinutes(robot.Diary()));
    EXPECT_GE(CafeController::NumOfTablesPurchased(), 5);
    EXPECT_TRUE(Happiness().HasClaimedReward(0, false));
}

TEST(RobotTest, OneSeedGivesOneGame) {
    // Each call builds a whole new game. The frame and the next random bits stand for all that
    // happened: a game that took another course would hardly agree in both. It uses EXPECT because
    // ASSERT cannot be used in a function that returns a value.
    const auto play = [] {
        SeasonedPlayer player;
        EXPECT_TRUE(player.ServesGuests());
        return std::pair(Clock::Frame(), Random::Bits());
    };
    EXPECT_EQ(play(), play());
}

TEST(RobotTest, HurriesCooksForAGoal) {
    SeasonedPlayer player;
    GoalsController& goals = *GoalsController::_pInstance();
    // Goals are completed and claimed, one after the other, until the one about cooking is open.
    // The robot then has to fulfil that one by itself.
    while (!RobotWishes::IsGoalOpen(Goal::EGoalType::SPEED_UP_COOKING)) {
        goals.CompleteGoal(GoalsController::_pActiveGoals().front());
        GoalsController::ClaimGoalReward(goals.Object());
    }
    EXPECT_TRUE(
        player.PlaysUntil([] { return !RobotWishes::IsGoalOpen(Goal::EGoalType::SPEED_UP_COOKING); }, 4 * MINUTE));
}

TEST(RobotTest, TakesTheCashBoostATabAndTheMascotWhenItWatchesAdverts) {
    SeasonedPlayer player({.watchesAdverts = true});
    int offersCollected = 0;
    bool hasCaughtMascot = false;
    ScreenOverlayAdPlacementBase::_OnRewardClaimed->Add(Purse(), [&](auto, double) { ++offersCollected; });
    MrToast::_OnPressed->Add(Purse(), [&] { hasCaughtMascot = true; });

    // The mascot and the two offers may come in either order.
    ASSERT_TRUE(player.PlaysUntil([&] { return hasCaughtMascot && offersCollected >= 2; }, 6 * MINUTE));

    EXPECT_FALSE(RobotWishes::IsCashBoostRunningOut());
}

TEST(RobotTest, BuysTheSecondCafeWithMoneyOrGoldAndPlaysInIt) {
    for (const bool isForGold : {false, true}) {
        SCOPED_TRACE(isForGold ? "gold" : "money");
        SeasonedPlayer player;
        const CafeData& offer = *GameController::_pInstance()->GetCafeDataFromCafeName(GOLDEN_DRAGON);
        // Only one of the prices is set in each round, so the robot has a single way to pay for
        // the café.
        const double moneyPrice = isForGold ? 0 : offer._pCost(), goldPrice = isForGold ? offer._pCostGold() : 0;
        // Twice the price leaves as much again in the first café after the purchase, while the
        // gold below is just enough.
        Purse().AddMoney(2 * moneyPrice, GameDefines::EAddCurrencyReason::REWARD);
        Purse().AddGold(goldPrice, GameDefines::EAddCurrencyReason::REWARD);
        // Read after the gifts, so that the price is the only large difference later. Gold has to
        // match exactly.
        const double money = Purse()._pMoney(), gold = Purse()._pGold();

        ASSERT_TRUE(player.ArrivesIn(GOLDEN_DRAGON, MINUTE));

        EXPECT_NEAR(Purse().GetCafeMoney(VARI_REREDAR), money - moneyPrice, 200) << "the first goals pay a little";
        EXPECT_EQ(Purse()._pGold(), gold - goldPrice);
        EXPECT_TRUE(player.ServesGuests());
        EXPECT_TRUE(player.PlaysUntil([] { return CafeController::NumOfTablesPurchased() >= 2; }, MINUTE))
            << "the welcome bonus pays for more than the free table";
    }
}

TEST(RobotTest, WinsTheThirdCafeOnTheRoadAndPlaysInIt) {
    SeasonedPlayer player;
    int stage = 0;
    // Wins each stage before the one that holds the third café. The loop relies on the road having
    // such a stage.
    for (; Happiness().GetDataFromLevelIndex(stage).Cafe() != MEXICAN; ++stage) {
        player.game.app.RunFor(0.1);
        Happiness()._pDeltaHappiness(Happiness().GetAmountToReachStage(stage + 1));
        ASSERT_TRUE(Happiness().AttemptRewardClaim(stage, false));
    }
    player.game.app.RunFor(0.1);
    // One short of the stage, so the robot has to earn the rest and collect the reward itself.
    Happiness()._pDeltaHappiness(Happiness().GetAmountToReachStage(stage + 1) - 1);
    ASSERT_FALSE(GameController::IsCafeUnlocked(MEXICAN));

    ASSERT_TRUE(player.ArrivesIn(MEXICAN, 4 * MINUTE));

    EXPECT_TRUE(GameController::IsCafeUnlocked(MEXICAN));
    EXPECT_TRUE(player.ServesGuests());
}

TEST(RobotTest, EachCafeKeepsWhatIsItsOwnAndEarnsWhileThePlayerIsElsewhere) {
    SeasonedPlayer player;
    GameController::UnlockCafe(GOLDEN_DRAGON);
    ASSERT_TRUE(player.PlaysUntil([&] { return player.game.Location().ends_with("ScreenMap"); }, 6 * MINUTE));
    // Read on the map, when the first café has been left, so that no bill there can still change
    // it. The total of tables is then that of the first café alone, as the second has none yet.
    const double money = Purse().GetCafeMoney(VARI_REREDAR);
    const int tables = GameController::_pTotalNumTablesPurchased();

    ASSERT_TRUE(player.ArrivesIn(GOLDEN_DRAGON, MINUTE));
    EXPECT_EQ(CafeController::NumOfTablesPurchased(), 0);
    EXPECT_TRUE(RobotWishes::CanStartResearch()) << "the research that runs is the first café's";

    ASSERT_TRUE(player.ArrivesIn(VARI_REREDAR, 6 * MINUTE));
    EXPECT_EQ(CafeController::NumOfTablesPurchased(), tables);
    // The money is still exactly what it was on leaving: offline earnings are kept apart until
    // they are collected.
    EXPECT_EQ(Purse()._pMoney(), money);
    const double earned = CafeController::_pInstance()->_pOfflineEarnings();
    EXPECT_GT(earned, 0);
    // Noted before the earnings are collected. If the money then rises while this count stays the
    // same, the rise did not come from a guest.
    const int bills = player.BillsPaid();
    ASSERT_TRUE(player.PlaysUntil([] { return RobotWishes::IsResearchDone(); }, 5)) << "its countdown went on";
    EXPECT_TRUE(player.PlaysUntil([&] { return Purse()._pMoney() > money; }, 10));
    EXPECT_EQ(player.BillsPaid(), bills) << "that was no bill";
}
