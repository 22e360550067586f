/*
 * Moves clips and state machines on frame by frame through App and checks what they did to a small
 * scene, a door with a board and a ribbon under it. Sign notes the events that reach it and counts
 * the changes to its fields, so that a test can tell once from twice. The first tests use
 * ClipPlayer alone, later ones an Animator with a machine loaded by name, and the last ones a
 * FigureAnimator, whose hands and head are placed from a callback. Some tests repeat themselves
 * with coarse and fine frames, as the result must not depend on them.
 */
#include <gmock/gmock.h>

#include "platform/animation/ClipPlayer.h"
#include "platform/animation/FigureAnimator.h"
#include "platform/base/Log.h"
#include "platform/frame/App.h"
#include "platform/frame/Clock.h"
#include "platform/object/Registration.h"
#include "platform/scene/Resources.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {
// Stands in for a component of the game: clips reach its fields and its handlers through the names
// listed at its end.
class Sign final : public Component {
public:
    std::vector<std::string> log;
    int changes = 0;
    /// What an event does besides being noted.
    std::function<void()> answer = [] {};

    void OnEvent() {
        // Noted before the answer, which may start another clip or switch the object off.
        log.push_back("event");
        answer();
    }
    void OnOpen() { log.push_back("open"); }
    // Called when a clip has written to the fields; the count shows whether a finished clip still
    // writes.
    void OnFieldsChanged() override { ++changes; }

    Colour _colour{0, 0.5f, 1, 1};
    int _number = 0;

    FIELDS(Component, _colour, _number)
    HANDLERS(OnEvent, OnOpen)
};
REGISTER(Sign)

class Farewell final : public StateBehaviour {
    // Filled from the data of the machine, so a state can log its own word when it is left. The
    // object of the animator needs a Sign.
    std::string _word;
    void OnStateExit(Animator& animator) override { animator.Get<Sign>()->log.push_back(_word); }
    FIELDS(StateBehaviour, _word)
};
REGISTER(Farewell)

class AnimationTest : public testing::Test {
protected:
    AnimationTest() { Resources::AddFolder("tests/platform/animation/data"); }

    App app;
    SceneObject& door = SceneObject::Make("Door");
    Sign& sign = door.Add<Sign>();
    SceneObject& board = SceneObject::Make("Board", &door);
    Sign& boardSign = board.Add<Sign>();
    SceneObject& ribbon = SceneObject::Make("Ribbon", &door);
    ClipPlayer& player = door.Add<ClipPlayer>();
};
}  // namespace

TEST_F(AnimationTest, AClipMovesWhatItNamesAndCallsItsEventsOnce) {
    // The rounds share one scene, so each has to leave it as it was found.
    for (const double frame : {0.01, 0.05, 0.1}) {
        sign.log.clear();
        boardSign.log.clear();
        const LogCapture log;
        player.Play("Open");
        EXPECT_TRUE(player.IsPlaying());
        EXPECT_EQ(board.LocalScale(), Vec3(0.5f));  // at once, before anything is drawn
        EXPECT_TRUE(ribbon.IsActive());
        // The clip names something that this scene lacks. The complaint is demanded of the first
        // Play; the later rounds are not held to it.
        if (frame == 0.01) {
            EXPECT_EQ(log.Count(Log::Level::ERROR, "Ghost"), 1);
        }
        // After 0.3 seconds the clip still runs and after 0.4 it is over. Both are whole numbers
        // of frames at all three lengths: 30, 6 and 3 frames for the first.
        app.RunFor(0.3, frame);
        EXPECT_TRUE(player.IsPlaying("Open"));
        EXPECT_GT(door.LocalPosition().y, -1);
        app.RunFor(0.1, frame);
        EXPECT_FALSE(player.IsPlaying());
        // Compared exactly: the last keys have to be applied in full even when the end falls
        // inside a frame.
        EXPECT_EQ(board.LocalScale(), Vec3(1));
        EXPECT_EQ(door.LocalPosition(), Vec3(0));
        EXPECT_EQ(boardSign._colour, (Colour{0, 0.5f, 1, 1}));
        EXPECT_EQ(boardSign._number, 7);
        EXPECT_FALSE(ribbon.IsActive());
        const int changes = boardSign.changes;
        app.RunFor(1, frame);
        EXPECT_THAT(sign.log, ElementsAre("event"));
        EXPECT_THAT(boardSign.log, ElementsAre("open"));
        EXPECT_EQ(boardSign.changes, changes);
        // The clip ended with the ribbon off; the next round starts with it on, as the first did.
        ribbon.SetActive(true);
    }
}

TEST_F(AnimationTest, PlaysOnlyWhatThereIsAndWhileItIsOn) {
    const LogCapture log;
    player.Play("Nothing");
    EXPECT_FALSE(player.IsPlaying());
    EXPECT_EQ(log.Count(Log::Level::ERROR, "Nothing"), 1);
    player.Play("clips/TilePop");  // a clip may be named with its folder
    EXPECT_TRUE(player.IsPlaying("clips/TilePop"));

    player.Play("Open");
    app.RunFor(0.2);
    door.SetActive(false);
    EXPECT_FALSE(player.IsPlaying());
    // On an object that is off, Play does nothing, and switching the object on later neither
    // starts nor resumes a clip. The "open" event, due after the 0.2 seconds that were played,
    // therefore never comes.
    player.Play("Open");
    EXPECT_FALSE(player.IsPlaying());
    door.SetActive(true);
    app.RunFor(1);
    EXPECT_THAT(boardSign.log, IsEmpty());
}

TEST_F(AnimationTest, LoopsRewindsAndKeepsItsSpeed) {
    player.SetSpeed("Spin", 2);
    player.Play("Spin");
    // The clip lasts 0.25 seconds and runs at double speed, so a turn takes 0.125 seconds. The
    // speed is set before Play and has to outlast it.
    app.RunFor(1, 0.05);  // eight turns
    EXPECT_EQ(sign.log.size(), 8u);
    app.RunFor(0.04, 0.04);
    // 0.04 seconds at double speed are 0.08 of the 0.25 seconds, and 0.32 of a full turn is 115.2
    // degrees.
    EXPECT_NEAR(door.LocalEuler().y, 115.2, 0.1);
    player.Rewind();
    // No frame has passed: Rewind shows the beginning at once.
    EXPECT_NEAR(AngleBetween(door.LocalRotation(), NO_TURN), 0, 0.1);
    player.Stop();
    app.RunFor(1);
    EXPECT_EQ(sign.log.size(), 8u);
    // The length is that of the clip itself, whatever its speed.
    EXPECT_EQ(player.Length("Spin"), 0.25f);
}

TEST_F(AnimationTest, AnEventMayStartAnotherClipOrSwitchTheObjectOff) {
    const LogCapture quiet;
    // The player is in the middle of a clip when its event replaces that clip. One entry in the
    // log comes from Open and one from Spin, whose event switches the door off before a second
    // turn.
    sign.answer = [&] { player.Play("Spin"); };
    player.Play("Open");
    app.RunFor(0.05, 0.05);
    EXPECT_TRUE(player.IsPlaying("Spin"));
    sign.answer = [&] { door.SetActive(false); };
    app.RunFor(1);
    EXPECT_FALSE(player.IsPlaying());
    EXPECT_THAT(sign.log, ElementsAre("event", "event"));
}

TEST_F(AnimationTest, AnimatorReportsEachEndOnceWhateverTheFrames) {
    for (const double frame : {0.01, 0.1}) {
        const LogCapture quiet;
        // A fresh copy for each frame length, with its own Sign and its own board, so no state is
        // carried over.
        SceneObject& object = SceneObject::Copy(door);
        Sign& own = *object.Get<Sign>();
        auto& animator = object.Add<Animator>();
        animator.SetMachine(Resources::Asset<StateMachine>("Screen"));
        animator.SetBool("SHOW", true);
        // Still on the way in, whose event has come once. In the two seconds that follow the way
        // in ends, and leaving it logs "left" a single time.
        app.RunFor(0.35, frame);
        EXPECT_EQ(animator.StateId(), Animator::Id("in"));
        EXPECT_THAT(own.log, ElementsAre("event"));
        app.RunFor(2, frame);
        EXPECT_EQ(animator.StateId(), Animator::Id("shown"));
        EXPECT_THAT(own.log, ElementsAre("event", "left"));
        EXPECT_EQ(object.Find("Board")->LocalScale(), Vec3(1));

        animator.SetBool("SHOW", false);  // the way out has no clip
        // A state without a clip has to end by itself and still report that it was left, hence the
        // second "left".
        app.RunFor(2, frame);
        EXPECT_EQ(animator.StateId(), Animator::Id("hidden"));
        EXPECT_THAT(own.log, ElementsAre("event", "left", "left"));
        SceneObject::Destroy(object);
    }
}

TEST_F(AnimationTest, AnimatorStartsAfreshWithItsObjectUnlessItKeepsItsState) {
    const LogCapture quiet;
    for (const bool keeps : {false, true}) {
        SceneObject& object = SceneObject::Make("Screen");
        Sign& own = object.Add<Sign>();
        auto& animator = object.Add<Animator>();
        // The flag is set through the field table of the class, as loading would do it, and before
        // the machine is given.
        const FieldInfo* field = ClassInfo::Of(animator)->Field("_keepsState");
        *static_cast<bool*>(field->address(&animator)) = keeps;
        animator.SetMachine(Resources::Asset<StateMachine>("Screen"));
        animator.SetBool("SHOW", true);
        app.RunFor(0.2);
        object.SetActive(false);
        animator.SetTrigger("TAP");
        app.RunFor(0.2);
        object.SetActive(true);
        // Switching on does not repeat the event of the way in within the same call.
        EXPECT_THAT(own.log, ElementsAre("event"));
        // SHOW survives the switch only if the state is kept; otherwise the parameters are back at
        // their defaults, and the machine ends in "hidden".
        EXPECT_EQ(animator.GetBool("SHOW"), keeps);
        app.RunFor(1);
        EXPECT_EQ(animator.StateId(), Animator::Id(keeps ? "shown" : "hidden"));

        object.SetActive(false);
        object.SetActive(true);
        animator.SetTrigger("TAP");  // in the very call that switched it on
        app.Frame(0.02);
        // A fresh start must not wipe out a trigger that was set after it, even if no frame lay
        // between.
        EXPECT_EQ(animator.StateId(), Animator::Id("tapped"));
        app.RunFor(1);
        EXPECT_EQ(animator.StateId(), Animator::Id(keeps ? "shown" : "hidden"));
        SceneObject::Destroy(object);
    }
}

TEST_F(AnimationTest, ConditionsAreReadOrRefused) {
    // Conditions refer to no objects, so the reader can ignore all it is asked. A bad condition
    // has to show itself by an exception.
    struct NoReferences final : FieldReader {
        void Want(WantedReference) override {}
        void Want(std::string, BoundHandler&) override {}
        void Problem(std::string_view) override {}
    } reader;
    const auto read = [&](const char* text) {
        Condition condition;
        ValueTypeOf<Condition>().Read(&condition, Json(std::string(text)), reader);
        return condition;
    };
    EXPECT_TRUE(read("").terms.empty());
    const Condition condition = read("Speed > 0.1 and not Sits and Index = 3");
    ASSERT_EQ(condition.terms.size(), 3u);
    // The comparison is strict: 0.1 itself does not pass "> 0.1". A bare name with "not" holds at
    // zero.
    EXPECT_TRUE(condition.terms[0].Holds(0.2f) && !condition.terms[0].Holds(0.1f));
    EXPECT_TRUE(condition.terms[1].Holds(0) && !condition.terms[1].Holds(1));
    EXPECT_TRUE(condition.terms[2].Holds(3) && !condition.terms[2].Holds(2));
    // "not" goes with a bare name and not with a comparison, ">=" is unknown, the right side has
    // to be a number, and each "and" needs a term on both sides.
    for (const char* text : {"and", "A and", "A B", "not", "not A > 2", "A >", "A > much", "A >= 2", "A and and B"}) {
        EXPECT_THROW(read(text), std::runtime_error) << text;
    }
}

TEST_F(AnimationTest, PeopleLookLikeWhatTheyDo) {
    const LogCapture log;
    SceneObject& person = SceneObject::Make("Guest");
    SceneObject::Make("Skin", &person).Add<FigureRenderer>();
    auto& animator = person.Add<FigureAnimator>();
    animator.SetMachine(Resources::Asset<StateMachine>("people/customer"));
    const int head = FigureRenderer::People().Find("head");

    struct Step {
        const char* parameter;
        float value;
        const char* state;
    };
    // The steps build on one another, as a parameter keeps its value: the guest sits again after
    // eating because IsSitting_b is still 1, and stands up in the end although
    // SittingIdleAngerIndex is still 1.
    const Step steps[] = {{"IdleIndex", 4, "wait"},   {"Speed_f", 5, "walk"},     {"Speed_f", 0, "wait"},
                          {"IsSitting_b", 1, "sit"},  {"IsEating_b", 1, "eat"},   {"IsEating_b", 0, "sit"},
                          {"IsPaying_b", 1, "pay"},   {"IsPaying_b", 0, "sit"},   {"SittingIdleAngerIndex", 1, "sulk"},
                          {"IsSitting_b", 0, "wait"}, {"IsAngry_b", 1, "grumble"}};
    FigurePose last = animator.Pose();
    float widest = 0;
    for (const Step& step : steps) {
        // Numbers and flags alike are set as floats here; 1 stands for true.
        animator.SetFloat(step.parameter, step.value);
        for (int i = 0; i < 30; ++i) {
            app.Frame(1 / 60.0);
            // The very first frame is left out: the pose before it was taken before the machine
            // had moved.
            if (&step != steps || i > 0)
                widest = std::max(widest, AngleBetween(last.turns[static_cast<std::size_t>(head)],
                                                       animator.Pose().turns[static_cast<std::size_t>(head)]));
            last = animator.Pose();
        }
        EXPECT_EQ(animator.StateId(), Animator::Id(step.state)) << step.parameter << " " << step.value;
    }
    // In degrees from one frame to the next, so a blend passes and a sudden change of pose does
    // not.
    EXPECT_LT(widest, 10) << "no look jumps to another";

    animator.SetTrigger("Jump_t");
    app.Frame(0.02);
    // Walking is asked for during the jump, but the cheer plays on: half a second later it is
    // still there, and after another half the walk has begun.
    animator.SetFloat("Speed_f", 3);
    app.RunFor(0.5);
    EXPECT_EQ(animator.StateId(), Animator::Id("cheer"));
    app.RunFor(0.5);
    EXPECT_EQ(animator.StateId(), Animator::Id("walk"));

    animator.SetBool("IsSitting_b", true);
    app.RunFor(0.5);
    EXPECT_LT(animator.Pose().shift.y, -0.25f);
    person.SetActive(false);
    person.SetActive(true);
    // The parameters went with the old life, so the speed is set again.
    animator.SetFloat("Speed_f", 3);
    app.Frame(0.02);
    EXPECT_GE(animator.Pose().shift.y, 0) << "a new life does not rise from the old chair";
    EXPECT_EQ(log.Problems(), "");
}

TEST_F(AnimationTest, HandsHoldWhatTheyAreGiven) {
    // Asks for the hold anew in each call. The tray is given in the person's own space, so it goes
    // along when the person moves or turns.
    struct Waiter final : Component {
        float weight = 0;
        Vec3 tray{0.2f, 0.8f, 0.6f};
        void Place() {
            const Ref<FigureAnimator> animator = Get<FigureAnimator>();
            animator->HoldAt(FigureAnimator::Hand::LEFT, Object().ToWorld(tray), weight);
        }
    };
    SceneObject& person = SceneObject::Make("Waiter");
    // Turned and away from the origin, so that a mix-up of local and world space would show.
    person.SetEuler({0, 120, 0});
    person.SetPosition({5, 0, 3});
    auto& figure = person.Add<FigureRenderer>();
    auto& animator = person.Add<FigureAnimator>();
    animator.SetMachine(Resources::Asset<StateMachine>("people/worker"));
    auto& waiter = person.Add<Waiter>();
    animator._OnPlaceHands.Add<&Waiter::Place>(waiter);
    animator.SetFloat("Speed_f", 3);
    app.RunFor(1);
    EXPECT_EQ(animator.StateId(), Animator::Id("walk"));

    waiter.weight = 1;
    app.RunFor(1);
    // No parameter asked for this state: the weight of the hold alone brings it about.
    EXPECT_EQ(animator.StateId(), Animator::Id("carry"));
    // Column 3 of a joint's matrix is its place.
    const Vec3 shoulder = figure.JointPlace("armL")[3], hand = figure.HandPlace(FigureRenderer::Hand::LEFT)[3];
    const Vec3 wanted = Normalised(person.ToWorld(waiter.tray) - shoulder);
    // Compares directions and not places, since the arm may be too short to reach the tray. The
    // limit allows a little under one degree.
    EXPECT_GT(glm::dot(Normalised(hand - shoulder), wanted), 0.9999f);
}

TEST_F(AnimationTest, ShippedMovementsLoadWithoutAProblem) {
    const LogCapture log;
    // An asset reports its problems when it is loaded, so each movement is loaded once by its
    // name.
    for (const std::string& name : Resources::Names(Resources::Kind::ASSET)) {
        if (name.starts_with("people/") || name.starts_with("clips/")) {
            EXPECT_TRUE(Resources::AnyAsset(name)) << name;
        }
    }
    EXPECT_EQ(log.Problems(), "");
}

TEST_F(AnimationTest, TheHeadTurnsAsFarAsTheWeightAndTheNeckAllow) {
    SceneObject& person = SceneObject::Make("Waiter");
    auto& figure = person.Add<FigureRenderer>();
    auto& animator = person.Add<FigureAnimator>();
    animator.SetMachine(Resources::Asset<StateMachine>("people/worker"));
    Vec3 point;
    float weight = 0;
    // Captures by reference: changing the point or the weight is enough to steer the next frame.
    animator._OnPlaceHands.Add(person, [&] { animator.LookAt(point, weight); });
    const auto degreesTowards = [&](Vec3 wanted, float wantedWeight) {
        point = wanted;
        weight = wantedWeight;
        // So short that the worker's own movement hardly counts; the head has to arrive within
        // this one frame.
        app.Frame(0.001);
        const Vec3 face = figure.JointPlace("head")[2];
        // Column 2 is the way the face looks. The angle is 0 straight ahead and grows towards x.
        return glm::degrees(std::atan2(face.x, face.z));
    };
    EXPECT_NEAR(degreesTowards({9, 1, 9}, 1), 45, 3);
    EXPECT_NEAR(degreesTowards({9, 1, 9}, 0.5f), 22, 6);
    // The point lies at about -174 degrees, almost behind. The neck stops at -70, on the nearer
    // side.
    EXPECT_NEAR(degreesTowards({-1, 1, -9}, 1), -70, 3);
}
