#include <gmock/gmock.h>

#include <cmath>

#include "core/maths/Easing.h"
#include "core/maths/FunctionOfX.h"
#include "core/maths/MathHelper.h"
#include "core/maths/SmoothedTransform.h"
#include "platform/base/Log.h"
#include "platform/frame/App.h"
#include "platform/object/SceneObject.h"

namespace {

using EaseType = Easing::EaseType;

TEST(MathHelperTest, RoundsHalves) {
    EXPECT_EQ(MathHelper::RoundToPrecision(2.5f, 0), 3);
    EXPECT_EQ(MathHelper::RoundToPrecision(-2.5f, 0), -3);
    EXPECT_FLOAT_EQ(MathHelper::RoundToPrecision(0.125f, 2), 0.13f);
    EXPECT_EQ(MathHelper::RoundToPrecision(3e12f, 2), 3e12f);
    EXPECT_EQ(MathHelper::RoundToPrecision(2.5, 0), 2);
    EXPECT_EQ(MathHelper::RoundToPrecision(0.375, 2), 0.38);
    EXPECT_EQ(MathHelper::RoundToPrecision(0.125, 2), 0.12);
    EXPECT_THROW(MathHelper::RoundToPrecision(1.0f, 10), std::out_of_range);
    EXPECT_THROW(MathHelper::RoundToPrecision(1.0, -1), std::out_of_range);
}

TEST(MathHelperTest, ApproachesAlikeAtAnyFrameRate) {
    EXPECT_FLOAT_EQ(MathHelper::LambdaApproach(0.0f, 10, 1, 1), 5);
    const float half = MathHelper::LambdaApproach(0.0f, 10, 1, 0.5f);
    EXPECT_FLOAT_EQ(MathHelper::LambdaApproach(half, 10, 1, 0.5f), 5);
    EXPECT_EQ(MathHelper::LambdaApproach(0.0f, 10, 0, 1), 10);
    EXPECT_EQ(MathHelper::LambdaApproach(3.0f, 10, 1, -1), 3);
    EXPECT_FLOAT_EQ(MathHelper::EaseTowards(0.0f, 10, 1, 2), 13.704012f);
    // The short way from 350 to 10 degrees goes through 0.
    const Quat turned = MathHelper::LambdaApproach(FromEuler({0, 350, 0}), -FromEuler({0, 10, 0}), 1, 1);
    EXPECT_LT(AngleBetween(turned, NO_TURN), 0.1f);
}

TEST(MathHelperTest, ASpringLosesEnergyOnlyByDamping) {
    float pos = 1;
    float vel = 0;
    const float gained = MathHelper::StepSpring(pos, vel, 4, 0, 0, 2, 0.1f);
    EXPECT_FLOAT_EQ(pos, 0.99f);
    EXPECT_FLOAT_EQ(vel, -0.2f);
    EXPECT_NEAR(gained, 0.0002f, 1e-5f);
}

TEST(MathHelperTest, WrapsIntoRanges) {
    EXPECT_EQ(MathHelper::Wrap(-1.0f, 0.0f, 360.0f), 359);
    EXPECT_EQ(MathHelper::Wrap(360.0f, 0.0f, 360.0f), 0);
    EXPECT_EQ(MathHelper::Wrap(-1, 0, 5), 4);
    EXPECT_EQ(MathHelper::Wrap(12, 5, 10), 7);
    EXPECT_EQ(MathHelper::Wrap(std::numeric_limits<int>::min(), 1, 4), 1);
    EXPECT_EQ(MathHelper::Wrap01(-0.25f), 0.75f);
    EXPECT_EQ(MathHelper::WrapAngles({180, -180, 540}), Vec3(-180));
    EXPECT_FALSE(MathHelper::SameSideOfZero(0, 5) || MathHelper::OppositeSidesOfZero(0, 5));
    EXPECT_FALSE(MathHelper::IsBetween01(0) || MathHelper::IsBetween01(1));
}

TEST(MathHelperTest, MeasuresTurns) {
    EXPECT_FLOAT_EQ(MathHelper::GetAngle(RIGHT, UP, FORWARD), 90);
    EXPECT_FLOAT_EQ(MathHelper::GetAngle(UP, RIGHT, FORWARD), -90);
    Vec3 axis;
    EXPECT_FLOAT_EQ(MathHelper::GetAxisAndAngle(2.0f * RIGHT, 3.0f * UP, axis), MathHelper::TAU / 4);
    EXPECT_TRUE(IsSamePoint(axis, FORWARD));
    EXPECT_EQ(MathHelper::GetAxisAndAngle(RIGHT, -RIGHT, axis), 0);
    EXPECT_EQ(axis, RIGHT);
    float angle = 0;
    MathHelper::QuaternionToAxisAngleRad(FromEuler({0, 60, 0}), axis, angle);
    EXPECT_TRUE(IsSamePoint(axis, UP));
    EXPECT_NEAR(angle, MathHelper::TAU / 6, 1e-5f);
    const Quat from = FromEuler({10, 20, 30});
    const Quat to = FromEuler({-40, 5, 100});
    EXPECT_LT(AngleBetween(from * MathHelper::GetRelativeQuaternion(from, to), to), 0.1f);
}

TEST(MathHelperTest, ReportsWhatIsNoNumber) {
    LogCapture log;
    MathHelper::CheckNan(Vec3(1, INFINITY, NAN), "camera");
    EXPECT_EQ(log.Lines().size(), 2u);
    EXPECT_EQ(log.Count(Log::Level::ERROR, "NaN: vec.y: camera"), 1);
    EXPECT_EQ(log.Count(Log::Level::ERROR, "NaN: vec.z: camera"), 1);
}

TEST(EasingTest, CurvesBeginAtTheStartAndEndAtTheEnd) {
    for (int i = 0; i <= static_cast<int>(EaseType::EaseInOutBounce); ++i) {
        const EaseType type = static_cast<EaseType>(i);
        EXPECT_NEAR(Easing::Ease(type, 0, 2, 10.0f, 20.0f), 10, 0.02f) << EnumText(type);
        EXPECT_NEAR(Easing::Ease(type, 2, 2, 10.0f, 20.0f), 20, 0.02f) << EnumText(type);
        // No curve may jump: a wrong branch would.
        for (float t = 0; t < 2; t += 0.001f) {
            const float step = Easing::Ease(type, t + 0.001f, 2, 0.0f, 1.0f) - Easing::Ease(type, t, 2, 0.0f, 1.0f);
            ASSERT_LT(std::abs(step), 0.04f) << EnumText(type) << " at " << t;
        }
    }
}

TEST(EasingTest, CurvesRunAsTheirNamesSay) {
    const struct {
        EaseType type;
        float time, expected;
    } cases[] = {
        {EaseType::Linear, 0.5f, 0.5f},
        {EaseType::EaseIn, 2, 4},
        {EaseType::EaseOut, 0.5f, 0.75f},
        {EaseType::EaseInOut, 0.25f, 0.125f},
        {EaseType::EaseInOut, 0.75f, 0.875f},
        {EaseType::EaseInSine, 0.5f, 0.292893f},
        {EaseType::EaseOutSine, 0.5f, 0.707107f},
        {EaseType::EaseInOutSine, 0.25f, 0.146447f},
        {EaseType::EaseInExpo, 0.5f, 0.03125f},
        {EaseType::EaseOutExpo, 0.5f, 0.96875f},
        {EaseType::EaseInCircle, 0.6f, 0.2f},
        {EaseType::EaseOutCircle, 0.4f, 0.8f},
        {EaseType::EaseInElastic, 0.5f, -0.015625f},
        {EaseType::EaseOutElastic, 0.5f, 1.015625f},
        {EaseType::EaseInBack, 0.5f, -0.0876975f},
        {EaseType::EaseOutBack, 0.7f, 1.0802f},
        {EaseType::EaseInOutBack, 0.25f, -0.0996818f},
        {EaseType::EaseOutBounce, 0.5f, 0.765625f},
        {EaseType::EaseInBounce, 0.5f, 0.234375f},
        {EaseType::EaseInOutBounce, 0.25f, 0.117188f},
    };
    for (const auto& c : cases) {
        EXPECT_NEAR(Easing::Ease(c.type, c.time, 1, 0.0f, 1.0f), c.expected, 1e-4f) << EnumText(c.type);
    }
    const Colour most = Easing::Ease(EaseType::EaseOutBack, 0.7f, 1, Colour{0, 0, 0}, Colour{1, 0.5f, 0});
    EXPECT_EQ(most, (Colour{1, 0.5f, 0}));
    EXPECT_GT(Easing::Ease(EaseType::EaseOutBack, 0.7f, 1, Vec2(0), Vec2(1)).x, 1.05f);
}

TEST(EasingTest, CirclesStayNumbersPastTheirDuration) {
    for (const EaseType type : {EaseType::EaseInCircle, EaseType::EaseOutCircle, EaseType::EaseInOutCircle}) {
        for (const float time : {-0.1f, 1.1f, 2.5f})
            EXPECT_TRUE(std::isfinite(Easing::Ease(type, time, 1, 1.0f, 2.0f)));
        // Whoever waits for the value to come back to its end sees it.
        EXPECT_EQ(Easing::Ease(type, 1.1f, 1, 1.5f, 1.0f), 1);
    }
}

TEST(EasingTest, WavesGoThereAndBack) {
    const auto wave = [](float time, float duration, int cycles, Easing::FadeType fade) {
        return Easing::Wave(EaseType::Linear, time, duration, 0.0f, 1.0f, cycles, fade);
    };
    using Fade = Easing::FadeType;
    EXPECT_FLOAT_EQ(wave(0.5f, 2, 1, Fade::None), 0.5f);
    EXPECT_FLOAT_EQ(wave(1, 2, 1, Fade::None), 1);
    EXPECT_FLOAT_EQ(wave(1.5f, 2, 1, Fade::None), 0.5f);
    EXPECT_FLOAT_EQ(wave(1.25f, 2, 2, Fade::None), 0.5f);
    EXPECT_FLOAT_EQ(wave(0.5f, 2, 1, Fade::Out), 0.375f);
    EXPECT_FLOAT_EQ(Easing::FadeMultiplier(Fade::InOut, 0.75f, 1), 0.5f);
    // These would never end by taking off one cycle after the other.
    EXPECT_EQ(wave(1, 0, 1, Fade::None), 0);
    EXPECT_EQ(wave(1, 2, 0, Fade::None), 0);
    EXPECT_TRUE(std::isfinite(wave(1e9f, 0.001f, 1, Fade::None)));
}

TEST(FunctionOfXTest, SumsAndDescribesItsTerms) {
    FunctionOfX function;
    function._segments = {{2, 2}, {-1, 0, true, 0.5f}};
    EXPECT_FLOAT_EQ(function.Run(4), 30);

    const auto describe = [](std::vector<FunctionOfX::FunctionSegment> segments) {
        return FunctionOfX::MakeFunctionDescriptionString(segments);
    };
    EXPECT_EQ(describe({{2, 1}, {3, 2}, {-1, 0}}), "3x^2 + 2x -1");
    EXPECT_EQ(describe({{1, 0}}), "1");
    EXPECT_EQ(describe({{1, 2}}), "x^2");
    EXPECT_EQ(describe({{0.5f, 0, true, 1.5f}}), "0.5x^1.5");
    EXPECT_EQ(describe({}), "0");
}

TEST(SmoothedTransformTest, FollowsChannelByChannel) {
    LogCapture log;
    App app;
    SceneObject& target = SceneObject::Make("target");
    SceneObject& follower = SceneObject::Make("follower");
    auto& smoothed = follower.Add<SmoothedTransform>();
    const ClassInfo* info = ClassInfo::Find("SmoothedTransform");
    const auto setRule = [&](const char* field, SmoothedTransform::ESmoothingType type, float param) {
        *static_cast<SmoothedTransform::SmoothingSpec*>(info->Field(field)->address(&smoothed)) = {type, param};
    };
    using enum SmoothedTransform::ESmoothingType;
    setRule("_smoothingSpecPosX", NO_SMOOTH, 0);
    setRule("_smoothingSpecPosY", LAMBDA, 0.05f);
    setRule("_smoothingSpecRotY", EXP, 0.5f);
    target.SetPosition({4, 4, 4});
    target.SetEuler({0, 10, 0});
    follower.SetEuler({0, 350, 0});

    app.Frame(0.05);
    EXPECT_EQ(log.Count(Log::Level::EXCEPTION), 1);  // no target yet
    EXPECT_EQ(follower.Position(), Vec3(0));

    smoothed.SetTarget(target);
    app.Frame(0.05);
    EXPECT_TRUE(IsSamePoint(follower.Position(), {4, 2, 0}));
    EXPECT_LT(AngleBetween(follower.Rotation(), NO_TURN), 0.1f);  // through 0, not through 180
}

}  // namespace
