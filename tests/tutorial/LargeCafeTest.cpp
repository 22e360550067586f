#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "platform/scene/Scenes.h"
#include "tests/tutorial/NewPlayer.h"

namespace {

TEST(LargeCafeTest, AllLessonsCanBePlayedUnderEachOfItsCameras) {
    const std::vector<std::string> trials[] = {{"ABT_ULCS"}, {"ABT_ULCS", "ABT_UAPLC"}, {"ABT_ULCS", "ABT_UOC"}};
    for (const std::vector<std::string>& switches : trials) {
        SCOPED_TRACE(switches.back());
        NewPlayer player(NewPlayer::PHONE, NewPlayer::Lesson::INVALID, switches);
        EXPECT_EQ(Scenes::Active(), "VARI_REREDAR_Large");
        ASSERT_TRUE(player.PlayAllLessons()) << player.Situation();
        player.ExpectNothingLeftOver();
    }
}
}  // namespace
