/*
 * Presses one rewarded-video button five times and compares the results its callback receives, in
 * order, with the number kept in the preferences.
 */
#include <vector>

#include "platform/io/Preferences.h"
#include "platform/services/PlayerScript.h"
#include "services/ads/RewardVideoAdButtonHelper.h"
#include "tests/services/ads/AdvertsFixture.h"

using AdButtonHelperTest = AdvertsFixture;

TEST_F(AdButtonHelperTest, TheFirstPressIsFreeAndLaterOnesNeedTheWholeVideo) {
    using Helper = TovixEngine::Ads::RewardVideoAdButtonHelper;
    using enum Helper::EShowAdResult;
    StartAdverts();
    Helper& helper = SceneObject::Make("Button").Add<Helper>();
    helper.Setup("Gift", /*useFTUEMode=*/true, "gift");
    helper.Initialize();
    helper.OnButtonShown();
    std::vector<Helper::EShowAdResult> results;
    const Callback<Helper::EShowAdResult> note(helper,
                                               [&](Helper::EShowAdResult result) { results.push_back(result); });

    // The free press begins no video, hence false, although the callback gets REWARDED.
    EXPECT_FALSE(helper.OnButtonPressed(note));
    for (const char* outcome : {"CLOSED_EARLY", "WATCHED"}) {
        PlayerScript::Next(outcome);
        EXPECT_TRUE(helper.OnButtonPressed(note));
        EXPECT_FALSE(helper.OnButtonPressed(note));
        app.RunFor(VISIT_SECONDS);
    }
    // Each round gives BUSY first, because the second press is refused while the video still runs,
    // and then the video's own result.
    EXPECT_THAT(results, testing::ElementsAre(REWARDED, BUSY, NOT_REWARDED, BUSY, REWARDED));
    // The free press and two videos make 3; the BUSY presses add nothing.
    EXPECT_EQ(Preferences::GetInt("RVABC_Gift"), 3);
}
