/*
 * Checks when the whole game lets an interstitial through: delay, cooldown, limit per session,
 * lessons, removed adverts and the count of paying customers. LetPass moves the device's clock for
 * the pacing rules, while running the app gives adverts the frames they need to load and end.
 * Limits are read from the game data, so the tests follow its values. The device outlives each
 * GameRun, which makes a second Launch a restart with the same saved data.
 */
#include <gtest/gtest.h>

#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "cafe/tables/Tile.h"
#include "economy/buffs/BuffModifierController.h"
#include "flow/GameController.h"
#include "gamedata/GameData.h"
#include "persistence/SaveManager.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/services/AdvertMediation.h"
#include "services/ads/AdFacade.h"
#include "services/ads/InterstitialAdController.h"
#include "tests/support/GameRun.h"
#include "tutorial/FtueController.h"

/// The whole game, from its first scene.
class InterstitialPolicyTest : public testing::Test {
protected:
    InterstitialPolicyTest() { Launch(); }

    // Replaces the running game, if there is one, with a new run on the same device. The tutorial
    // is quit because an active lesson would hold back adverts.
    void Launch(const std::function<void()>& setOptions = &AdvertMediation::LetStandInHaveInterstitials) {
        game.emplace(device, Vec2(540, 960), setOptions);
        game->GoToCafe();
        FtueController::QuitFtue();
        game->app.RunFor(1);
    }
    // Moves the clock in one jump without running a frame.
    void LetPass(double seconds) { device.now += TimeSpan::FromSeconds(seconds); }
    /// Has an advert at hand, tries, and waits for the end.
    bool Try() {
        Adverts().PrepareInterstitial();
        // The result is not checked, since without an advertiser none ever gets ready and the
        // attempt is still to be made.
        game->app.RunUntil([] { return Adverts()._pInterstitialReady(); });
        const bool hasBegun = Policy().TryShowInterstitial();
        EXPECT_TRUE(game->app.RunUntil([] { return !Adverts()._pIsShowingFullScreenAd(); }));
        return hasBegun;
    }
    static InterstitialAdController& Policy() { return *InterstitialAdController::_pInstance(); }
    static TovixEngine::Ads::AdFacade& Adverts() { return *TovixEngine::Ads::AdFacade::_pInstance(); }
    static const GameData& Data() { return *GameController::_pGameData(); }

    // Declared before the game and so destroyed after it, as the run works on this device.
    TestDevice device;
    std::optional<GameRun> game;
};

TEST_F(InterstitialPolicyTest, NoneComesWhereThereIsNoAdvertiser) {
    // An empty function takes the place of the default option, so this launch has no interstitials
    // to offer.
    Launch({});
    LetPass(Data()._pInterstitialDelay());
    EXPECT_FALSE(Try());
    EXPECT_FALSE(game->app.RunUntil([this] { return game->app.IsModalOpen(); }));
}

TEST_F(InterstitialPolicyTest, TheyKeepThePacingOfTheGameDataAndMuteTheGame) {
    EXPECT_FALSE(Try());
    LetPass(Data()._pInterstitialDelay());
    EXPECT_TRUE(Try());
    EXPECT_EQ(game->log.Count(Log::Level::INFO, "Mute sound for full screen ad"), 1);
    EXPECT_EQ(game->log.Count(Log::Level::INFO, "Unmute sound after full screen ad"), 1);

    EXPECT_FALSE(Try());
    // One advert has been shown already. With a limit of 3 the rounds give true, true and false:
    // the second and third advert begin, and the fourth try is refused although its cooldown is
    // over.
    for (int shown = 1; shown <= Data()._pInterstitialMaxPerSession(); ++shown) {
        LetPass(Data()._pInterstitialCooldown());
        EXPECT_EQ(Try(), shown < Data()._pInterstitialMaxPerSession());
    }

    // The session goes on after a quick restart, and so does its limit.
    Launch();
    EXPECT_FALSE(Try());
    EXPECT_EQ(Policy()._pNumShownCurrentSession(), Data()._pInterstitialMaxPerSession());
    EXPECT_EQ(Policy()._pTotalAdsSeen(), Data()._pInterstitialMaxPerSession());
}

TEST_F(InterstitialPolicyTest, OneThatIsAskedForWhileAnotherIsUnderWayIsQuietlyLeftOut) {
    LetPass(Data()._pInterstitialDelay());
    ASSERT_TRUE(game->app.RunUntil([] { return Adverts()._pInterstitialReady(); }));
    EXPECT_TRUE(Policy().TryShowInterstitial());
    // No frame runs between the two calls, so the first advert is still under way. The refusal
    // must not be logged as an error.
    EXPECT_FALSE(Policy().TryShowInterstitial());
    EXPECT_EQ(game->log.Count(Log::Level::ERROR), 0);
}

TEST_F(InterstitialPolicyTest, NoneComesDuringALessonOrSoonAfterIt) {
    // A lesson that can start at once and lasts until the test finishes it.
    struct OpenLesson final : FtueModuleBase {
        bool CanStart() override { return true; }
    };
    FtueController::_pInstance()->TryInitializeAndAddModule(std::make_shared<OpenLesson>());
    ASSERT_TRUE(game->app.RunUntil(FtueController::_pIsFtueModuleActive));
    LetPass(Data()._pInterstitialDelay());
    EXPECT_FALSE(Try());

    FtueController::_pInstance()->OnModuleFinish();
    // The delay had already passed during the lesson, but finishing the lesson starts a new wait,
    // so only the try after another full delay succeeds.
    EXPECT_FALSE(Try());
    LetPass(Data()._pInterstitialDelay());
    EXPECT_TRUE(Try());
}

TEST_F(InterstitialPolicyTest, NoneComesOnceAdvertsWereRemovedAlsoAfterARestart) {
    BuffModifierController::AddBuffModifierByType(GameDefines::EBuffModifierType::MOD_REMOVE_ADS);
    LetPass(Data()._pInterstitialDelay());
    EXPECT_FALSE(Try());

    // The buff is not added again here, so the new run has to find it in the save.
    Launch();
    LetPass(Data()._pInterstitialDelay());
    EXPECT_FALSE(Try());
}

TEST_F(InterstitialPolicyTest, OneIsTriedAfterSoManyPayingCustomers) {
    LetPass(Data()._pInterstitialDelay());
    Tile& table = *ObjectRegistry::Find<Tile>();
    const auto pay = [&](int count) {
        // The guests are empty references; only their number matters for the count.
        Tile::_OnAnyTileFinishedPaying->Raise(table, std::vector<Ref<Customer>>(count));
    };

    // All but one of the needed customers pay in a single event, which shows that guests are
    // counted and not events. If 10 are needed, 9 bring nothing and the tenth brings the advert.
    pay(Data()._pNumCustomersServicedForAd() - 1);
    EXPECT_FALSE(Adverts()._pIsShowingFullScreenAd());
    pay(1);
    EXPECT_TRUE(Adverts()._pIsShowingFullScreenAd());
}

TEST_F(InterstitialPolicyTest, AnUnreadableSavedSessionIsReportedAndReplaced) {
    game->AllowErrors();
    // The field is replaced while the app is paused, and the controller reads it after resuming.
    // As the first half is no time, the 7 behind it must not be taken over either.
    game->app.SetPaused(true);
    SaveManager::SaveField("INTERSTITIAL_AD_", "yesterday|7");
    game->app.SetPaused(false);
    EXPECT_GE(game->log.Count(Log::Level::ERROR, "[InterstitialAdController]  Load: data in wrong format."), 1);
    EXPECT_EQ(Policy()._pNumShownCurrentSession(), 0);
}
