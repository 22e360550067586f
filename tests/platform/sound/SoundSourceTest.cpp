/*
 * Checks when a sound source counts as playing: by real time, not by the game's clock, and only
 * while its object is active.
 */
#include <gmock/gmock.h>

#include "platform/base/Log.h"
#include "platform/frame/App.h"
#include "platform/frame/Clock.h"
#include "platform/object/SceneObject.h"
#include "platform/sound/SoundListener.h"
#include "platform/sound/SoundSource.h"

namespace {
class SoundSourceTest : public testing::Test {
protected:
    App app;
};

TEST_F(SoundSourceTest, PlaysInRealTimeAndSleepsWithTheApp) {
    auto& source = SceneObject::Make("Bell").Add<SoundSource>();
    source.clip = "GOAL";  // 1.9 s
    app.Frame(0.1);
    // Game time stands still from here on, yet the sound must go on.
    Clock::SetScale(0);
    source.Play();
    EXPECT_TRUE(source.IsPlaying());
    app.RunFor(1);
    EXPECT_TRUE(source.IsPlaying());
    app.SetPaused(true);
    app.SetPaused(false);
    app.Frame(3600);  // the first frame after an hour in the background
    EXPECT_TRUE(source.IsPlaying());
    // The hour adds only about 0.1 s to the 1 s already played. Some 0.8 s of the 1.9 s remain, so
    // one more second ends the clip.
    EXPECT_NEAR(source.Time(), 1.1, 0.05);
    app.RunFor(1);
    EXPECT_FALSE(source.IsPlaying());
}

TEST_F(SoundSourceTest, FallsSilentWithItsObject) {
    SceneObject& object = SceneObject::Make("Fireworks");
    auto& source = object.Add<SoundSource>();
    source.clip = "FIREWORKS";
    source.isLoop = true;
    source.Play();
    object.SetActive(false);
    EXPECT_FALSE(source.IsPlaying());
    source.Play();
    EXPECT_FALSE(source.IsPlaying());
    object.SetActive(true);
    source.Play();
    // Destroyed while its loop is playing; the frames after it must run without the source.
    SceneObject::Destroy(object);
    app.RunFor(0.1);
}
}  // namespace
