/*
 * Drives coroutine routines, the clock and modal covers frame by frame through App and compares
 * the order of what they log. Components offer coroutines whose steps add lines to a log; a test
 * starts them, advances the app by frames of chosen length and checks the lines. Cups held in
 * coroutine frames show whether those frames are destroyed exactly once. The App is made before
 * the scene objects, and RoutineTest ends it before it counts the cups.
 */
#include <gmock/gmock.h>

#include "platform/base/Log.h"
#include "platform/frame/App.h"
#include "platform/frame/Clock.h"
#include "platform/frame/Routine.h"
#include "platform/object/SceneObject.h"

using testing::ElementsAre;

namespace {
/// Counts what is alive, to notice what is destroyed twice or never.
struct Cup {
    static inline int alive = 0;
    Cup() { ++alive; }
    Cup(const Cup&) { ++alive; }
    ~Cup() { --alive; }
};

class Barista final : public Component {
public:
    std::vector<std::string> log;
    bool isBoiling = false;

    // Both parameters are taken by value because the coroutine frame keeps its own copies, which
    // live on through the waits after the caller's temporaries are gone.
    Routine Brew(std::string name, Cup) {
        log.push_back(name + " 1");
        co_await NextFrame();
        log.push_back(name + " 2");
        co_await WaitSeconds(0.25);
        log.push_back(name + " 3");
    }
    Routine Serve() {
        const Cup cup;
        co_await Brew("inner", cup);
        log.push_back("served");
        co_await WaitUntil([this] { return isBoiling; });
        log.push_back("boiled");
    }
    Routine Spill() {
        co_await NextFrame();
        throw std::runtime_error("spilt");
    }
    Routine Clumsy() {
        try {
            co_await Spill();
        } catch (const std::exception&) {
            log.push_back("wiped up");
        }
        co_await Spill();
    }
    Routine Quit() {
        const Cup cup;
        co_await NextFrame();
        // Neither destroying nor switching off the owner cuts the running step short: it goes on
        // to its next wait, and the line after that is not reached.
        SceneObject::Destroy(Object());
        Object().SetActive(false);
        log.push_back("still here");
        co_await NextFrame();
        log.push_back("never");
    }
    Routine AwaitOther(Routine other) {
        co_await other;
        log.push_back("other is over");
    }
    Routine Look(std::vector<std::string>& notes, std::string name) {
        co_await WaitUntil([] { return true; });
        notes.push_back(name);
        co_await WaitWhile([] { return false; });
        notes.push_back(name + " again");
    }
    Routine Frames() {
        for (;;) {
            log.push_back(std::to_string(Clock::Frame()));
            co_await EndOfFrame();
            log.push_back("end");
            co_await NextFrame();
        }
    }
};

class RoutineTest : public testing::Test {
protected:
    // This body runs before the members are destroyed, so TearDown has to end the app first;
    // otherwise frames it still holds would be counted as alive.
    ~RoutineTest() override { EXPECT_EQ(Cup::alive, 0); }
    struct Closer {  // ends the app before the cups are counted
        std::unique_ptr<App> app = std::make_unique<App>();
    } closer;
    App& app = *closer.app;
    Barista& barista = SceneObject::Make("bar").Add<Barista>();
    void TearDown() override { closer.app.reset(); }
    std::vector<std::string> Take() { return std::exchange(barista.log, {}); }
};

TEST_F(RoutineTest, RunsToItsFirstWaitAndGoesOnInTheNextFrame) {
    barista.StartRoutine(barista.Brew("a", {}));
    barista.StartRoutine(barista.Brew("b", {}));
    EXPECT_THAT(Take(), ElementsAre("a 1", "b 1"));
    app.Frame(0.1);
    EXPECT_THAT(Take(), ElementsAre("a 2", "b 2"));
    app.Frame(0.1);
    // The wait of 0.25 begins in the first frame; two more bring 0.2, the third 0.3 and with it
    // the last line.
    app.Frame(0.1);
    EXPECT_THAT(Take(), ElementsAre());
    app.Frame(0.1);
    EXPECT_THAT(Take(), ElementsAre("a 3", "b 3"));
}

TEST_F(RoutineTest, GoOnInTheOrderOfTheirStartWhateverTheirOwner) {
    Barista& other = SceneObject::Make("till").Add<Barista>();
    std::vector<std::string> notes;
    barista.StartRoutine(barista.Look(notes, "first"));
    other.StartRoutine(other.Look(notes, "second"));
    barista.StartRoutine(barista.Look(notes, "third"));
    // Even a condition that is already true is first tried in the next frame, so nothing is noted
    // yet.
    EXPECT_THAT(notes, ElementsAre());
    app.Frame(0.1);
    EXPECT_THAT(notes, ElementsAre("first", "second", "third"));
    SceneObject::Destroy(other);
    app.Frame(0.1);
    EXPECT_THAT(notes, ElementsAre("first", "second", "third", "first again", "third again"));
}

TEST_F(RoutineTest, AwaitsAnotherToItsEnd) {
    barista.StartRoutine(barista.Serve());
    EXPECT_THAT(Take(), ElementsAre("inner 1"));
    app.RunFor(1, 0.1);
    EXPECT_THAT(Take(), ElementsAre("inner 2", "inner 3", "served"));
    barista.isBoiling = true;
    app.Frame(0.1);
    EXPECT_THAT(Take(), ElementsAre("boiled"));
}

TEST_F(RoutineTest, ErrorsReachWhoWaitsAndAreLoggedOnce) {
    LogCapture log;
    barista.StartRoutine(barista.Clumsy());
    app.RunFor(1, 0.1);
    EXPECT_THAT(Take(), ElementsAre("wiped up"));
    EXPECT_EQ(log.Problems(), "spilt (a routine of bar/Barista)\n");
}

TEST_F(RoutineTest, MayEndItsOwnOwner) {
    const Routine routine = barista.StartRoutine(barista.Quit());
    const Ref<Barista> ref = barista;
    app.Frame(0.1);
    EXPECT_FALSE(ref);
    app.Frame(0.1);
    EXPECT_FALSE(routine.IsRunning());
}

TEST_F(RoutineTest, StopsWithItsParentAndGoesOnWhereItWas) {
    const Routine other = barista.StartRoutine(barista.Brew("other", {}));
    const Routine parent = barista.StartRoutine(barista.AwaitOther(other));
    parent.Stop();
    EXPECT_FALSE(other.IsRunning());
    app.RunFor(1, 0.1);
    EXPECT_THAT(Take(), ElementsAre("other 1"));
    // Stopping the parent also stopped the routine it waits for, but the held handles keep both
    // frames, so starting again resumes after the first wait and not from the top.
    barista.StartRoutine(other);
    EXPECT_THAT(Take(), ElementsAre("other 2"));
    barista.StartRoutine(parent);
    app.RunFor(1, 0.1);
    EXPECT_TRUE(parent.HasEnded());
}

TEST_F(RoutineTest, APartOfAnotherRunsWithItAlone) {
    LogCapture log;
    const Routine part = barista.Brew("part", {});
    barista.StartRoutine(barista.AwaitOther(part));
    // Refused with an error, since the waiting routine already drives this one; the single line
    // below comes from the first start.
    barista.StartRoutine(part);
    EXPECT_THAT(Take(), ElementsAre("part 1"));
    EXPECT_EQ(log.Count(Log::Level::ERROR, "while another one waits for it"), 1);
    barista.StopAllRoutines();
    app.Frame(0.1);  // the frame of the waiting one is gone
    // The routine that waited for this one was destroyed with its frame, so this start adds no
    // line even though the handle is still held.
    barista.StartRoutine(part);
    app.RunFor(1, 0.1);
    EXPECT_THAT(Take(), ElementsAre());
}

TEST_F(RoutineTest, SwitchingOffEndsThemAndInactiveObjectsRefuse) {
    LogCapture log;
    barista.StartRoutine(barista.Brew("a", {}));
    barista.Object().SetActive(false);
    barista.Object().SetActive(true);
    app.RunFor(1, 0.1);
    EXPECT_THAT(Take(), ElementsAre("a 1"));
    barista.Object().SetActive(false);
    barista.StartRoutine(barista.Brew("b", {}));
    EXPECT_THAT(Take(), ElementsAre());
    EXPECT_EQ(log.Problems(), "A routine cannot start on an inactive object (bar/Barista)\n");
}

TEST_F(RoutineTest, EndOfFrameComesInTheSameFrame) {
    // The first step runs at once, before any frame, and logs 0. Frame 1 brings its end and frame
    // 2 the next turn of the loop, so 1 is not logged.
    barista.StartRoutine(barista.Frames());
    app.Frame(0.1);
    app.Frame(0.1);
    EXPECT_THAT(Take(), ElementsAre("0", "end", "2", "end"));
}

TEST(ClockTest, FreezesAndCapsTheFrame) {
    App app;
    app.Frame(30);
    // The game's time gets only 0.1 of the 30 seconds, while real time takes them in full.
    EXPECT_FLOAT_EQ(Clock::Delta(), 0.1f);
    EXPECT_GE(Clock::RealTime(), 30);
    Clock::SetScale(0);
    app.Frame(0.05);
    EXPECT_EQ(Clock::Delta(), 0);
    EXPECT_FLOAT_EQ(Clock::UnscaledDelta(), 0.05f);
}

TEST(ModalTest, PausesTheGameWhileItIsOpen) {
    // Static, because the local classes below can't use the function's ordinary variables; it
    // outlives the test, hence the clearing.
    static std::vector<std::string> log;
    log.clear();
    struct Advert final : Modal {
        double left = 0.25;
        // With frames of 0.1 the 0.25 falls to 0.15, 0.05 and -0.05, so the third call closes the
        // advert. The game updates in that same frame.
        bool Update(double seconds) override { return (left -= seconds) <= 0; }
        void OnClosed() override { log.push_back("closed"); }
    };
    class Cafe final : public Component {
        void OnUpdate() override { log.push_back("update"); }
        void OnAppPause(bool isPaused) override { log.push_back(isPaused ? "pause" : "resume"); }
    };
    App app;
    SceneObject::Make("cafe").Add<Cafe>();
    app.Open(std::make_unique<Advert>());
    for (int i = 0; i < 4; ++i) app.Frame(0.1);
    EXPECT_THAT(log, ElementsAre("pause", "resume", "closed", "update", "update"));
    // The advert takes real time, but none of the game's.
    EXPECT_NEAR(Clock::RealTime(), 0.4, 1e-6);
    EXPECT_NEAR(Clock::UnscaledTime(), 0.3, 1e-6);

    // With the app in the background, the cover waits, and the game with it.
    log.clear();
    app.Open(std::make_unique<Advert>());
    app.Frame(0.1);
    app.SetPaused(true);
    // Nine frames would be enough to close the advert, which has 0.15 left, but it gets none of
    // their time and needs two more afterwards.
    for (int i = 0; i < 9; ++i) app.Frame(0.1);
    EXPECT_THAT(log, ElementsAre("pause"));
    app.SetPaused(false);
    for (int i = 0; i < 2; ++i) app.Frame(0.1);
    EXPECT_THAT(log, ElementsAre("pause", "resume", "closed", "update"));
}

class Van final : public Component {
public:
    Routine Unload(int* crates) {
        const Cup cup;
        for (;;) co_await Carry(crates);
    }
    Routine Carry(int* crates) {
        ++*crates;
        co_await NextFrame();
    }
};

TEST(RoutineOfAnotherTest, EndsWithItsOwnObjectAndWhoWaitsGoesOn) {
    App app;
    Barista& host = SceneObject::Make("host").Add<Barista>();
    Van& van = SceneObject::Make("van").Add<Van>();
    int crates = 0;
    // Passed as parameters, the pointers are copied into the coroutine frame; captures would stay
    // in the lambda object instead.
    const auto lesson = [](Van* van, int* crates) -> Routine { co_await van->Unload(crates); };
    const Routine waiting = host.StartRoutine(lesson(&van, &crates));
    const Routine started = host.StartRoutine(van.Unload(&crates));
    SceneObject::Destroy(van.Object());
    app.Frame(0.02);
    const int unloaded = crates;
    app.RunFor(0.2);
    EXPECT_EQ(crates, unloaded);
    // Unload ends together with the van, and the lambda waiting for it on the host resumes and
    // runs out. The other routine was itself cut short, so it no longer runs, and its handle keeps
    // one Cup alive.
    EXPECT_TRUE(waiting.HasEnded());
    EXPECT_FALSE(started.IsRunning());
    EXPECT_EQ(Cup::alive, 1) << "only the stopped one, which is still held, keeps its frame";
}

TEST(RoutineOfAnotherTest, APlainObjectLastsToTheEndOfTheStepThatDropsIt) {
    struct Lesson : std::enable_shared_from_this<Lesson> {
        Routine Run(std::shared_ptr<Lesson>* holder, std::vector<bool>* alive) {
            co_await NextFrame();
            const std::weak_ptr<Lesson> watched = std::exchange(*holder, nullptr);
            // The wait stands in the loop's last clause, so the first look comes in the very step
            // that dropped the test's pointer: still alive. The object goes at the end of that
            // step and the routine goes no further, so no second entry follows.
            for (;; co_await NextFrame()) alive->push_back(!watched.expired());
        }
    };
    App app;
    auto lesson = std::make_shared<Lesson>();
    std::vector<bool> alive;
    SceneObject::Make("host").Add<Barista>().StartRoutine(lesson->Run(&lesson, &alive));
    app.RunFor(0.2);
    EXPECT_THAT(alive, ElementsAre(true));
}
}  // namespace
