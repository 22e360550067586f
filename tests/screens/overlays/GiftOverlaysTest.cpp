/*
 * Shows the overlays that hand something over and checks that each pays or closes once, although
 * its button is tapped twice at the same point. The welcome bonus and the announcement are
 * measured in the purse, the inventory reward by its text and its button. The announcement also
 * has to survive kills, so its fixture throws the running game away and starts new ones on the
 * same device.
 */
#include "economy/buffs/BuffModifierController.h"
#include "flow/GameController.h"
#include "gamedata/CafeData.h"
#include "online/RemoteConfigFacade.h"
#include "online/TruskBuildInfo.h"
#include "screens/overlays/cafe/ScreenOverlayAnnouncement.h"
#include "screens/overlays/cafe/ScreenOverlayWelcomeBonus.h"
#include "screens/overlays/progression/ScreenOverlayInventoryReward.h"
#include "services/lifecycle/OnApplicationPauseManager.h"
#include "tests/screens/overlays/OverlayTest.h"

namespace {

struct WelcomeBonusTest : OverlayTest {
    WelcomeBonusTest() : OverlayTest("ScreenOverlayWelcomeBonus/Window/Board") {}
};

TEST_F(WelcomeBonusTest, PaysWhatItShowsOnce) {
    // The two dishes are added up before they multiply: 5000 × 2 × (1 + 0.05 + 0.05) = 11,000.
    // Applied one after the other they would give 11,025.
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

    // The tests write through the returned Json, so they count on it to refer to the facade's own
    // section and not to a copy.
    static Json Configured() {
        return TovixEngine::BaaS::RemoteConfigFacade::_pInstance()->GetConfigDataSection("Announcement");
    }
    /// Answers whether the announcement shows, then with a gift of 50.
    bool Update(int version) {
        // Destroys the old run before the new one is built. The assignment alone would construct
        // the second game while the first still held the device.
        game.reset();
        game = std::make_unique<GameRun>(device, Vec2(540, 960), [version] {
            TruskBuildInfo::Initialize(fmt::format("BUNDLE_VERSION={}", version));
        });
        game->app.RunUntil(&CafeController::_pExists);
        // Each run is a new game, so the gift has to be set again, before the café is entered.
        Configured()[0].Set("Value", 50);
        game->GoToCafe();
        Wait(1);
        return IsScreenShowing<ScreenOverlayAnnouncement>();
    }
    // Puts the disk back as it was before the shutdown, so that nothing written while the game is
    // destroyed survives, as when a process dies.
    void Kill() {
        const TestDevice::Disk disk = device.ReadDisk();
        game.reset();
        device.WriteDisk(disk);
    }
};

TEST_F(AnnouncementTest, GivesTheConfiguredGiftOnce) {
    Json section = Configured();
    section.Add(Json::Parse(R"({"Key": "A_T", "Value": "Spring is here"})"));
    // The first pair fixes the element type, which lets the others be plain braces. Zero and -5
    // both have to give nothing and show "OK".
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

TEST_F(AnnouncementTest, TheGiftIsPaidOnceWheneverTheGameIsKilled) {
    double gold = Purse()._pGold();
    int version = 1;
    for (const double secondsToKill : {0, 1}) {
        SCOPED_TRACE(secondsToKill);
        ASSERT_TRUE(Update(++version));
        // Saving while the announcement is still unanswered must not count it as seen.
        OnApplicationPauseManager::SaveNow();
        Kill();
        ASSERT_TRUE(Update(version));
        TapQuickly(GameRun::Find(Path("Confirm")));
        Wait(secondsToKill);
        Kill();
        // Both outcomes are allowed: the tap was stored and paid, or it was lost and the
        // announcement comes back. The sum must be 50 either way.
        if (Update(version)) Tap("Confirm");
        // Raises the expected total as it compares, so the second round expects 100 more than at
        // the start.
        EXPECT_EQ(Purse()._pGold(), gold += 50);
        EXPECT_FALSE(Update(version));
    }
}

struct InventoryRewardTest : OverlayTest {
    InventoryRewardTest() : OverlayTest("ScreenOverlayInventoryReward/Window/Board") {}
};

TEST_F(InventoryRewardTest, CanBeCollectedEachTimeThatItShows) {
    // The second round reuses the same overlay instance, so a name or a spent button left from the
    // first would show up here.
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
