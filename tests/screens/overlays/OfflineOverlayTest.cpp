/*
 * Sends the player away, brings them back and measures how many times the offline earnings reach
 * the purse. ComeBackAfter records the offered sum and the balance while the overlay is open, the
 * test then collects in some way, and TimesPaid divides the gain by that sum. A plain collection
 * is thus 1 and a doubled one 2, whatever the café earns.
 */
#include <gmock/gmock.h>

#include "persistence/SaveManager.h"
#include "screens/hud/shop/ScreenOverlayHireStaff.h"
#include "screens/overlays/cafe/ScreenOverlayOfflineEarnings.h"
#include "tests/screens/overlays/OverlayTest.h"

namespace {

class OfflineOverlayTest : public OverlayTest {
protected:
    OfflineOverlayTest() : OverlayTest("ScreenOverlayOfflineEarnings/Window/Board") {
        CafeSetUp::BuyTable(2);
        // Nobody is seated, so that all money comes from the overlay.
        ObjectRegistry::FindObject("Cafe")->Find("Front of house")->SetActive(false);
    }

    // A failed ASSERT leaves only this helper, and the calling test goes on. Call it before each
    // TimesPaid that should start from a new balance.
    void ComeBackAfter(double seconds) {
        game->StayAway(seconds);
        Wait(1);
        ASSERT_TRUE(IsOpen());
        earnings = Cafe()._pOfflineEarnings();
        moneyBefore = Purse()._pMoney();
        // TimesPaid divides by this.
        ASSERT_GT(earnings, 0);
    }
    /// How many times the earnings, once all notes have landed.
    double TimesPaid() {
        Wait(3);
        // Rounds to three decimals, so that a ratio such as 1.9998 equals 2 in an exact
        // comparison.
        return std::round((Purse()._pMoney() - moneyBefore) / earnings * 1000) / 1000;
    }
    static bool IsOpen() { return IsScreenShowing<ScreenOverlayOfflineEarnings>(); }

    double earnings = 0, moneyBefore = 0;
};

TEST_F(OfflineOverlayTest, PaysOnceAndIsNotOfferedAgain) {
    // 1830 s are 30m 30s, and 1830 / 7200 = 25.4%. One second more still rounds to the same share.
    ComeBackAfter(1830);
    // Absences are counted from a whole second, so it may be one more.
    EXPECT_THAT(Text("Main/Away/Time"), testing::MatchesRegex("30m 3[01]s · 25\\.4% of 2h"));
    EXPECT_FALSE(CameraController::_pCanPanAndZoom());

    TapTwice("Main/Collect");
    EXPECT_EQ(TimesPaid(), 1);
    EXPECT_TRUE(CameraController::_pCanPanAndZoom());
    game->StayAway(5);
    Wait(1);
    EXPECT_FALSE(IsOpen());
}

TEST_F(OfflineOverlayTest, AnAdvertDoublesAndCostsNothingWithoutItsReward) {
    const std::pair<AdvertOutcome, double> cases[] = {{AdvertOutcome::WATCHED, 2},
                                                      {AdvertOutcome::CLOSED_EARLY, 1},
                                                      {AdvertOutcome::SHOW_FAILED, 1},
                                                      {AdvertOutcome::REWARDED_LATE, 2}};
    for (const auto& [outcome, times] : cases) {
        SCOPED_TRACE(EnumText(outcome));
        ComeBackAfter(3600);
        WatchAdvert("Main/Watch", outcome);
        ASSERT_TRUE(IsOpen());
        // Without a reward the plain button has to stay. With one, the boosted button takes its
        // place.
        EXPECT_EQ(IsSeen("Main/Collect"), times == 1);
        TapTwice(times == 1 ? "Main/Collect" : "Boosted/Collect");
        EXPECT_EQ(TimesPaid(), times);
        game->StayAway(5);
        Wait(1);
        EXPECT_FALSE(IsOpen());
    }
}

TEST_F(OfflineOverlayTest, ARewardThatComesAfterThePlainSumWasCollectedPaysTheRest) {
    ComeBackAfter(3600);
    PlayerScript::Next(AdvertOutcome::REWARDED_LATE);
    TapQuickly(GameRun::Find(Path("Main/Watch")));
    ASSERT_TRUE(game->app.RunUntil([&] { return game->app.IsModalOpen(); }));
    ASSERT_TRUE(game->app.RunUntil([&] { return !game->app.IsModalOpen(); }));
    // Tapped as soon as the advert has closed, before the late reward arrives. The plain sum pays
    // 1 and the reward has to add the other 1.
    TapQuickly(GameRun::Find(Path("Main/Collect")));
    EXPECT_EQ(TimesPaid(), 2);
}

TEST_F(OfflineOverlayTest, WhatIsLeftUncollectedKeepsItsTime) {
    ComeBackAfter(1830);
    const std::string timeAway = Text("Main/Away/Time");
    Restart(4);
    game->GoToCafe();
    Wait(1);
    ASSERT_TRUE(IsOpen());
    // The same text after a restart shows that the absence was stored and not counted anew.
    EXPECT_EQ(Text("Main/Away/Time"), timeAway);
}

TEST_F(OfflineOverlayTest, TwoFingersDoNotCollectTwice) {
    ComeBackAfter(3600);
    TapTogether("Main/Watch", "Main/Collect");
    Wait(3);
    // If the plain sum were paid as well as the doubled one, the total would be 3.
    if (IsOpen()) Tap("Boosted/Collect");
    EXPECT_EQ(TimesPaid(), 2);
}

TEST_F(OfflineOverlayTest, AnotherAbsenceWhileItIsOpenIsPaidToo) {
    ComeBackAfter(3600);
    game->StayAway(1800);
    Wait(1);
    Tap("Main/Hire");
    // Leaving for the staff screen collects too. The divisor is still the first hour's sum, so
    // 3600 + 1800 s give 5400 / 3600 = 1.5.
    EXPECT_NEAR(TimesPaid(), 1.5, 0.01);
    EXPECT_TRUE(IsScreenShowing<ScreenOverlayHireStaff>());
}

TEST_F(OfflineOverlayTest, TheDevelopersSwitchPaysTheCapOnce) {
    SaveManager::SaveField("SKOEM", true);
    ComeBackAfter(1800);
    EXPECT_EQ(Text("Main/Payout/Sum/Amount"), "DEBUG");
    Tap("Main/Collect");
    // The cap of 2h against an absence of 1800 s gives 7200 / 1800 = 4. The tolerance covers the
    // extra second that an absence may have.
    EXPECT_NEAR(TimesPaid(), 4, 0.02);
    EXPECT_FALSE(SaveManager::LoadField<bool>("SKOEM"));
}

}  // namespace
