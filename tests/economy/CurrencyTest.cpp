/*
 * Follows money and gold from earning and spending to the save and back. Money belongs to a café
 * and gold to the player, and both pass through the one CurrencyController that Purse() fetches.
 * Enter() makes the controller load the balances, and Restart() replaces the app, so values that
 * have to outlive it are copied first. New players start with 30 money per café and 10 gold, which
 * is where many of the expected sums begin. Further tests cover damaged saves, prices compared as
 * they are displayed, and earnings for time away.
 */
#include <fmt/format.h>

#include <limits>

#include "economy/buffs/BuffModifierController.h"
#include "economy/currency/CurrencyController.h"
#include "economy/currency/OfflineEarningsController.h"
#include "flow/GameSessionTimeController.h"
#include "gamedata/CafeData.h"
#include "tests/economy/EconomyTest.h"

namespace {

using Add = GameDefines::EAddCurrencyReason;
using Deduct = GameDefines::EDeductCurrencyReason;

class CurrencyTest : public EconomyTest {
protected:
    // Looked up on each call, because a reference would not outlive a Restart().
    static CurrencyController& Purse() { return *CurrencyController::_pInstance(); }
    static ProjectAnalyticsFacade::SpendCurrencyEvent& Spend() {
        return ProjectAnalyticsFacade::_pSpendCurrencyEvent();
    }
};

TEST_F(CurrencyTest, EachCafeHasItsOwnMoneyAndAllShareTheGold) {
    Enter();
    // 0.1 + 0.2 has no short decimal form, so a save that rounds would be noticed after the
    // restart.
    Purse().AddMoney(0.1 + 0.2, Add::IN_GAME_EARNINGS);
    Purse().DeductGold(10, Deduct::RESEARCH_PURCHASE, true);
    const double money = Purse()._pMoney();

    Enter(ECafe::MEXICAN);
    // The start money is already in the purse but not yet recorded for this café. The total below
    // counts it all the same.
    EXPECT_EQ(Purse().GetCafeMoney(ECafe::MEXICAN), 0);
    EXPECT_EQ(Purse()._pMoney(), 30);
    EXPECT_EQ(Purse().GetTotalMoney(), money + 30);

    Restart();
    Enter();
    EXPECT_EQ(Purse()._pMoney(), money) << "to the last bit";
    EXPECT_EQ(Purse()._pGold(), 0) << "spent gold is not replaced by the start gold";
}

TEST_F(CurrencyTest, ACafeKeepsWhatItEarnsWhileTheNextOneLoads) {
    Enter();
    // From here the active café data is already Lapland's while the old scene is still open. Money
    // earned in this gap belongs to the café that is being left: 30 + 1000.
    GameController::_pInstance()->LoadActiveCafeData(ECafe::LAPLAND);
    Purse().AddMoney(1000, Add::IN_GAME_EARNINGS);
    Enter(ECafe::LAPLAND);
    EXPECT_EQ(Purse()._pMoney(), 30);
    EXPECT_EQ(Purse().GetCafeMoney(ECafe::VARI_REREDAR), 1030);
}

TEST_F(CurrencyTest, APauseBeforeTheLoadKeepsTheSavedBalances) {
    SaveManager::SaveField("GOLD", "77");
    GameController::_pInstance()->LoadActiveCafeData(ECafe::VARI_REREDAR);
    // No frame runs after the load, so the purse has not read its balances when the pause asks
    // everything to save. It must not write its unread values over the 77.
    Scenes::Load("economy-cafe");
    app->SetPaused(true);
    EXPECT_EQ(Saved("GOLD"), "77");
}

TEST_F(CurrencyTest, APurchaseIsSavedWithinASecond) {
    Enter();
    Purse().DeductMoney(12, Deduct::TABLE_UPGRADE, true);
    // Neither a pause nor an exit happens here; the purchase alone has to bring about the save of
    // 30 - 12.
    app->RunFor(1);
    EXPECT_EQ(Saved("VARI_REREDARMONEY"), "18");
}

TEST_F(CurrencyTest, DamagedValuesGiveTheStartValues) {
    for (const char* text : {"", "lots", "NaN", "-7"}) {
        SCOPED_TRACE(text);
        // A fresh app for each text, so that the values are read anew and not taken from the round
        // before.
        Restart();
        for (const char* key : {"VARI_REREDARMONEY", "GOLD", "MONEY", "VARI_REREDARSK_CI_I"})
            SaveManager::SaveField(key, text);
        Enter();
        EXPECT_EQ(Purse()._pMoney(), 30);
        EXPECT_EQ(Purse()._pGold(), 10);
        EXPECT_EQ(CurrencyController::GetCafeIdleIncome(ECafe::VARI_REREDAR), 0);
        EXPECT_FALSE(SaveManager::HasKey("MONEY"));
        // Four fields are damaged, but just one error line is expected. It is cleared for the next
        // round's count and for the fixture's check at the end.
        EXPECT_EQ(log.Count(Log::Level::ERROR, "[CurrencyController] "), 1);
        log.Clear();
    }
}

TEST_F(CurrencyTest, AnOldSingleBalanceGoesToEveryUnlockedCafe) {
    SaveManager::SaveField("MONEY", "500");
    GameController::UnlockCafe(ECafe::GOLDEN_DRAGON);
    Enter();
    EXPECT_EQ(Purse().GetCafeMoney(ECafe::VARI_REREDAR), 500);
    EXPECT_EQ(Purse().GetCafeMoney(ECafe::GOLDEN_DRAGON), 500);
    EXPECT_EQ(Purse().GetCafeMoney(ECafe::MEXICAN), 0);
    // The old key has to go, or the next start would hand out the 500 again.
    EXPECT_FALSE(SaveManager::HasKey("MONEY"));
}

TEST_F(CurrencyTest, MoneyStopsAtTheLargestNumberAndComesBackAsIt) {
    constexpr double MOST = std::numeric_limits<double>::max();
    Enter();
    Purse().AddMoney(MOST, Add::REWARD);
    // The plain sum would be infinity, which could not be spent down or read back as a balance;
    // the purse stays at the largest finite number.
    Purse().AddMoney(MOST, Add::REWARD);
    EXPECT_EQ(Purse()._pMoney(), MOST);
    Enter();
    EXPECT_EQ(Purse()._pMoney(), MOST);
}

TEST_F(CurrencyTest, ACafeIsPaidFromOneBalanceAfterTheOther) {
    SaveManager::SaveField("VARI_REREDARMONEY", "100");
    SaveManager::SaveField("GOLDEN_DRAGONMONEY", "30");
    SaveManager::SaveField("MEXICANMONEY", "50");
    Enter();
    int changes = 0;
    CurrencyController::_OnMoneyValueChanged->Add(Purse(), [&] { ++changes; });
    // The balances are drained in turn: 100 from the open café, 30 from the Golden Dragon and the
    // last 20 from the Mexican one, which keeps 30 of its 50. Listeners and the spend event hear
    // of it once, with the whole sum.
    Purse().DeductMoneyFromTotal(150, Deduct::CAFE_PURCHASE, false);
    EXPECT_EQ(Purse().GetCafeMoney(ECafe::MEXICAN), 30);
    EXPECT_EQ(Purse().GetTotalMoney(), 30);
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(Spend()._pAmount(), 150);
}

TEST_F(CurrencyTest, TheSpendEventStaysOpenForItsDetails) {
    Enter(ECafe::MEXICAN);
    Purse().DeductMoney(0, Deduct::KITCHEN_UPGRADE, false);  // opens nothing
    Purse().DeductMoney(5, Deduct::BAR_UPGRADE, false);
    // The deduction leaves the event open so that the upgrade, reported afterwards, can add its
    // name and level. Sending closes it and makes room for the next reason.
    Purse().OnSomethingUpgraded("BAR", 3);
    EXPECT_EQ(Spend()._pReason(), Deduct::BAR_UPGRADE);
    EXPECT_EQ(Spend()._pItemName(), "BAR");
    EXPECT_EQ(Spend()._pUpgradeLevel(), 3);
    EXPECT_EQ(Spend()._pCafe(), ECafe::MEXICAN);
    Purse().SendDeductCurrencyAnalyticsEvent();
    Purse().OnDeductNoGold(Deduct::FREE_GOLD, false);
    EXPECT_EQ(Spend()._pReason(), Deduct::FREE_GOLD);
}

TEST_F(CurrencyTest, OnlyALockedCafeThatThisOneCanPayForIsAffordable) {
    // Another café's fortune must not count, even though the total would be enough.
    SaveManager::SaveField("MEXICANMONEY", "1E+9");
    Enter();
    EXPECT_FALSE(Purse().CanAffordUnlockAnyCafe());
    Purse()._pMoney(20e6);
    EXPECT_TRUE(Purse().CanAffordUnlockAnyCafe());
    GameController::UnlockCafe(ECafe::GOLDEN_DRAGON);
    // The Golden Dragon was the only locked café within 20 million, so unlocking it leaves nothing
    // to afford.
    EXPECT_FALSE(Purse().CanAffordUnlockAnyCafe());
}

TEST_F(CurrencyTest, WhatThePurseShowsAsEnoughIsEnough) {
    struct Case {
        double balance, price;
        bool isEnough;
    };
    Enter();
    // Amounts are compared as the player sees them. 209,999.6 reads as 210,000 and is enough,
    // while 209,999.4 is not. In millions two decimals count: 1.838 and 1.841 both read 1.84, but
    // 1.834 reads 1.83. 1e30 is beyond a 64-bit integer, so the comparison may not go through one.
    for (const Case& c :
         {Case{209'999.6, 210'000, true}, Case{209'999.4, 210'000, false}, Case{10, 10.4, true},
          Case{1'838'000, 1'841'000, true}, Case{1'834'000, 1'841'000, false}, Case{1e30, 1e30, true}}) {
        SCOPED_TRACE(fmt::format("{} for {}", c.balance, c.price));
        Purse()._pMoney(c.balance);
        Purse().AddGold(c.balance - Purse()._pGold(), Add::REWARD);
        EXPECT_EQ(Purse().HasMoney(c.price), c.isEnough);
        EXPECT_EQ(Purse().HasTotalMoney(c.price), c.isEnough);
        EXPECT_EQ(Purse().HasGold(c.price), c.isEnough);
        Purse().DeductMoney(c.price, Deduct::KITCHEN_UPGRADE, true);
        Purse().DeductGold(c.price, Deduct::KITCHEN_UPGRADE, true);
        // A price slightly above the balance, as with 10 for 10.4, must end at zero and not below.
        EXPECT_EQ(Purse()._pMoney(), 0);
        EXPECT_EQ(Purse()._pGold(), 0);
    }
}

TEST_F(CurrencyTest, TheFirstLessonTopsUpToTheStartMoneyOnly) {
    Enter();
    for (const auto& [before, after] : {std::pair(4, 30), std::pair(90, 90)}) {
        Purse()._pMoney(before);
        CurrencyController::PrepareForFtue();
        EXPECT_EQ(Purse()._pMoney(), after);
    }
}

TEST_F(CurrencyTest, AResetGivesTheStartValuesAndWritesNothingBack) {
    Enter();
    Purse().AddMoney(500, Add::REWARD);
    Purse().AddGold(500, Add::REWARD);
    BuffModifierController::AddBuffModifierByType(GameDefines::EBuffModifierType::MOD_REMOVE_ADS);
    SaveManager::DeleteAllData();
    // The purse still holds 530 and 510 when the data is deleted. Without a new Initialise() the
    // next save would bring them back.
    Purse().Initialise();
    EXPECT_EQ(Purse()._pMoney(), 30);
    EXPECT_EQ(Purse()._pGold(), 10);
    Leave();
    Enter();
    // Start values count as nothing to save, so leaving and entering again creates none of these
    // keys.
    for (const char* key : {"GOLD", "VARI_REREDARMONEY", "BUFF_MODIFERS_", "SK_ID_L", "VARI_REREDARCNR"})
        EXPECT_FALSE(SaveManager::HasKey(key)) << key;
}

TEST_F(CurrencyTest, OfflineEarningsFollowTheTimeAwayUpToTheCap) {
    struct Case {
        double secondsAway;
        double earnings;
        bool isOffered;
    };
    SaveManager::SaveField("VARI_REREDARSK_CI_I", 25.0);
    Enter();
    const DateTime exit = device.now;
    GameSessionTimeController::SetCafeExitTimeStamp(ECafe::VARI_REREDAR);
    // An income of 25 pays 2.5 a second here. Only whole seconds count, and the result is rounded
    // down: 1234 * 2.5 = 3085, and 121 * 2.5 = 302.5 gives 302. Three days stop at 18000, which is
    // two hours' worth. A clock set back gives 0. The amount is filled in even when it is not
    // offered.
    for (const Case& c : {Case{100, 250, false}, Case{121, 302, true}, Case{1234.5, 3085, true},
                          Case{3 * 86400, 18000, true}, Case{-5000, 0, false}}) {
        SCOPED_TRACE(c.secondsAway);
        device.now = exit + TimeSpan::FromSeconds(c.secondsAway);
        double earnings = -1;
        EXPECT_EQ(OfflineEarningsController::_pInstance()->TryCalculateOfflineEarningsForCafe(
                      GameController::_pCurrentCafeData(), earnings),
                  c.isOffered);
        EXPECT_EQ(earnings, c.earnings);
    }
}

}  // namespace
