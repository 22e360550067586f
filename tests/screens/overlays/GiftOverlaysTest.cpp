#include "economy/buffs/BuffModifierController.h"
#include "flow/GameController.h"
#include "gamedata/CafeData.h"
#include "online/RemoteConfigFacade.h"
#include "screens/overlays/cafe/ScreenOverlayAnnouncement.h"
#include "screens/overlays/cafe/ScreenOverlayWelcomeBonus.h"
#include "screens/overlays/progression/ScreenOverlayInventoryReward.h"
#include "tests/screens/overlays/OverlayTest.h"

namespace {

struct WelcomeBonusTest : OverlayTest {
    WelcomeBonusTest() : OverlayTest("ScreenOverlayWelcomeBonus/Window/Board") {}
};

TEST_F(WelcomeBonusTest, PaysWhatItShowsOnce) {
    Field<double>(*GameController::_pCurrentCafeData(), "_welcomeBonus") = 5000;
    BuffModifierController::AddBuffModifierByType(GameDefines::EBuffModifierType::MOD_DOUBLE_INGAME_EARNINGS_FOREVER);
    const double before = Purse()._pMoney();
    TryShowOverlay<ScreenOverlayWelcomeBonus>();
    Wait(1);
    // Doubled, and the two first dishes add 5% each.
    EXPECT_EQ(Text("Payout/Sum/Amount"), "11,000");

    TapTwice("Collect");
    Wait(3);
    EXPECT_NEAR(Purse()._pMoney() - before, 11000, 0.01);
    EXPECT_FALSE(IsSeen("Collect"));
}

struct AnnouncementTest : OverlayTest {
    AnnouncementTest() : OverlayTest("ScreenOverlayAnnouncement/Panel/Window/Board") {}
};

TEST_F(AnnouncementTest, GivesTheConfiguredGiftOnce) {
    Json section = TovixEngine::BaaS::RemoteConfigFacade::_pInstance()->GetConfigDataSection("Announcement");
    section.Add(Json::Parse(R"({"Key": "A_T", "Value": "Spring is here"})"));
    for (const auto& [configured, given] : {std::pair(50, 50), {0, 0}, {-5, 0}}) {
        section[0].Set("Value", configured);
        SetGold(0);
        TryShowOverlay<ScreenOverlayAnnouncement>();
        Wait(1);
        EXPECT_EQ(Text("Title"), "Spring is here");
        EXPECT_EQ(IsSeen("With gift"), given > 0);
        EXPECT_EQ(Text("Confirm/Word"), given > 0 ? "Collect" : "OK");

        TapTwice("Confirm");
        EXPECT_EQ(Purse()._pGold(), given);
        EXPECT_FALSE(IsSeen("Confirm"));
        EXPECT_TRUE(CameraController::_pCanPanAndZoom());
    }
}

struct InventoryRewardTest : OverlayTest {
    InventoryRewardTest() : OverlayTest("ScreenOverlayInventoryReward/Window/Board") {}
};

TEST_F(InventoryRewardTest, CanBeCollectedEachTimeThatItShows) {
    for (const char* name : {"Royal Table", "Blue Rug"}) {
        ScreenOverlayInventoryReward::_pInstance()->Setup({}, name);
        TryShowOverlay<ScreenOverlayInventoryReward>();
        Wait(1);
        EXPECT_EQ(Text("Prize/Name"), name);
        TapTwice("Collect");
        EXPECT_FALSE(IsSeen("Collect"));
    }
}

}  // namespace
