// Long, and so switched off. Each case is a whole tutorial:
//     test_tutorial --gtest_also_run_disabled_tests --gtest_filter='*LessonSweep*'

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <cstdio>
#include <cstdlib>
#include <optional>

#include "app/Options.h"
#include "app/Stage.h"
#include "cafe/CafeController.h"
#include "platform/base/Random.h"
#include "tests/tutorial/NewPlayer.h"
#include "tutorial/FtueController.h"

namespace {
using Lesson = NewPlayer::Lesson;

/// No lesson asks for more.
constexpr int MOST_TAPS = 20;

void ExpectToGetThrough(NewPlayer& player) {
    ASSERT_TRUE(player.PlayAllLessons()) << player.Situation();
    player.ExpectNothingLeftOver();
}

class DISABLED_LessonSweep : public testing::TestWithParam<int> {
protected:
    DISABLED_LessonSweep() { Random::SeedEveryRun(GetParam() + 1); }

    /// In each lesson, at the tap with the case's number.
    static void PlayWith(void (NewPlayer::*mishap)()) {
        NewPlayer player;
        player.beforeTap = [&](Lesson, int taps) {
            if (taps == GetParam()) (player.*mishap)();
        };
        ExpectToGetThrough(player);
    }
};

TEST_P(DISABLED_LessonSweep, Undisturbed) {
    const Vec2 windows[] = {NewPlayer::PHONE, NewPlayer::TABLET, NewPlayer::LANDSCAPE};
    NewPlayer player(windows[GetParam() % 3]);
    player.isBroke = GetParam() % 2 == 1;
    ExpectToGetThrough(player);
}

TEST_P(DISABLED_LessonSweep, Quit) { PlayWith(&NewPlayer::Quit); }
TEST_P(DISABLED_LessonSweep, Killed) { PlayWith(&NewPlayer::BeKilled); }
TEST_P(DISABLED_LessonSweep, LeftForTheMap) { PlayWith(&NewPlayer::LeaveForMap); }
TEST_P(DISABLED_LessonSweep, Away) { PlayWith(&NewPlayer::BeAway); }
TEST_P(DISABLED_LessonSweep, TappingElsewhere) { PlayWith(&NewPlayer::TapEverywhereElse); }

TEST_P(DISABLED_LessonSweep, Impatient) {
    NewPlayer player;
    player.isImpatient = true;
    ExpectToGetThrough(player);
}

INSTANTIATE_TEST_SUITE_P(All, DISABLED_LessonSweep, testing::Range(0, MOST_TAPS));

class DISABLED_LessonSweepWithout : public testing::TestWithParam<Lesson> {};

TEST_P(DISABLED_LessonSweepWithout, OneLesson) {
    NewPlayer player(NewPlayer::PHONE, GetParam());
    ExpectToGetThrough(player);
    EXPECT_EQ(player.taps[GetParam()], 0);
}

INSTANTIATE_TEST_SUITE_P(All, DISABLED_LessonSweepWithout, testing::ValuesIn(NewPlayer::LESSONS));

TEST(DISABLED_LessonSweepLarge, EveryCameraInEveryWindow) {
    for (const char* camera : {"ABT_ULCS", "ABT_UAPLC", "ABT_UOC"}) {
        for (const Vec2 window : {NewPlayer::PHONE, NewPlayer::TABLET, NewPlayer::LANDSCAPE}) {
            SCOPED_TRACE(fmt::format("{} at {}x{}", camera, window.x, window.y));
            NewPlayer player(window, Lesson::INVALID, {"ABT_ULCS", camera});
            ExpectToGetThrough(player);
        }
    }
}

/// Not a test: plays at a real player's pace, prints when what happens, and leaves a picture of each step.
///     PICTURES=folder WINDOW=1280x720 test_tutorial --gtest_also_run_disabled_tests --gtest_filter='*Pictures'
TEST(LessonWalk, DISABLED_Pictures) {
    Options options{.isOffscreen = true, .width = 540, .height = 1170};
    if (const char* window = std::getenv("WINDOW")) std::sscanf(window, "%dx%d", &options.width, &options.height);
    NewPlayer player(Vec2(options.width, options.height));
    player.paysItsWay = true;
    const char* folder = std::getenv("PICTURES");
    std::optional<Stage> stage;
    if (folder) stage.emplace(player.game->app, options).SetDrawing(false);

    const auto note = [&](const std::string& what) { fmt::print("{:6.1f} s  {}\n", player.Seconds(), what); };
    FtueController::_OnModuleFinish->Add(
        {}, [&](FtueModuleBase& lesson) { note("end of " + EnumText(lesson._pModuleType())); });
    int pictures = 0;
    player.beforeTap = [&](Lesson lesson, int taps) {
        const std::string name = fmt::format("{:02}-{}-{}", pictures++, EnumText(lesson), taps);
        note(name);
        if (stage) stage->Shoot(fmt::format("{}/{}.png", folder, name));
    };
    EXPECT_TRUE(player.PlayAllLessons()) << player.Situation();
}
}  // namespace
