/*
 * Tests rewarded videos from the request to the answer, with the outcome of each advert scripted
 * through PlayerScript. NoteAnswer collects what the caller hears, so order and number of answers
 * can be compared. The recurring rule is that the full-screen flag comes down whatever happens,
 * because a flag left up would block the adverts after it. Scripts that concern the first load
 * must be set before StartAdverts.
 */
#include <map>
#include <stdexcept>

#include "platform/services/PlayerScript.h"
#include "services/ads/InterstitialAdController.h"
#include "services/ads/ProjectAdFacade.h"
#include "services/ads/systems/AdSystem_IronSource.h"
#include "tests/services/ads/AdvertsFixture.h"

using testing::ElementsAre;
using RewardVideoTest = AdvertsFixture;

TEST_F(RewardVideoTest, EveryOutcomeIsAnsweredAndLeavesNoFlagUp) {
    using enum AdvertOutcome;
    // What the caller hears for each outcome. A late reward is answered twice, first no and then
    // yes. An outcome without an entry here makes the lookup below throw.
    const std::map<AdvertOutcome, std::vector<bool>> expected{
        {WATCHED, {true}},      {CLOSED_EARLY, {false}},        {NO_FILL, {false}},
        {SHOW_FAILED, {false}}, {REWARDED_LATE, {false, true}}, {CLOSE_LOST, {true}}};
    StartAdverts();
    std::vector<bool> announced;
    int begun = 0, ended = 0;
    ProjectAdFacade::_OnRewardVideoFinished->Add(Owner(), [&](bool isRewarded) { announced.push_back(isRewarded); });
    AdFacade::_OnBeginFullScreenAd->Add(Owner(), [&] { ++begun; });
    AdFacade::_OnEndFullScreenAd->Add(Owner(), [&] { ++ended; });

    for (const auto& [name, value] : TableOf<AdvertOutcome>().Members()) {
        SCOPED_TRACE(name);
        answers = announced = {};
        begun = ended = 0;
        // Relies on the previous round: within its VISIT_SECONDS the next video has been loaded,
        // also after a failure.
        ASSERT_TRUE(adverts->_pRewardVideoReady());
        PlayerScript::Next(name);

        EXPECT_TRUE(ProjectAdFacade::ShowRewardVideo("FreeGold", NoteAnswer()));
        EXPECT_TRUE(adverts->_pIsShowingFullScreenAd());
        app.RunFor(VISIT_SECONDS);

        EXPECT_EQ(answers, expected.at(static_cast<AdvertOutcome>(value)));
        // The event for the rest of the game carries the same answers in the same order.
        EXPECT_EQ(announced, answers);
        EXPECT_FALSE(adverts->_pIsShowingFullScreenAd());
        EXPECT_EQ(begun, 1);
        EXPECT_EQ(ended, 1);
    }
    EXPECT_TRUE(adverts->_pRewardVideoReady());
    EXPECT_EQ(log.Problems(), "");
}

TEST_F(RewardVideoTest, WithoutAVideoTheCallerHearsNoInTheNextFrame) {
    // Set before start-up, as the very first load is the one to fail.
    PlayerScript::Next(AdvertOutcome::NO_FILL);
    StartAdverts("timed-adverts");  // loads no interstitial before the video

    EXPECT_FALSE(ProjectAdFacade::ShowRewardVideo("Boost", NoteAnswer()));
    EXPECT_FALSE(adverts->_pIsShowingFullScreenAd());
    // The return value already says no, but the callback waits for a later frame, so a caller is
    // never answered inside its own call here.
    EXPECT_TRUE(answers.empty());
    app.RunFor(1);
    EXPECT_THAT(answers, ElementsAre(false));
    // The failed load is tried again without a new request.
    EXPECT_TRUE(app.RunUntil([&] { return adverts->_pRewardVideoReady(); }));
}

TEST_F(RewardVideoTest, BeforeStartUpItIsRefused) {
    // The facade exists, but its start-up is never begun.
    Make("adverts");
    EXPECT_FALSE(ProjectAdFacade::ShowRewardVideo("Boost", NoteAnswer()));
    app.RunFor(1);
    EXPECT_THAT(answers, ElementsAre(false));
    EXPECT_EQ(log.Count(Log::Level::ERROR, "[AdFacade] ShowRewardVideo: Not initialized"), 1);
}

TEST_F(RewardVideoTest, ASecondRequestIsRefusedAndTheFirstGoesOn) {
    StartAdverts();
    EXPECT_TRUE(ProjectAdFacade::ShowRewardVideo("Boost", NoteAnswer()));
    EXPECT_FALSE(ProjectAdFacade::ShowRewardVideo("Boost", NoteAnswer()));
    app.RunFor(VISIT_SECONDS);
    // The refusal of the second request arrives first, while the first video is still running; its
    // reward follows.
    EXPECT_THAT(answers, ElementsAre(false, true));
}

TEST_F(RewardVideoTest, TheFlagComesDownWhenTheCallerHasGoneOrThrows) {
    StartAdverts();
    SceneObject& popup = SceneObject::Make("Popup");
    const Callback<bool> ofTheGone(popup, [](bool) { FAIL(); });
    SceneObject::Destroy(popup);
    // Gives the destruction time to take effect, so the callback's owner is gone when the advert
    // ends.
    app.RunFor(0.1);
    for (const auto& callback : {ofTheGone, Callback<bool>::Unowned([](bool) { throw std::runtime_error("oops"); })}) {
        // The second round also proves the first: it could not begin if the flag were still up.
        EXPECT_TRUE(ProjectAdFacade::ShowRewardVideo("Boost", callback));
        app.RunFor(VISIT_SECONDS);
        EXPECT_FALSE(adverts->_pIsShowingFullScreenAd());
    }
}

TEST_F(RewardVideoTest, WithAdvertsRemovedTheRewardComesAtOnceAndIsNotCounted) {
    StartAdverts();
    ProjectAdFacade::_OnRewardVideoFinished->Add(Owner(), [](bool) { FAIL(); });
    InterstitialAdController::RemoveAds();
    EXPECT_TRUE(ProjectAdFacade::ShowRewardVideo("FreeGold", NoteAnswer()));
    // No frame has run, so the reward is given within the call itself. The listener above fails
    // the test if the video is announced as watched.
    EXPECT_THAT(answers, ElementsAre(true));
    EXPECT_FALSE(adverts->_pIsShowingFullScreenAd());
}

TEST_F(RewardVideoTest, TheTimerJudgesByTheTimeOnScreenAlone) {
    StartAdverts("timed-adverts");
    // Here the network's word does not count: a video reported as watched fails after 2 seconds,
    // and one reported as closed early earns the reward after 4.
    for (const auto& [outcome, seconds] : {std::pair(AdvertOutcome::WATCHED, 2), {AdvertOutcome::CLOSED_EARLY, 4}}) {
        PlayerScript::Next(outcome);
        PlayerScript::SetSeconds(seconds);
        adverts->ShowRewardVideo(NoteAnswer());
        app.RunFor(VISIT_SECONDS);
    }
    EXPECT_THAT(answers, ElementsAre(false, true));
}

TEST_F(RewardVideoTest, OnlyTheNetworkThatWantsToIsUsedAndOnlyForItsTypes) {
    StartAdverts("all-networks");
    for (const auto child : adverts->Object().Children())
        EXPECT_EQ(child->IsActiveInScene(), child->Name() == "Mediation") << child->Name();
    EXPECT_EQ(adverts->OnUpdateInitialising(), InitialisationState::FINISHED);
    EXPECT_EQ(log.Count(Log::Level::ERROR, "Unexpected ad type: NULL"), 1);
    EXPECT_TRUE(adverts->_pSupportsInterstitial());

    EXPECT_FALSE(adverts->ShowRewardVideo(NoteAnswer()));
    app.RunFor(1);
    // Unlike a refusal for want of a video, an unsupported type is only logged and the callback
    // stays silent.
    EXPECT_TRUE(answers.empty());
    EXPECT_EQ(log.Count(Log::Level::ERROR, "ShowAd: Ad type 'REWARD_VIDEO' is not supported"), 1);
}

TEST_F(RewardVideoTest, AChildGetsItsOwnKeyAndGivesNoConsent) {
    // Both values are stored before start-up, so the network begins with the key for grown-ups and
    // with consent.
    Preferences::SetInt("AF_UA", 30);
    Preferences::SetInt("AF_PAC", 1);
    StartAdverts("all-networks");
    const auto network = adverts->Object().GetBelow<TovixEngine::Ads::AdSystem_IronSource>();
    EXPECT_EQ(network->_pAppKey(), "grown");
    EXPECT_TRUE(AdFacade::_pHasPersonalizedAdConsent());

    AdFacade::SetAge(12);
    EXPECT_EQ(network->_pAppKey(), "child");
    // The default of -1 tells a stored 0 from a missing entry: the consent must be withdrawn in
    // the preferences, not just forgotten.
    EXPECT_EQ(Preferences::GetInt("AF_PAC", -1), 0);
}
