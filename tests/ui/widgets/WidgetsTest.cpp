/*
 * Drives the small UI widgets through simulated time: each test builds objects under the fixture's
 * canvas or from data templates, triggers a press, pop, pulse or drag, advances frames through
 * app, then checks scale, position or a record of callbacks. Results depend on how far the clock
 * has moved, so the order of clicks and runs is part of each case. Callbacks write into locals
 * captured by reference, where a string shows both order and count.
 */
#include "platform/frame/Clock.h"
#include "platform/scene/Resources.h"
#include "platform/ui/Button.h"
#include "platform/ui/CanvasGroup.h"
#include "tests/platform/ui/UiTest.h"
#include "ui/input/OverridableInputModule.h"
#include "ui/input/SimulateButtonPress.h"
#include "ui/input/SwipeManager.h"
#include "ui/widgets/ButtonPress.h"
#include "ui/widgets/ScalePopper.h"
#include "ui/widgets/ShineController.h"

namespace {
class WidgetsTest : public UiTest {
protected:
    // The folder has to be registered before Copy looks a template up by name.
    WidgetsTest() { Resources::AddFolder("tests/ui/widgets/data"); }
    SceneObject& Copy(const char* name) { return SceneObject::Copy(*Resources::Template(name), &canvas->Object()); }
};

TEST_F(WidgetsTest, OneSlowButtonAtATimeUnlessTimeStandsStill) {
    std::string acted;
    SceneObject &first = Copy("slow-button"), &second = Copy("slow-button");
    first.Get<ButtonPress>()->_action.Add(*canvas, [&] { acted += '1'; });
    second.Get<ButtonPress>()->_action.Add(*canvas, [&] { acted += '2'; });
    first.Get<Button>()->Click();
    app.RunFor(0.2);
    // This click comes 0.2 seconds into the first button's press and must leave no trace: the two
    // clicks on the second button yield a single '2' in the final "12".
    second.Get<Button>()->Click();
    EXPECT_EQ(acted, "");
    EXPECT_GT(first.LocalScale().x, 1);
    app.RunFor(0.4);
    second.Get<Button>()->Click();
    app.RunFor(0.6);
    EXPECT_EQ(acted, "12");
    EXPECT_EQ(first.Get<CanvasGroup>()->Alpha(), 1);

    // With time scaled to zero a timed press could not finish, so both actions are expected
    // immediately, with no frame between click and check.
    Clock::SetScale(0);
    app.Frame(0.02);
    first.Get<Button>()->Click();
    second.Get<Button>()->Click();
    EXPECT_EQ(acted, "1212");
}

TEST_F(WidgetsTest, APopEndsOnceWithEveryCurve) {
    // Relies on the curve values being contiguous from 0 with EaseInOutBounce last; a curve
    // numbered after it would go untested.
    for (int curve = 0; curve <= static_cast<int>(Easing::EaseType::EaseInOutBounce); ++curve) {
        SceneObject& object = SceneObject::Make("Coin");
        object.SetLocalScale(Vec3(3));
        int ends = 0;
        const auto easing = static_cast<Easing::EaseType>(curve);
        ScalePopper::Pop(object, 2, 0, 0.2f, easing, easing, {*canvas, [&] { ++ends; }});
        app.Frame(0.001);
        // The rise takes 0 seconds, so the first frame is already near the peak of 3 * 2 = 6; the
        // tolerance covers curves that have begun to fall.
        EXPECT_NEAR(object.LocalScale().x, 6, 0.4) << EnumText(easing);
        app.RunFor(0.4, 0.07);
        EXPECT_EQ(ends, 1) << EnumText(easing);
        EXPECT_EQ(object.LocalScale(), Vec3(3));
        EXPECT_FALSE(object.Get<ScalePopper>());
    }
}

TEST_F(WidgetsTest, PopsThatMeetEndAtTheFirstScale) {
    SceneObject& object = SceneObject::Make("Coin");
    object.SetLocalScale(Vec3(3));
    const auto pop = [&](Callback<> onEnd = {}) {
        ScalePopper::Pop(object, 2, 0.1f, 0.2f, Easing::EaseType::Linear, Easing::EaseType::Linear, std::move(onEnd));
    };
    pop({*canvas, [&] { pop(); }});
    app.RunFor(0.15);
    EXPECT_GT(object.LocalScale().x, 4);
    // Interrupts a pop on its way down, at about 6 - 3 * 0.05 / 0.2 = 5.25. Taking that as the
    // resting scale would leave the object too big, so the original 3 has to survive.
    pop();
    app.RunFor(1);
    EXPECT_EQ(object.LocalScale(), Vec3(3));
}

TEST_F(WidgetsTest, FilesStartPopsAndSwitchTheShine) {
    SceneObject& gift = Copy("gift");
    const UiRect& shine = UiRect::Of(*gift.Find("Shine"));
    gift.Get<Button>()->Click();
    app.Frame(0.02);
    EXPECT_GT(gift.LocalScale().x, 1);
    // Taken after the click, so an equal position half a second later means the shine is not
    // moving.
    const Vec2 place = shine.AnchoredPosition();
    app.RunFor(0.5);
    EXPECT_EQ(shine.AnchoredPosition(), place);
}

TEST_F(WidgetsTest, ASinglePulseOfShineStopsWhereItBegan) {
    auto& shine = Make<ShineController>("Shine", {0, 0, 10, 10});
    const UiRect& rect = UiRect::Of(shine.Object());
    app.RunFor(3, 0.02);
    EXPECT_NEAR(rect.AnchoredPosition().x, -600, 40);
    shine.SinglePulse();
    app.RunFor(4);
    EXPECT_EQ(rect.AnchoredPosition().x, -1000);
}

TEST_F(WidgetsTest, SwipesAreQuickAndLongEnough) {
    // Ties DateTime to the simulated clock, so a drag's duration follows its frame count.
    DateTime::UseClock([] { return DateTime::Of(2030, 1, 1) + TimeSpan::FromSeconds(Clock::RealTime()); });
    auto& swipes = canvas->Object().Add<SwipeManager>();
    std::string seen;
    swipes.OnSwipeLeft.Add(swipes, [&] { seen += 'L'; });
    swipes.OnSwipeRight.Add(swipes, [&] { seen += 'R'; });
    swipes.OnSwipeUp.Add(swipes, [&] { seen += 'U'; });
    swipes.OnSwipeDown.Add(swipes, [&] { seen += 'D'; });
    const struct {
        Vec2 way;
        int frames;
        const char* expected;
    } cases[] = {{{60, 0}, 9, "R"}, {{60, 0}, 19, ""}, {{50, 0}, 5, ""}, {{80, 70}, 4, "RD"}, {{-80, -70}, 4, "LU"}};
    for (const auto& [way, frames, expected] : cases) {
        seen.clear();
        Drag({500, 500}, Vec2(500, 500) + way, frames);
        EXPECT_EQ(seen, expected);
    }
}

TEST_F(WidgetsTest, AMadeUpTapPressesOnceAndLeavesRealOnesAlone) {
    auto& button = Make<Image>("Button", {100, 100, 200, 100}).Object().Add<Button>();
    int clicks = 0;
    button._onClick.Add(button, [&] { ++clicks; });
    SimulateButtonPress::SimulateButtonPressAttempt(button);
    EXPECT_EQ(log.Count(Log::Level::ERROR, "without OverridableInput"), 1);
    log.Clear();

    canvas->Object().Add<TovixEngine::OverridableInputModule>();
    app.Frame(0.02);
    SimulateButtonPress::SimulateButtonPressAttempt(button);
    app.RunFor(0.5);
    // A total of 1 also proves that the earlier attempt, which only logged an error, pressed
    // nothing.
    EXPECT_EQ(clicks, 1);
    Tap({150, 150});
    EXPECT_EQ(clicks, 2);
}
}  // namespace
