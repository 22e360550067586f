/*
 * Checks earnings with a whole café running: idle income worked out from its tables and staff, the
 * manager's deposit, and rewards that fly across the screen as notes. A reward is entered in the
 * save at once, while the balance on show grows as its notes land. The tests therefore compare the
 * saved and the shown amount at different moments. The last one cuts the flight short in several
 * ways and expects the sum to be neither lost nor paid twice.
 */
#include <gtest/gtest.h>

#include <functional>

#include "cafe/CafeController.h"
#include "cafe/areas/MoneyCollectionPointController.h"
#include "cafe/tables/Tile.h"
#include "economy/currency/CurrencyController.h"
#include "economy/inventory/InteriorDesignController.h"
#include "persistence/SaveManager.h"
#include "services/lifecycle/OnApplicationPauseManager.h"
#include "tests/screens/progression/RewardsTest.h"
#include "tests/support/GameRun.h"

namespace {

using GameDefines::EAddCurrencyReason;
constexpr GameDefines::ECafe FIRST_CAFE = GameDefines::ECafe::VARI_REREDAR;

// The game is built on the device, so the device has to be declared before it.
class EarningsInCafeTest : public testing::Test {
protected:
    void SetUp() override { game.GoToCafe(); }
    static CurrencyController& Purse() { return *CurrencyController::_pInstance(); }

    TestDevice device;
    GameRun game{device};
};

TEST_F(EarningsInCafeTest, IdleIncomeIsTheBillsOverTheMeanJobTime) {
    // Kitchen 14 s, bar 12 s and promoter 7 s; a new table's bill is 10.
    EXPECT_EQ(CurrencyController::GetCafeIdleIncome(FIRST_CAFE), 0);
    // The mean job time is (14 + 12 + 7) / 3 = 11 seconds. Three bills of 10 over that give 2.7,
    // kept as 3. With bills of 30 it is 90 / 11 = 8.2, kept as 8.
    for (int table = 0; table < 3; ++table) CafeController::_pInstance()->UnlockNextTable();
    CurrencyController::SetCafeIdleIncome(FIRST_CAFE);
    EXPECT_EQ(CurrencyController::GetCafeIdleIncome(FIRST_CAFE), 3);
    EXPECT_EQ(SaveManager::LoadField<double>("VARI_REREDARSK_CI_I"), 3);

    // Unlocking an item updates the income by itself; after the tables the test had to ask for it.
    InteriorDesignController::UnlockNextItem();
    EXPECT_EQ(CurrencyController::GetCafeIdleIncome(FIRST_CAFE), 8) << "each bill is 20 higher";
}

TEST_F(EarningsInCafeTest, TheManagersDepositIsBuffedAndRoundedUp) {
    MoneyCollectionPointController& pile = *MoneyCollectionPointController::_pInstance();
    pile.AddMoneyBag({}, 21);
    int bags = 0;
    // The bag leaves the pile before the manager banks it. 21 * 1.1 = 23.1 is then rounded up to
    // 24.
    pile.RemoveMoneyBags(bags);
    Purse().BankMoneyFromManager();
    EXPECT_EQ(Purse()._pMoney(), 30 + 24) << "the two first dishes add a tenth";
}

TEST_F(EarningsInCafeTest, RewardsAreSavedWholeAtOnceAndPaidOnce) {
    Purse().AddMoneyFromUiPositionWithExplosionPfx(1000, {}, EAddCurrencyReason::REWARD);
    Purse().AddGoldFromUiPositionWithExplosionPfx(25, {}, EAddCurrencyReason::REWARD);
    Purse().AddGoldFromUiPositionWithExplosionPfx(2.5, {}, EAddCurrencyReason::REWARD);
    // No frame has run since the launch, so nothing has landed yet. The save must hold the full
    // sums already, with gold 10 + 25 + 2.5 = 37.5 written as 38.
    OnApplicationPauseManager::SaveNow();
    EXPECT_EQ(SaveManager::LoadField<std::string>("VARI_REREDARMONEY"), "1030");
    EXPECT_EQ(SaveManager::LoadField<std::string>("GOLD"), "38");
    // Long enough for the notes to land. They may only catch up with the saved sums, not add to
    // them.
    game.app.RunFor(4);
    EXPECT_EQ(Purse()._pMoney(), 1030);
    EXPECT_EQ(Purse()._pGold(), 38);
}

class RewardInFlightTest : public RewardsTest {
protected:
    /// Ends when some of the notes have landed and others still fly.
    void LaunchReward() {
        const double before = Money();
        CurrencyController::_pInstance()->AddMoneyFromUiPositionWithExplosionPfx(1000, {}, EAddCurrencyReason::REWARD);
        CurrencyController::_pInstance()->AddGoldFromUiPositionWithExplosionPfx(8, {}, EAddCurrencyReason::REWARD);
        // A fatal assertion in here ends only this helper, not the test that called it.
        ASSERT_TRUE(game->app.RunUntil([before] { return Money() > before; }));
        ASSERT_LT(Money(), before + 1000);
    }
};

TEST_F(RewardInFlightTest, ArrivesWholeAndOnceHoweverTheVisitEnds) {
    // The flight is broken off by time away, by leaving the café, by a restart, and by a kill
    // right after a save, where that save is the only record of the reward.
    const std::function<void()> endings[] = {[this] { game->StayAway(1); }, [this] { LeaveAndComeBack(); },
                                             [this] { Restart(); },
                                             [this] {
                                                 OnApplicationPauseManager::SaveNow();
                                                 KillAndRestart();
                                             }};
    for (const auto& endVisit : endings) {
        // Taken anew in each round, since the rewards of earlier rounds stay in the purse.
        const double money = Money(), gold = Gold();
        LaunchReward();
        endVisit();
        game->GoToCafe();
        // Waits a full flight, so that notes wrongly launched again would have landed and shown up
        // in the sums.
        Wait(FLIGHT_SECONDS);
        // The message is the index of the ending, which works because the loop takes the elements
        // by reference.
        EXPECT_EQ(Money(), money + 1000) << &endVisit - endings;
        EXPECT_EQ(Gold(), gold + 8) << &endVisit - endings;
    }
}

}  // namespace
