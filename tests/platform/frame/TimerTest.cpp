#include "platform/frame/Timer.h"

#include <gtest/gtest.h>

#include "platform/frame/App.h"
#include "platform/object/SceneObject.h"

TEST(TimerTest, KeepsItsBeatUntilItIsStoppedOrItsOwnerGoes) {
    App app;
    SceneObject& street = SceneObject::Make("street");
    int calls = 0, others = 0;
    const Timer timer = Timer::Every(0.75, {street, [&] { ++calls; }});
    Timer other = Timer::Every(1, {street, [&] { ++others; }}, 2.5);
    EXPECT_EQ(calls, 0);
    app.Frame(0.04);
    EXPECT_EQ(calls, 1);
    EXPECT_EQ(others, 0);

    street.SetActive(false);
    app.RunFor(30, 0.04);  // no whole number of these frames makes 0.75 s
    EXPECT_EQ(calls, 41);
    EXPECT_EQ(others, 28);

    other.Stop();
    SceneObject::Destroy(street);
    app.RunFor(2);
    EXPECT_EQ(calls + others, 69);
    EXPECT_FALSE(timer.IsRunning());
}
