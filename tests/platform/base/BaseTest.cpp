/*
 * Checks the small base helpers by direct calls, without an app: enum text, per-run state,
 * rotation and smoothing maths, random numbers, log capture and colour parsing. The run, the
 * random seed and the log listeners are state outside the tests, so the tests that use them end,
 * seed or remove what they rely on.
 */
#include <gmock/gmock.h>

#include "platform/base/Colour.h"
#include "platform/base/Enum.h"
#include "platform/base/Log.h"
#include "platform/base/Maths.h"
#include "platform/base/PerRun.h"
#include "platform/base/Random.h"

namespace {
ENUM(ECake, NULL_ = -1, BUN, TART = 4, PIE, FIRST = BUN, HEX = 0x10)
struct Oven {
    MEMBER_ENUM(EHeat, LOW, HIGH)
};

TEST(EnumTest, ReadsNamesValuesAndAliases) {
    EXPECT_EQ(EnumText(ECake::NULL_), "NULL");
    EXPECT_EQ(EnumText(ECake::PIE), "PIE");
    EXPECT_EQ(EnumFromText<ECake>("HEX"), ECake::HEX);
    EXPECT_EQ(EnumFromText<ECake>("FIRST"), ECake::BUN);
    // FIRST and BUN are both 0, one above NULL_, so the value can't tell them apart and the name
    // declared earlier wins.
    EXPECT_EQ(EnumText(ECake::FIRST), "BUN");
    EXPECT_EQ(EnumFromText<ECake>("pie"), std::nullopt);
    EXPECT_EQ(EnumText(static_cast<ECake>(99)), "99");
    EXPECT_EQ(EnumText(Oven::EHeat::HIGH), "HIGH");
}

struct Crumb {
    static inline int alive = 0;
    int size = 3;
    Crumb() { ++alive; }
    ~Crumb() { --alive; }
};

TEST(PerRunTest, StartsAfreshWithEachRun) {
    static PerRun<Crumb> crumb;
    crumb->size = 7;
    EXPECT_EQ(crumb->size, 7);
    // Ending the run destroys the crumb, so the count falls to 0; the next access builds a new
    // one, with size 3 again.
    Run::End();
    EXPECT_EQ(Crumb::alive, 0);
    EXPECT_EQ(crumb->size, 3);
    Run::End();
}

TEST(MathsTest, EulerAnglesComeBack) {
    for (const Vec3 angles : {Vec3(45, 0, 0), Vec3(10, 200, 350), Vec3(-28, 15, 5), Vec3(90, 40, 0), Vec3(0, 180, 0)}) {
        // Several angle triples can describe one turn, above all when x is 90, so the turns are
        // compared and not the angles.
        const Quat turn = FromEuler(angles);
        EXPECT_LT(AngleBetween(turn, FromEuler(ToEuler(turn))), 0.1f) << angles.x << " " << angles.y << " " << angles.z;
    }
    EXPECT_TRUE(IsSamePoint(LookRotation(Vec3(3, 0, 0)) * FORWARD, RIGHT));
    EXPECT_TRUE(IsSamePoint(LookRotation(Vec3(0, -2, 0)) * FORWARD, -UP));
    EXPECT_NEAR(AngleBetween(TurnTowards(NO_TURN, FromEuler({0, 90, 0}), 30), NO_TURN), 30, 0.01);
}

TEST(MathsTest, SmoothTowardsArrivesWithoutSwingingPast) {
    for (const float step : {0.1f, 1 / 60.0f}) {
        float value = -250, velocity = 0;
        // Half a step is taken off the limit so that rounding can't add a step: 2 steps of 0.1 or
        // 12 of 1/60, both 0.2 seconds. A critically damped spring then still has 3 * exp(-2) of
        // the way to go, about -101.5.
        for (float time = 0; time < 0.2f - step / 2; time += step) {
            const float before = value;
            value = SmoothTowards(value, 0.0f, velocity, 0.2f, step);
            EXPECT_GT(value, before);
        }
        // The same way in long steps and in short ones.
        EXPECT_NEAR(value, -250 * 3 * std::exp(-2.0f), 0.1f);
        for (int i = 0; i < 100; ++i) value = SmoothTowards(value, 0.0f, velocity, 0.2f, step);
        EXPECT_NEAR(value, 0, 0.01f);
    }
}

TEST(MathsTest, SaturatingCastStaysInRange) {
    EXPECT_EQ(SaturatingCast<int>(1e20), std::numeric_limits<int>::max());
    EXPECT_EQ(SaturatingCast<long long>(1e19f), std::numeric_limits<long long>::max());
    EXPECT_EQ(SaturatingCast<int>(std::nan("")), 0);
    EXPECT_EQ(SaturatingCast<unsigned>(-3), 0u);
    EXPECT_EQ(SaturatingCast<int>(-2.9), -2);
}

TEST(RandomTest, KeepsItsBounds) {
    Random::Seed(5);
    int low = 0, high = 0;
    for (int i = 0; i < 2000; ++i) {
        // The upper bound is left out, so an even spread gives -1, 0 and 1 about 667 times each.
        const int n = Random::Range(-1, 2);
        ASSERT_TRUE(n >= -1 && n <= 1);
        low += n == -1;
        high += n == 1;
    }
    EXPECT_GT(low, 500);
    EXPECT_GT(high, 500);
    Random::Seed(5);
    const float first = Random::Value();
    Random::Seed(5);
    EXPECT_EQ(Random::Value(), first);
}

TEST(LogTest, CapturesAndTellsListeners) {
    LogCapture log;
    int told = 0;
    // The listener logs a line itself; told stays at 1 because that line isn't passed back to it,
    // which would recurse without end.
    const int number = Log::AddListener([&](const Log::Line&) {
        ++told;
        Log::Info("from a listener");
    });
    Log::Warning("the milk is low", "Fridge");
    Log::RemoveListener(number);
    Log::Info("done");
    EXPECT_EQ(told, 1);
    EXPECT_EQ(log.Problems(), "the milk is low (Fridge)\n");
}

TEST(ColourTest, ReadsHex) {
    EXPECT_EQ(Colour::FromText("#FF000080")->a, 128 / 255.0f);
    EXPECT_EQ(Colour::FromText("00FF00"), Colour::Hex(0x00ff00));
    EXPECT_EQ(Colour::FromText("#12345"), std::nullopt);
    EXPECT_EQ(Colour::FromText("#12345G"), std::nullopt);
}
}  // namespace
