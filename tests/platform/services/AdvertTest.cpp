/*
 * Plays videos and interstitials through AdvertMediation and checks what the game hears of them,
 * and in which order. The fixture subscribes to the events and writes a line into the diary for
 * each; "pause" and "resume" reach the same diary from elsewhere, so one list shows how both
 * interleave. A test sets the outcome in PlayerScript, starts the advert and lets the app's time
 * run. Units must be initialised and an advert fetched before one can be shown.
 */
#include "platform/input/Pointers.h"
#include "platform/object/Owner.h"
#include "platform/services/AdvertMediation.h"
#include "platform/ui/Button.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/Image.h"
#include "tests/platform/services/ServicesTest.h"

namespace {
using testing::ElementsAre;
using testing::IsEmpty;

class AdvertTest : public ServicesTest {
protected:
    AdvertTest() {
        // Takes an event with any list of arguments and drops them. The line is captured by value,
        // because the text passed in is gone when the event fires.
        const auto note = [this]<class... Args>(Event<Args...>& event, const std::string& line) {
            event.Add(Owner(*diary), [this, line](Args...) { diary->Write(line); });
        };
        AdvertMediation& adverts = AdvertMediation::Current();
        note(adverts.onRewardedVideoAdOpenedEvent, "opened");
        note(adverts.onRewardedVideoAdClosedEvent, "closed");
        note(adverts.onRewardedVideoAdShowFailedEvent, "failed");
        // This event and the next are subscribed to by hand, since their arguments belong in the
        // line.
        adverts.onRewardedVideoAdRewardedEvent.Add(
            Owner(*diary), [this](const std::string& placement) { diary->Write("rewarded for " + placement); });
        adverts.onRewardedVideoAvailabilityChangedEvent.Add(
            Owner(*diary), [this](bool isThere) { diary->Write(isThere ? "available" : "not available"); });
        note(adverts.onInterstitialAdReadyEvent, "interstitial ready");
        note(adverts.onInterstitialAdLoadFailedEvent, "no interstitial");
        note(adverts.onInterstitialAdClosedEvent, "interstitial closed");
    }

    // Clears the diary at the end, so that the lines of fetching, such as "available", do not show
    // up in what a test expects. A failed ASSERT leaves this method only, and the test goes on.
    void WaitForVideo() {
        AdvertMediation& adverts = AdvertMediation::Current();
        adverts.init("key", {AdvertUnit::REWARDED_VIDEO});
        ASSERT_TRUE(app->RunUntil([&] { return adverts.isRewardedVideoAvailable(); }));
        diary->lines.clear();
    }
};

TEST_F(AdvertTest, OpenedFromAButtonItPausesTheGameOnceAndRewardsAfterwards) {
    PlayerScript::SetPlayerPresent(true);
    WaitForVideo();
    auto& canvas = SceneObject::Make("Canvas").Add<Canvas>();
    auto& rect = SceneObject::Make("Button", &canvas.Object()).Add<UiRect>();
    // The centre is (540, -960), which the taps at (270, 480) meet at half that scale, with y
    // counted downwards.
    rect.SetOffsets({400, -1060}, {680, -860});
    rect.Object().Add<Image>();
    auto& button = rect.Object().Add<Button>();
    int presses = 0;
    button._onClick.Add(Owner(button), [&] {
        // The first press alone starts an advert; the later one just has to be counted.
        if (++presses == 1) AdvertMediation::Current().showRewardedVideo("Boost");
        // The call comes back first: the game still has to note that an advert is on.
        EXPECT_FALSE(app->IsModalOpen());
    });
    app->Frame(0.02);
    Tap({270, 480});
    ASSERT_TRUE(RunUntilModalOpens());
    // Taken once the page is up, so that any later update of the game shows as a difference.
    const int updates = diary->updates;

    app->RunFor(6);
    EXPECT_TRUE(app->IsModalOpen());
    EXPECT_EQ(diary->updates, updates);
    // After six seconds the video is at its end, but the reward waits until the player closes the
    // page.
    EXPECT_THAT(diary->lines, ElementsAre("opened", "not available", "pause"));

    EXPECT_TRUE(PressFirst());
    EXPECT_THAT(diary->lines,
                ElementsAre("opened", "not available", "pause", "resume", "rewarded for Boost", "closed"));
    EXPECT_EQ(presses, 1) << "a press on the advert reached the game";
    // Time enough for the next video to be fetched, which the last line confirms.
    app->RunFor(2);
    EXPECT_EQ(diary->lines.back(), "available");
    Tap({270, 480});
    EXPECT_EQ(presses, 2) << "the game's buttons are dead after the advert";
}

TEST_F(AdvertTest, RewardsNobodyBeforeItsEnd) {
    PlayerScript::SetPlayerPresent(true);
    WaitForVideo();
    AdvertMediation::Current().showRewardedVideo("Boost");
    ASSERT_TRUE(RunUntilModalOpens());
    // Pressed as soon as the page is up, without the six seconds of the test above, so no reward
    // line may appear.
    EXPECT_TRUE(PressFirst()) << "there is no way out";
    EXPECT_THAT(diary->lines, ElementsAre("opened", "not available", "pause", "resume", "closed"));
}

TEST_F(AdvertTest, EndsAsTheScriptSays) {
    // Reward and closing may come in either order, the closing may be missing, and a failed show
    // has neither an opening nor a pause. Game code can therefore not rely on one of them to
    // follow another.
    const std::pair<AdvertOutcome, std::vector<std::string>> cases[] = {
        {AdvertOutcome::WATCHED,
         {"opened", "not available", "pause", "resume", "rewarded for x", "closed", "available"}},
        {AdvertOutcome::CLOSED_EARLY, {"opened", "not available", "pause", "resume", "closed", "available"}},
        {AdvertOutcome::REWARDED_LATE,
         {"opened", "not available", "pause", "resume", "closed", "rewarded for x", "available"}},
        {AdvertOutcome::CLOSE_LOST, {"opened", "not available", "pause", "resume", "rewarded for x", "available"}},
        {AdvertOutcome::SHOW_FAILED, {"not available", "failed", "available"}},
    };
    for (const auto& [outcome, lines] : cases) {
        SCOPED_TRACE(EnumText(outcome));
        // Needed in each round: it waits for the video that follows the last one and empties the
        // diary.
        WaitForVideo();
        PlayerScript::Next(outcome);
        AdvertMediation::Current().showRewardedVideo("x");
        app->RunFor(4);
        EXPECT_EQ(diary->lines, lines);
    }
}

TEST_F(AdvertTest, WithoutAnAdvertNothingIsShown) {
    AdvertMediation::LetStandInHaveInterstitials();
    // One refusal for each of the two units. Each is used up by one fetch, so the later fetch of a
    // video succeeds.
    PlayerScript::Next(AdvertOutcome::NO_FILL);
    PlayerScript::Next(AdvertOutcome::NO_FILL);
    AdvertMediation& adverts = AdvertMediation::Current();
    adverts.init("key", {AdvertUnit::INTERSTITIAL});
    adverts.init("key", {AdvertUnit::REWARDED_VIDEO});
    adverts.loadInterstitial();
    app->RunFor(5);
    EXPECT_FALSE(adverts.isRewardedVideoAvailable() || adverts.isInterstitialReady());
    // With no video there, the call must answer with a failure and no pause.
    adverts.showRewardedVideo();
    app->RunFor(1);
    EXPECT_THAT(diary->lines, ElementsAre("no interstitial", "failed"));
    app->RunFor(10);
    EXPECT_TRUE(adverts.isRewardedVideoAvailable()) << "videos are not fetched again";
}

TEST_F(AdvertTest, TwoInARowAreTwoPauses) {
    AdvertMediation::LetStandInHaveInterstitials();
    AdvertMediation& adverts = AdvertMediation::Current();
    adverts.init("key", {AdvertUnit::INTERSTITIAL});
    adverts.loadInterstitial();
    WaitForVideo();
    ASSERT_TRUE(app->RunUntil([&] { return adverts.isInterstitialReady(); }));
    // The interstitial may have become ready after the clearing in WaitForVideo and left its line.
    diary->lines.clear();
    adverts.showInterstitial();
    adverts.showRewardedVideo("x");
    app->RunFor(2.5);
    // The video reports its opening at once, while its page waits for the interstitial's to close.
    // The first pause and resume thus belong to the interstitial, the second to the video.
    EXPECT_THAT(diary->lines, ElementsAre("opened", "not available", "pause", "resume", "interstitial closed", "pause",
                                          "resume", "rewarded for x", "closed"));
}
}  // namespace
