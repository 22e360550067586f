/*
 * Plays the fake advert network through its interface and through screen taps, counting its
 * callbacks. Loading and the countdown run on simulated time, so each tap depends on the seconds
 * run before it.
 */
#include "platform/input/Input.h"
#include "platform/input/Screen.h"
#include "services/ads/systems/AdSystem_FakeAds.h"
#include "services/ads/systems/FakeAds.h"
#include "tests/services/ads/AdvertsFixture.h"
#include "ui/screens/UIInputBlocker.h"

class FakeAdsTest : public AdvertsFixture {
protected:
    FakeAdsTest() { Screen::Set({540, 960}); }

    /// Pixels from the upper left corner.
    void Tap(Vec2 place) {
        // Press and release go into separate frames, so the input code sees both.
        for (const auto kind : {DisplayEvent::Kind::POINTER_DOWN, DisplayEvent::Kind::POINTER_UP}) {
            Input::Feed({.kind = kind, .position = place});
            app.Frame(0.02);
        }
    }

    // The base constructor has already added the resource folder that Make reads from.
    const Ref<TovixEngine::Ads::IAdSystem> network = Make("fake-adverts").Get<TovixEngine::Ads::IAdSystem>();
    int shown = 0, clicked = 0, continued = 0, completed = 0;
};

TEST_F(FakeAdsTest, AVideoLoadsShowsAndClosesOnlyAfterItsCountdown) {
    EXPECT_TRUE(network->ShowRewardVideo({}, Count(shown), {}, Count(continued), Count(completed)));
    app.RunFor(1.2);
    EXPECT_EQ(shown, 1);
    EXPECT_TRUE(UIInputBlocker::_pIsInputBlocked());

    // The middle of the screen, tapped before the countdown is over, must do nothing; the same tap
    // two seconds later closes the video.
    Tap({270, 480});
    EXPECT_EQ(continued, 0);

    app.RunFor(2);
    Tap({270, 480});
    EXPECT_EQ(continued, 1);
    EXPECT_EQ(completed, 1);
    EXPECT_FALSE(UIInputBlocker::_pIsInputBlocked());
    EXPECT_EQ(log.Problems(), "");
}

TEST_F(FakeAdsTest, TheBannerTakesClicksUntilItIsHidden) {
    EXPECT_TRUE(network->ShowBanner({}, Count(shown), Count(clicked)));
    app.RunFor(1.2);
    // 20 pixels above the lower edge, where the banner lies.
    Tap({270, 940});
    EXPECT_EQ(shown, 1);
    EXPECT_EQ(clicked, 1);

    EXPECT_TRUE(network->HideBanner());
    EXPECT_FALSE(TovixEngine::Ads::FakeAds::_pInstance()->_pBannerShowing());
}
