#include <gmock/gmock.h>

#include "platform/base/Log.h"
#include "platform/frame/App.h"
#include "platform/frame/Clock.h"
#include "platform/frame/Curve.h"
#include "platform/frame/Sequence.h"
#include "platform/frame/Tween.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/object/Registration.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {
class Lamp final : public Component {
public:
    std::vector<std::string> log;
    float brightness = 0;
    int writes = 0;

    Colour Tint() const { return _tint; }
    void SetTint(Colour tint) {
        _tint = tint;
        ++writes;
    }
    Callback<> Note(std::string text) {
        return {*this, [this, text] { log.push_back(text); }};
    }
    Routine Glow() {
        const Tween tween = Tween::To<&Lamp::brightness>(*this, 1, 0.5f);
        co_await tween;
        log.push_back("glowing");
    }
    void OnFieldsChanged() override { log.push_back("changed"); }

private:
    Colour _tint{0, 0, 0, 0};
    Vec2 _size{1, 1};
    FIELDS(Component, _size)
};
REGISTER(Lamp)

/// Says where its object is, as rectangles do.
class Frame final : public Component {
public:
    static constexpr bool IS_TRANSFORM = true;
    Vec2 corner{0};
};

class TweenTest : public testing::Test {
protected:
    App app;
    SceneObject& crate = SceneObject::Make("Crate");
    Lamp& lamp = SceneObject::Make("Lamp").Add<Lamp>();

    float X() const { return crate.Position().x; }
};
}  // namespace

TEST_F(TweenTest, RunsFromItsTurnToOneCompletionWhateverTheFrames) {
    for (const double frame : {1 / 60.0, 1 / 30.0, 0.1}) {
        lamp.log.clear();
        crate.SetPosition({1, 0, 0});
        Tween tween = Tween::Move(crate, {3, 0, 0}, 1).Eased(Ease::LINEAR).OnComplete(lamp.Note("there"));
        crate.SetPosition({2, 0, 0});  // before its turn
        crate.SetActive(false);
        EXPECT_TRUE(tween.IsRunning());
        app.RunFor(0.1, frame);
        EXPECT_NEAR(X(), 2.1, 1e-4);
        app.RunFor(0.8, frame);
        EXPECT_TRUE(lamp.log.empty());
        app.RunFor(0.1 + frame, frame);
        EXPECT_FALSE(tween.IsRunning());
        EXPECT_EQ(X(), 3);
        app.RunFor(1, frame);
        EXPECT_THAT(lamp.log, ElementsAre("there"));
    }
}

TEST_F(TweenTest, NeverCompletesInsideTheCallThatMadeIt) {
    Tween::Scale(crate, 0, 0).OnComplete(lamp.Note("gone"));
    Sequence().OnComplete(lamp.Note("empty"));
    EXPECT_TRUE(lamp.log.empty());
    app.Frame(0.02);
    EXPECT_THAT(lamp.log, ElementsAre("gone", "empty"));
    EXPECT_EQ(crate.LocalScale(), Vec3(0));
}

TEST_F(TweenTest, EndsSilentlyWithItsTarget) {
    SceneObject& other = SceneObject::Make("Other");
    Tween::Move(crate, {1, 0, 0}, 0.5f).OnComplete(lamp.Note("alone"));
    Sequence().Append(Tween::Move(crate, {1, 0, 0}, 0.5f)).Wait(0.1f).OnComplete(lamp.Note("in a row"));
    Sequence()
        .Append(Tween::Move(crate, {1, 0, 0}, 0.5f))
        .Join(Tween::Scale(other, 2, 0.5f))
        .OnComplete(lamp.Note("with another"));
    Tween::Scale(other, 2, 0.5f).OnComplete(SceneObject::Make("Guest").Add<Lamp>().Note("a guest"));
    app.Frame(0.02);
    SceneObject::Destroy(crate);
    SceneObject::Destroy(*ObjectRegistry::FindObject("Guest"));
    app.RunFor(1);
    EXPECT_THAT(lamp.log, ElementsAre("with another"));
    EXPECT_EQ(Tween::CountRunning(), 0);
}

TEST_F(TweenTest, TheNewestWritesAndTheOlderOneStillCompletes) {
    Tween::Move(crate, {10, 10, 0}, 1).Eased(Ease::LINEAR).OnComplete(lamp.Note("older"));
    app.RunFor(0.5);
    Tween::Move(crate, {-1, 0, 0}, 0.2f, Tween::Space::LOCAL).Only(Axis::X).OnComplete(lamp.Note("newer"));
    app.RunFor(0.3);
    EXPECT_EQ(X(), -1);
    EXPECT_GT(crate.Position().y, 7);  // left to the older one
    app.RunFor(0.5);
    EXPECT_EQ(crate.Position(), Vec3(-1, 10, 0));
    EXPECT_THAT(lamp.log, ElementsAre("newer", "older"));
}

TEST_F(TweenTest, SequencesKeepTheirTimesAndOrderInLongFrames) {
    for (const double frame : {0.01, 0.1}) {
        lamp.log.clear();
        crate.SetPosition({0, 0, 0});
        Tween sequence =
            Sequence()
                .Wait(0.05f)
                .Append(Tween::MoveBy(crate, {1, 0, 0}, 0.15f).OnComplete(lamp.Note("1")))
                .Join(Tween::Scale(crate, 2, 0.05f).OnComplete(lamp.Note("joined")))
                .Call(lamp.Note("call"))
                .Append(Tween::MoveBy(crate, {1, 0, 0}, 0.1f).OnComplete(lamp.Note("2")))
                .Insert(0.02f, Tween::To<&Lamp::brightness>(lamp, 1, 0.01f).OnComplete(lamp.Note("inserted")))
                .OnComplete(lamp.Note("all"));
        EXPECT_TRUE(app.RunUntil([&] { return !sequence.IsRunning(); }, 1, frame));
        EXPECT_NEAR(X(), 2, 1e-5);
        EXPECT_THAT(lamp.log, ElementsAre("inserted", "joined", "1", "call", "2", "all"));
    }
}

TEST_F(TweenTest, EndsByHandByTargetAndAllAtOnce) {
    const auto start = [&] {
        lamp.log.clear();
        crate.SetPosition({0, 0, 0});
        return Tween(Sequence()
                         .Append(Tween::Move(crate, {1, 0, 0}, 1))
                         .Call(lamp.Note("half"))
                         .Append(Tween::To<&Lamp::Tint, &Lamp::SetTint>(lamp, Colour{1, 0, 0}, 1))
                         .OnComplete(lamp.Note("end")));
    };
    start();
    app.RunFor(0.2);
    EXPECT_EQ(Tween::KillAllOf(lamp), 1);
    EXPECT_EQ(Tween::KillAllOf(crate), 0);
    app.RunFor(3);
    EXPECT_LT(X(), 1);
    EXPECT_TRUE(lamp.log.empty());

    start();
    EXPECT_EQ(Tween::FinishAllOf(crate), 1);
    EXPECT_EQ(X(), 1);
    EXPECT_EQ(lamp.Tint(), (Colour{1, 0, 0}));
    EXPECT_THAT(lamp.log, ElementsAre("half", "end"));

    Frame& frame = crate.Add<Frame>();
    Tween::To<&Frame::corner>(frame, Vec2(1, 1), 1);
    Tween::Scale(crate, 2, 1);
    EXPECT_EQ(Tween::KillAllOf(frame), 2);

    start().FinishSilently();
    EXPECT_EQ(X(), 1);
    EXPECT_TRUE(lamp.log.empty());

    start().OnKill(lamp.Note("killed"));
    Tween::Scale(crate, 2, 0.4f).Repeat(Tween::FOREVER, Tween::Loop::BACK_AND_FORTH);
    const Tween screen = Tween::To<&Lamp::brightness>(lamp, 1, 1).IgnoreKillAll();
    EXPECT_EQ(Tween::KillAll(), 2);
    EXPECT_THAT(lamp.log, ElementsAre("killed"));
    app.RunFor(0.5);
    EXPECT_TRUE(screen.IsRunning());
}

TEST_F(TweenTest, ACallMayEndItsOwnSequence) {
    enum class How { KILL, FINISH, SILENTLY, DESTROY };
    const std::pair<How, std::vector<std::string>> cases[] = {
        {How::KILL, {"before", "after"}},
        {How::FINISH, {"before", "later", "end", "after"}},
        {How::SILENTLY, {"before", "after"}},
        {How::DESTROY, {"before", "after", "later", "end"}},  // what goes is there until the end of the frame
    };
    for (const auto& [how, expected] : cases) {
        lamp.log.clear();
        SceneObject& label = SceneObject::Make("Label");
        Sequence sequence;
        sequence.Append(Tween::Move(label, {1, 0, 0}, 0.01f))
            .Call(lamp,
                  [&, how = how] {
                      lamp.log.push_back("before");
                      if (how == How::KILL) Tween::KillAllOf(label);
                      if (how == How::FINISH) Tween::FinishAllOf(label);
                      if (how == How::SILENTLY) Tween::FinishAllSilentlyOf(label);
                      if (how == How::DESTROY) SceneObject::Destroy(label);
                      lamp.log.push_back("after");
                  })
            .Call(lamp.Note("later"))
            .OnComplete(lamp.Note("end"));
        app.RunFor(0.5);
        EXPECT_EQ(lamp.log, expected) << static_cast<int>(how);
    }
}

TEST_F(TweenTest, RepeatsFromTheStartOrThereAndBack) {
    Tween pulse = Tween::Scale(crate, 2, 0.4f).Eased(Ease::LINEAR).Repeat(Tween::FOREVER, Tween::Loop::BACK_AND_FORTH);
    app.RunFor(0.5 + 0.8 * 100);
    EXPECT_NEAR(crate.LocalScale().x, 1.75, 0.01);
    pulse.Finish();
    EXPECT_FALSE(pulse.IsRunning());

    pulse = Sequence().Wait(0.1f).Append(
        Tween::To<&Lamp::brightness>(lamp, 1, 0.1f).Repeat(Tween::FOREVER, Tween::Loop::BACK_AND_FORTH));
    app.RunFor(0.2);
    EXPECT_EQ(lamp.brightness, 1);
    pulse.Kill();

    Sequence()
        .Append(Tween::MoveBy(crate, {1, 0, 0}, 0.1f))
        .Call(lamp.Note("knock"))
        .Wait(0.1f)
        .Repeat(3)
        .OnComplete(lamp.Note("open"));
    app.RunFor(2, 0.07);
    EXPECT_THAT(lamp.log, ElementsAre("knock", "knock", "knock", "open"));
    EXPECT_EQ(X(), 1);
}

TEST_F(TweenTest, JumpsTurnsPunchesAndShakesEndWhereTheyShould) {
    crate.SetEuler({0, 350, 0});
    const Quat before = crate.Rotation();
    float highest = 0, shaken = 0, farthest = 0, widest = 0;
    const auto run = [&] {
        for (int i = 0; i < 70; ++i) {
            app.Frame(1 / 60.0);
            highest = std::max(highest, crate.Position().y);
            shaken = std::max(shaken, glm::distance(crate.Position(), Vec3(4, 0, 2)));
            farthest = std::max(farthest, AngleBetween(crate.Rotation(), before));
            widest = std::max(widest, crate.LocalScale().x);
        }
    };
    Tween::Jump(crate, {4, 0, 2}, 1.5f, 2, 1).Eased(Ease::LINEAR);
    Tween::RotateBy(crate, {0, 360, 0}, 1);
    run();
    EXPECT_EQ(crate.Position(), Vec3(4, 0, 2));
    EXPECT_NEAR(highest, 1.5, 0.01);
    EXPECT_GT(farthest, 170);
    EXPECT_NEAR(AngleBetween(crate.Rotation(), before), 0, 0.1);

    farthest = 0;
    Tween::Rotate(crate, Vec3(0, 10, 0), 1);
    run();
    EXPECT_NEAR(farthest, 20, 0.1);  // the short way

    crate.SetRotation(before);
    shaken = farthest = 0;
    Tween::PunchRotation(crate, {0, 25, 0}, 1);
    Tween::PunchScale(crate, Vec3(1.1f), 0.25f);
    Tween::ShakePosition(crate, 0.5f, 1);
    run();
    EXPECT_TRUE(farthest > 15 && farthest < 26) << farthest;
    EXPECT_GT(widest, 1.5);
    EXPECT_TRUE(shaken > 0.3 && shaken < 0.5) << shaken;  // in whichever direction chance has it
    EXPECT_TRUE(IsSamePoint(crate.Position(), {4, 0, 2}));
    EXPECT_TRUE(IsSamePoint(crate.LocalScale(), Vec3(1)));
    EXPECT_NEAR(AngleBetween(crate.Rotation(), before), 0, 0.1);
}

TEST_F(TweenTest, MovesValuesOfComponents) {
    Tween::To<&Lamp::Tint, &Lamp::SetTint>(lamp, Colour{1, 1, 1, 0.5f}, 0.2f).Only(Axis::ALPHA);
    Tween::ToField(lamp, "_size", Vec2(3, 5), 0.2f);
    app.RunFor(0.1);
    EXPECT_GT(lamp.Tint().a, 0.25);
    app.RunFor(0.2);
    EXPECT_EQ(lamp.Tint(), (Colour{0, 0, 0, 0.5f}));
    EXPECT_EQ(ClassInfo::Of(lamp)->Field("_size")->type->Text(ClassInfo::Of(lamp)->Field("_size")->address(&lamp)),
              "3, 5");
    EXPECT_THAT(lamp.log, testing::Contains("changed"));

    const LogCapture log;
    EXPECT_FALSE(Tween::ToField(lamp, "_size", 3.0f, 1).IsRunning());
    EXPECT_EQ(log.Lines().size(), 1u);
}

TEST_F(TweenTest, GameTimeStopsItUnlessToldOtherwise) {
    Clock::SetScale(0);
    Tween::To<&Lamp::brightness>(lamp, 1, 0.2f).OnComplete(lamp.Note("scaled"));
    Tween::Scale(crate, 2, 0.2f).Unscaled().OnComplete(lamp.Note("unscaled"));
    app.RunFor(1);
    EXPECT_THAT(lamp.log, ElementsAre("unscaled"));
}

TEST_F(TweenTest, RoutinesWaitForItsEnd) {
    lamp.StartRoutine(lamp.Glow());
    app.RunFor(0.4);
    EXPECT_TRUE(lamp.log.empty());
    app.RunFor(0.2);
    EXPECT_THAT(lamp.log, ElementsAre("glowing"));
}

TEST(CurveTest, GoesThroughItsKeysWithoutRunningPastThem) {
    const Curve curve{{{0, 0}, {0.5f, 1}, {1, 1}, {2, 0, Ease::IN}}};
    const std::pair<float, float> values[] = {{-1, 0}, {0, 0}, {0.5f, 1}, {0.7f, 1}, {1.5f, 0.75f}, {3, 0}};
    for (const auto& [time, value] : values) EXPECT_NEAR(curve.At(time), value, 1e-5) << time;
    for (float time = 0; time < 0.5f; time += 0.01f) EXPECT_LE(curve.At(time), curve.At(time + 0.01f));
    EXPECT_EQ((Curve{{{0, 2}, {2, 4}}}.At(0.5f)), 2.5f);
    EXPECT_EQ(Curve().At(1), 0);
}

TEST_F(TweenTest, LooksAtAPointFromWhereItStandsWhenItsTurnComes) {
    Sequence().Append(Tween::Move(crate, {5, 0, 0}, 0.2f)).Append(Tween::LookAt(crate, {5, 0, -3}, 0.2f));
    app.RunFor(0.5);
    EXPECT_LT(glm::distance(crate.Forward(), -FORWARD), 1e-3f);
    Tween::LookAt(crate, crate.Position(), 0.1f);
    app.RunFor(0.2);
    EXPECT_LT(glm::distance(crate.Forward(), -FORWARD), 1e-3f) << "its own place gives no direction";
}

TEST_F(TweenTest, ASequenceThatIsFinishedMayBeKilledByItsOwnCall) {
    const auto token = std::make_shared<int>();
    long heldInside = 0;
    Sequence sequence;
    sequence.Append(Tween::Move(crate, {1, 0, 0}, 1))
        .Call({lamp,
               [&] {
                   Tween::KillAllOf(crate);
                   heldInside = token.use_count();
               }})
        .Call(lamp.Note("too late"));
    sequence.OnComplete(lamp, [token] {});
    sequence.Finish();
    EXPECT_EQ(heldInside, 2) << "the sequence was freed while it ran";
    EXPECT_THAT(lamp.log, ElementsAre());
    app.Frame(0.02);
    EXPECT_EQ(token.use_count(), 1);
}
