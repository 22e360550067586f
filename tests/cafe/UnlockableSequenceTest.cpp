/*
 * Plays each motion on a crate and checks its scale and height during the delay and after the end,
 * and that the callback comes once.
 */
#include <gtest/gtest.h>

#include "cafe/UnlockableSequence.h"
#include "platform/frame/App.h"
#include "platform/object/SceneObject.h"

TEST(UnlockableSequenceTest, EachEffectEndsOnceAfterItsDelayWithTheObjectWhereItBelongs) {
    using enum UnlockableSequence::EUnlockableType;
    // The crate starts at scale 2 and height 1. A drop in waits 30 above its place, at 31, and a
    // drop down ends 30 below it, at -29.
    const struct {
        UnlockableSequence::EUnlockableType type;
        float waitingScale, waitingHeight, endScale, endHeight;
    } cases[] = {{MOTION_SCALE_POP_IN, 0, 1, 2, 1},
                 {MOTION_SCALE_POP_OUT, 2, 1, 0, 1},
                 {MOTION_DROP_IN, 2, 31, 2, 1},
                 {MOTION_DROP_DOWN, 2, 1, 2, -29}};
    App app;
    for (const auto& expected : cases) {
        SCOPED_TRACE(EnumText(expected.type));
        SceneObject& crate = SceneObject::Make("Crate");
        crate.SetPosition({0, 1, 0});
        crate.SetLocalScale(Vec3(2));
        auto& sequence = crate.Add<UnlockableSequence>();
        sequence.SetUnlockableType(expected.type);
        sequence.SetDelay(1);
        int ends = 0;
        sequence.PlaySequence(Callback<>(sequence, [&] { ++ends; }));

        // At 0.9 s the delay of 1 s is still running. At 1.9 s the motion must have ended.
        app.RunFor(0.9);
        EXPECT_EQ(ends, 0);
        EXPECT_FLOAT_EQ(crate.LocalScale().x, expected.waitingScale);
        EXPECT_FLOAT_EQ(crate.Position().y, expected.waitingHeight);
        app.RunFor(1);
        EXPECT_EQ(ends, 1);
        EXPECT_NEAR(crate.LocalScale().x, expected.endScale, 1e-4);
        EXPECT_NEAR(crate.Position().y, expected.endHeight, 1e-4);

        // Disabling ignores the delay that is still set: the callback has run by the time
        // PlaySequence returns, without another frame.
        sequence.SetUnlockableType(DISABLE);
        sequence.PlaySequence(Callback<>(sequence, [&] { ends = -1; }));
        EXPECT_EQ(ends, -1);
        EXPECT_FALSE(crate.IsActive());
    }
}
