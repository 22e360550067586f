#include "economy/buffs/BuffModifierController.h"
#include "flow/GameController.h"
#include "gamedata/GameData.h"
#include "screens/overlays/adverts/ScreenOverlayApologeticFreeGold.h"
#include "screens/overlays/adverts/ScreenOverlayAutoQueue.h"
#include "screens/overlays/adverts/ScreenOverlayBoost.h"
#include "tests/screens/overlays/OverlayTest.h"

namespace {

float SecondsOfBoost(const std::string& eventId) {
    float seconds = 0;
    return BuffModifierController::TryGetEventModifierRemainingTime(eventId, seconds) ? seconds : 0;
}

class CashBoostOverlayTest : public OverlayTest {
protected:
    CashBoostOverlayTest() : OverlayTest("ScreenOverlayBoost/Window") { Open(); }

    void Open() {
        game->Tap("ScreenLayerMainHUD/Safe/Column/Boost");
        Wait(1);
    }
    static double MinutesLeft() { return std::round(SecondsOfBoost("VARI_REREDARMOD_2X_CASH_BOOST") / 60); }
};

TEST_F(CashBoostOverlayTest, EveryRewardAddsOneBoostUpToTheCap) {
    EXPECT_EQ(Text("Board/Title"), "x2 cash boost");
    const std::pair<AdvertOutcome, double> cases[] = {
        {AdvertOutcome::CLOSED_EARLY, 0}, {AdvertOutcome::WATCHED, 10}, {AdvertOutcome::REWARDED_LATE, 20}};
    for (const auto& [outcome, minutes] : cases) {
        SCOPED_TRACE(EnumText(outcome));
        WatchAdvert("Board/Watch", outcome);
        EXPECT_EQ(MinutesLeft(), minutes);
        EXPECT_EQ(IsSeen("Board/Picture/Tag"), minutes > 0);
    }
    for (int i = 0; i < 5; ++i) ScreenOverlayBoost::_pInstance()->GiveReward(false);
    EXPECT_EQ(MinutesLeft(), 60);
}

TEST_F(CashBoostOverlayTest, TheFreeButtonDoesNotSurviveAClosing) {
    ScreenOverlayBoost::_pInstance()->ToggleFreeButton(true);
    Tap("Board/Free");
    EXPECT_EQ(MinutesLeft(), 10);
    Tap("Rail/Close");
    Wait(1);
    ASSERT_FALSE(IsScreenShowing<ScreenOverlayBoost>());
    Open();
    EXPECT_FALSE(IsSeen("Board/Free"));
    EXPECT_TRUE(IsSeen("Board/Watch"));
}

class AutoQueueOverlayTest : public OverlayTest {
protected:
    AutoQueueOverlayTest() : OverlayTest("ScreenOverlayAutoQueue/Window/Board") {}
};

TEST_F(AutoQueueOverlayTest, ARewardStartsTheCountdownAfresh) {
    const float full = GameController::_pGameData()->_pAutoQueueDuration();
    for (const auto outcome : {AdvertOutcome::CLOSED_EARLY, AdvertOutcome::REWARDED_LATE, AdvertOutcome::WATCHED}) {
        SCOPED_TRACE(EnumText(outcome));
        TryShowOverlay<ScreenOverlayAutoQueue>();
        Wait(1);
        WatchAdvert("Main/Watch", outcome);
        if (outcome == AdvertOutcome::WATCHED) TapTwice("Watched/Collect");
        EXPECT_FALSE(IsScreenShowing<ScreenOverlayAutoQueue>());
        EXPECT_NEAR(SecondsOfBoost("VARI_REREDARAUTO_QUEUE"), outcome == AdvertOutcome::CLOSED_EARLY ? 0 : full, 7);
    }
}

class ApologyOverlayTest : public OverlayTest {
protected:
    ApologyOverlayTest() : OverlayTest("ScreenOverlayApologeticFreeGold/Window") {}
};

TEST_F(ApologyOverlayTest, PaysWhatItShowsOnceAndOnlyWhenCollected) {
    SetGold(0);
    for (const bool isCollected : {false, true}) {
        TryShowOverlay<ScreenOverlayApologeticFreeGold>();
        Wait(1);
        const double shown = std::stod(Text("Board/Picture/Tag/Amount"));
        TapTwice(isCollected ? "Board/Collect" : "Rail/Close");
        Wait(3);
        EXPECT_EQ(Purse()._pGold(), isCollected ? shown : 0);
        EXPECT_FALSE(IsScreenShowing<ScreenOverlayApologeticFreeGold>());
    }
}

}  // namespace
