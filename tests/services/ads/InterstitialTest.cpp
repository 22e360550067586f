/*
 * Tests the advert facade's interstitials without the rest of the game: every scripted outcome
 * must let the caller continue once, and the waits and counts must block as configured. The
 * calendar stands still while frames run, so waits measured with device.now come out exact to the
 * second. ShowOne covers a whole visit from loading to closing, and ExpectToWait finds the moment
 * at which a wait ends.
 */
#include "platform/services/AdvertMediation.h"
#include "platform/services/PlayerScript.h"
#include "services/ads/ProjectAdFacade.h"
#include "services/lifecycle/SessionFacade.h"
#include "services/purchasing/PurchaseFacade.h"
#include "tests/services/ads/AdvertsFixture.h"

class InterstitialTest : public AdvertsFixture {
protected:
    using Reason = AdFacade::EInterstitialBlockedReason;

    InterstitialTest() {
        AdvertMediation::LetStandInHaveInterstitials();
        StartAdverts();
    }

    bool ShowOne() {
        adverts->PrepareInterstitial();
        app.RunFor(2);
        const bool hasBegun = ProjectAdFacade::CheckShowInterstitial(Count(continued));
        app.RunFor(VISIT_SECONDS);
        return hasBegun;
    }
    static void BeginSession() { TovixEngine::SessionFacade::_OnBeginSession->Raise(); }
    // The wait must begin at the present time. For 600 the advert is still blocked at 599 and free
    // at 600. The clock stays moved, so a following wait starts from there.
    void ExpectToWait(double seconds) {
        device.now += TimeSpan::FromSeconds(seconds - 1);
        EXPECT_EQ(adverts->_pInterstitialBlockedReason(), Reason::DELAY);
        device.now += TimeSpan::FromSeconds(1);
        EXPECT_EQ(adverts->_pInterstitialBlockedReason(), Reason::NULL_);
    }

    int continued = 0;
};

TEST_F(InterstitialTest, EveryOutcomeContinuesOnceAndLeavesNoFlagUp) {
    int finished = 0;
    ProjectAdFacade::_OnInterstitialFinished->Add(Owner(), [&] { ++finished; });
    for (const auto& [name, value] : TableOf<AdvertOutcome>().Members()) {
        SCOPED_TRACE(name);
        continued = finished = 0;
        ASSERT_TRUE(adverts->_pInterstitialReady());
        PlayerScript::Next(name);

        EXPECT_TRUE(ProjectAdFacade::CheckShowInterstitial(Count(continued)));
        app.RunFor(VISIT_SECONDS);
        EXPECT_EQ(continued, 1);
        // In these two cases no advert came on screen, so the finished event stays silent although
        // the caller continues.
        EXPECT_EQ(finished, name == "NO_FILL" || name == "SHOW_FAILED" ? 0 : 1);
        EXPECT_FALSE(adverts->_pIsShowingFullScreenAd());

        // Asking when none is ready loads the next one.
        EXPECT_FALSE(ProjectAdFacade::CheckShowInterstitial(Count(continued)));
        // A refusal also lets the caller go on, so that the game never hangs on a missing advert.
        EXPECT_EQ(continued, 2);
        app.RunFor(2);
    }
}

TEST_F(InterstitialTest, OneThatWaitedForItsLoadAndThenFailsContinuesOnce) {
    ASSERT_TRUE(ShowOne());
    PlayerScript::Next(AdvertOutcome::SHOW_FAILED);
    EXPECT_TRUE(adverts->CheckShowInterstitial(Count(continued)));
    app.RunFor(VISIT_SECONDS);
    EXPECT_EQ(continued, 2);
    // Both attempts are counted, the failed one too.
    EXPECT_EQ(Preferences::GetInt("ADF_IPSC"), 2);
}

TEST_F(InterstitialTest, EachEventHasItsWaitAndTheLongestHolds) {
    adverts->SetInterstitialParams({._delayAfterSessionStart = 600,
                                    ._delayAfterPreviousAd = 900,
                                    ._delayAfterRewardVideo = 200,
                                    ._delayAfterMakePurchase = 50});
    const auto watchVideo = [&] {
        adverts->ShowRewardVideo(NoteAnswer());
        app.RunFor(VISIT_SECONDS);
    };
    BeginSession();
    EXPECT_FALSE(ShowOne());
    EXPECT_EQ(continued, 1);
    ExpectToWait(600);

    EXPECT_TRUE(ShowOne());
    watchVideo();
    // The video's 200 seconds began later but end sooner than the 900 after the interstitial, so
    // the longer wait decides. Once those are over, the next video's 200 hold alone.
    ExpectToWait(900);

    watchVideo();
    ExpectToWait(200);

    TovixEngine::Purchasing::PurchaseFacade::_pOnPurchaseSuccess->Raise("coin_bundle_1");
    ExpectToWait(50);
}

TEST_F(InterstitialTest, CountsEndWithTheSessionAndWithTheFirstSessionOfANewDay) {
    adverts->SetInterstitialParams({._perSessionMax = 2, ._perDayMax = 3});
    BeginSession();
    // Two adverts reach the session's limit but not the day's, which the third one reaches in the
    // next session.
    EXPECT_TRUE(ShowOne() && ShowOne());
    EXPECT_EQ(adverts->_pInterstitialBlockedReason(), Reason::PER_SESSION_COUNT);

    BeginSession();
    EXPECT_TRUE(ShowOne());
    BeginSession();
    device.now += TimeSpan::FromDays(1);
    // A new date alone does not clear the day's count; that happens when the next session begins.
    EXPECT_EQ(adverts->_pInterstitialBlockedReason(), Reason::PER_DAY_COUNT);

    BeginSession();
    EXPECT_TRUE(ShowOne());
}

TEST_F(InterstitialTest, TheWaitOutlastsTheFacade) {
    adverts->DelayNextInterstitial(300);
    // The facade is destroyed and made anew, so the wait has to come from stored data. No calendar
    // time passes in between, and the full 300 seconds remain.
    SceneObject::Destroy(adverts->Object());
    app.RunFor(1);
    StartAdverts();
    ExpectToWait(300);
}
