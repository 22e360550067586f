#include "app/Options.h"

#include <gmock/gmock.h>

namespace {
TEST(OptionsTest, ReadsThemAll) {
    const Options options =
        Options::Read({"--offscreen",   "--size",    "320x480", "--scene", "gallery", "--seconds", "2.5",
                       "--speed",       "0",         "--shot",  "a.png",   "--touch", "1 20 30",   "--touch",
                       "1 20 30 40 50", "--outcome", "NO_FILL", "--save",  "there",   "--seed",    "7"});
    EXPECT_TRUE(options.isOffscreen);
    EXPECT_EQ(options.width, 320);
    EXPECT_EQ(options.height, 480);
    EXPECT_EQ(options.scene, "gallery");
    EXPECT_EQ(options.seconds, 2.5);
    EXPECT_EQ(options.speed, 0);
    EXPECT_THAT(options.outcomes, testing::ElementsAre("NO_FILL"));
    EXPECT_EQ(options.seed, 7u);
}

TEST(OptionsTest, MistakesAreOneClearLine) {
    const std::vector<std::string> cases[] = {
        {"--colour"},         {"cafe"},
        {"--size"},           {"--size", "wide"},
        {"--size", "10x10"},  {"--size", "540x960x2"},
        {"--seconds", "-1"},  {"--speed", "1s"},
        {"--seconds", "nan"}, {"--touch", "1 2"},
        {"--seed", "-3"},     {"--server", "localhost"},
        {"--shot", ""},       {"--outcome", "LUCK"},
    };
    for (const auto& arguments : cases) {
        SCOPED_TRACE(testing::PrintToString(arguments));
        try {
            Options::Read(arguments);
            ADD_FAILURE() << "no mistake was found";
        } catch (const std::invalid_argument& mistake) {
            EXPECT_THAT(mistake.what(), testing::HasSubstr(arguments.front()));
            EXPECT_THAT(mistake.what(), testing::Not(testing::HasSubstr("\n")));
        }
    }
}
}  // namespace
