/*
 * Watches objects and components from outside: an Actor writes its name and hook into a diary, and
 * the tests compare the diary with the expected order. Functions hung on the hooks switch, make,
 * move or destroy objects while the app is walking them. Create and enable come at once on an
 * active object, start and the updates come with a frame, and Destroy only marks until the next
 * frame carries it out. Taking the diary empties it, so tests do so before the part they check.
 * The others try parents, events, callbacks and references.
 */
#include <gmock/gmock.h>

#include "platform/base/Log.h"
#include "platform/base/PerRun.h"
#include "platform/frame/App.h"
#include "platform/object/Callback.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/object/Registration.h"

using testing::ElementsAre;

namespace {
std::vector<std::string> diary;
// Hands over the entries and leaves the diary empty, so each check sees only what came since the
// last one.
std::vector<std::string> Take() { return std::exchange(diary, {}); }

/// Notes its hooks, and does in them what a test wants.
class Actor final : public Component {
public:
    // Keyed by the word a hook notes, such as "update".
    std::map<std::string, std::function<void()>> does;

    void OnCreate() override { Note("create"); }
    // An actor must count as active by the time it is enabled, and no longer when it is disabled.
    // Otherwise another word lands in the diary and the comparison of the order fails.
    void OnEnable() override { Note(IsActiveAndEnabled() ? "enable" : "enable too early"); }
    void OnStart() override { Note("start"); }
    void OnUpdate() override { Note("update"); }
    void OnLateUpdate() override { Note("late"); }
    void OnGui() override { Note("gui"); }
    void OnDisable() override { Note(IsActiveAndEnabled() ? "disable too early" : "disable"); }
    void OnDestroy() override { Note("destroy"); }
    void OnAppPause(bool isPaused) override { Note(isPaused ? "pause" : "resume"); }
    void OnAppQuit() override { Note("quit"); }

private:
    void Note(const std::string& hook) {
        // Noted before the function runs, so what the function sets off comes after the hook that
        // caused it.
        diary.push_back(Name() + " " + hook);
        if (const auto found = does.find(hook); found != does.end()) found->second();
    }
};
REGISTER(Actor)

class Prop final : public Component {};
REGISTER(Prop)

class LifeTest : public testing::Test {
protected:
    // The app of an earlier test still notes its end after that test's last check, so the diary is
    // rarely empty here.
    LifeTest() { diary.clear(); }
    static Actor& Make(const char* name, SceneObject* parent = nullptr) {
        // The object has its name before the component is added, because the create hook already
        // notes it.
        return SceneObject::Make(name, parent).Add<Actor>();
    }

    // Declared before the app and so destroyed after it: what the app logs while it ends is still
    // caught.
    LogCapture log;
    App app;
};

TEST_F(LifeTest, WhatGoesTogetherFindsItselfToTheEnd) {
    Actor& table = Make("table");
    table.Object().Add<Prop>();
    Actor& chair = Make("chair", &table.Object());
    chair.Object().Add<Prop>();
    int found = 0;
    const auto look = [&] {
        // A full look finds six: three here, two props below the table counting its own, and one
        // below the chair.
        found += bool(table.Get<Prop>()) + bool(table.Object().Find("chair")) + bool(chair.Object().GetAbove<Actor>());
        found += static_cast<int>(table.Object().GetAllBelow<Prop>().size());
        found += bool(chair.Object().GetBelow<Prop>());
    };
    table.does["destroy"] = look;
    chair.does["destroy"] = look;
    SceneObject::Destroy(table.Object());
    // Marked but not yet gone, the two still find each other.
    look();
    // The registry leaves out what is marked, although the relatives still reach it.
    EXPECT_FALSE(ObjectRegistry::Find<Prop>());
    EXPECT_EQ(SceneObject::Copy(table.Object()).Components().size(), 2u);
    app.Frame(0.02);
    // Three looks: this test's own and one in each destroy hook, when nothing of the pair may be
    // missing yet.
    EXPECT_EQ(found, 3 * 6);
}

TEST_F(LifeTest, SwitchingActsInsideTheCall) {
    Actor& a = Make("a");
    Actor& room = Make("room");
    Actor& guest = Make("guest", &room.Object());
    app.Frame(0.02);
    Take();
    a.does["update"] = [&] { room.Object().SetActive(false); };
    app.Frame(0.02);
    // A hook goes to all actors before the next kind begins. The room is switched off before its
    // turn, so it has no update, and its disable comes at once, parent before child.
    EXPECT_THAT(Take(), ElementsAre("a update", "room disable", "guest disable", "a late", "a gui"));
    // The guest's own switch is still on; only the one above it is off.
    EXPECT_TRUE(guest.Object().IsActive());
    EXPECT_FALSE(guest.Object().IsActiveInScene());
    // What is switched on in the middle of a frame waits for the next hook of its kind.
    a.does["update"] = [&] { room.Object().SetActive(true); };
    app.Frame(0.02);
    // No second start: both had theirs in the first frame.
    EXPECT_THAT(Take(), ElementsAre("a update", "room enable", "guest enable", "a late", "room late", "guest late",
                                    "a gui", "room gui", "guest gui"));
}

TEST_F(LifeTest, HooksMayMakeEndAndSwitchWhatIsBeingMade) {
    Actor& a = Make("a");
    a.does["update"] = [&] {
        SceneObject& pair = SceneObject::Make("pair");
        // Switched off first, so the children made below it get no create until the pair is
        // switched on.
        pair.SetActive(false);
        Actor& first = Make("first", &pair);
        Actor& second = Make("second", &pair);
        // Adds a child and switches off a sibling while the pair is still being switched on: extra
        // comes to life at once, and second must not be created at all.
        first.does["create"] = [&] {
            Make("extra", &pair);
            second.Object().SetActive(false);
        };
        first.does["enable"] = [&] { SceneObject::Destroy(first.Object()); };
        pair.SetActive(true);
    };
    app.Frame(0.02);
    // The first is destroyed in its own enable, so it never starts. Its disable and destroy wait
    // until the late hooks are over. Extra starts in this frame, but its updates have to wait for
    // the next.
    EXPECT_THAT(Take(), ElementsAre("a create", "a enable", "a start", "a update", "first create", "extra create",
                                    "extra enable", "first enable", "extra start", "a late", "extra late",
                                    "first disable", "first destroy", "a gui", "extra gui"));
    EXPECT_EQ(log.Problems(), "");
}

TEST_F(LifeTest, PauseAndResumeComeInPairs) {
    Make("a");
    Make("b").Object().SetActive(false);
    Take();
    // Nothing was paused, so there is nothing to resume; the second true below is dropped in the
    // same way. The frame between them runs no hooks, and b, being switched off, hears nothing.
    app.SetPaused(false);
    app.SetPaused(true);
    app.SetPaused(true);
    app.Frame(0.02);
    app.SetPaused(false);
    EXPECT_THAT(Take(), ElementsAre("a pause", "a resume"));
}

TEST(AppTest, EndsWithEverythingStillThere) {
    diary.clear();
    struct Advert final : Modal {
        unsigned run = Run::Number();
        // Fails if the app moves on to another run before it has let go of its modals.
        ~Advert() override { EXPECT_EQ(run, Run::Number()); }
        bool Update(double) override { return false; }
    };
    {
        App app;
        Actor& a = SceneObject::Make("a").Add<Actor>();
        a.does["quit"] = [] { EXPECT_TRUE(ObjectRegistry::FindObject("b")); };
        SceneObject::Make("b").Add<Actor>();
        app.Open(std::make_unique<Advert>());
        app.Open(std::make_unique<Advert>());
        app.Frame(0.02);
        Take();
    }
    // Each stage is finished for both before the next begins, which is why a can still find b
    // while it quits.
    EXPECT_THAT(Take(), ElementsAre("a quit", "b quit", "a disable", "b disable", "a destroy", "b destroy"));
}

TEST_F(LifeTest, NewParentsKeepThePlaceInTheWorld) {
    SceneObject& small = SceneObject::Make("small");
    small.SetLocalScale(Vec3(0.5f));
    SceneObject& nothing = SceneObject::Make("nothing");
    nothing.SetPosition({5, 0, 0});
    nothing.SetLocalScale(Vec3(0));
    SceneObject& mirrored = SceneObject::Make("mirrored", &small);
    SceneObject::Make("sibling", &small);
    mirrored.SetLocalScale({-1, 1, 1});
    mirrored.SetPosition({1, 2, 3});

    mirrored.SetParent(&small);
    EXPECT_EQ(mirrored.SiblingIndex(), 0);  // it did not move anywhere
    mirrored.SetParent(nullptr);
    // Half of the old parent's scale goes into its own: -1 * 0.5 = -0.5. The mirroring stays.
    EXPECT_TRUE(IsSamePoint(mirrored.LocalScale(), {-0.5f, 0.5f, 0.5f}));
    EXPECT_TRUE(IsSamePoint(mirrored.Position(), {1, 2, 3}));
    // A popup may be filled while it is still shrunk to nothing.
    mirrored.SetParent(&nothing);
    // With a parent of scale 0 no local position can lead to 7, 7, 7. Once the parent has grown,
    // the child is at the parent's own place and has kept its scale.
    mirrored.SetPosition({7, 7, 7});
    nothing.SetLocalScale(Vec3(1));
    EXPECT_TRUE(IsSamePoint(mirrored.Position(), {5, 0, 0}));
    EXPECT_TRUE(IsSamePoint(mirrored.LocalScale(), {-0.5f, 0.5f, 0.5f}));
}

/// What some components have in common, beside what they are.
struct Ringing {
    virtual ~Ringing() = default;
    int heard = 0;
    void OnRing() { ++heard; }
    void OnBreak() { throw std::runtime_error("cracked"); }
};
class Bell final : public Component, public Ringing {};

TEST_F(LifeTest, ListenersAreKnownByWhateverClassNamesThem) {
    Bell& bell = SceneObject::Make("door").Add<Bell>();
    // The same bell seen as its second base, whose address usually differs from that of the bell.
    Ringing& ringing = bell;
    Event<> event;
    event.Add<&Bell::OnRing>(bell);
    event.Add<&Ringing::OnBreak>(ringing);
    event.Add<&Ringing::OnRing>(ringing);
    event.Raise();
    // Both listeners count although they name the same method, and the exception between them does
    // not keep the second from its call.
    EXPECT_EQ(bell.heard, 2);
    EXPECT_THAT(log.Problems(), testing::StartsWith("cracked ("));
    event.Remove<&Ringing::OnRing>(ringing);
    event.Remove<&Bell::OnRing>(bell);
    // Added under the name of Ringing and removed under that of Bell: both must mean the same
    // listener.
    event.Remove<&Bell::OnBreak>(bell);
    EXPECT_FALSE(event.HasListeners());

    log.Clear();
    event.Add<&Bell::OnBreak>(bell);
    event.Raise();
    // Added through the bell, the message can name the object and its component.
    EXPECT_EQ(log.Problems(), "cracked (door/Bell)\n");
}

TEST_F(LifeTest, CallbacksMayReplaceThemselves) {
    Bell& bell = SceneObject::Make("door").Add<Bell>();
    Callback<int> callback;
    const std::string words = "a text that is too long to be kept in place";
    callback = Callback<int>(bell, [&callback, &bell, words](int times) {
        // Replaces the callback while it is running. The captured words are read afterwards, so
        // they must live until the call returns.
        callback = {};
        if (words.size() > 10) bell.heard += times;
    });
    callback(3);
    EXPECT_EQ(bell.heard, 3);
    EXPECT_FALSE(callback);
}

TEST_F(LifeTest, ASharedOwnerOutlivesTheCallThatDropsIt) {
    struct Job : std::enable_shared_from_this<Job> {};
    std::shared_ptr<Job> job;
    int survived = 0;
    const auto drop = [&] {
        // Takes away the only owner the test holds; the temporary is gone at the end of this line.
        // The job lives on only if the caller keeps it during the call.
        const std::weak_ptr<Job> watched = std::exchange(job, nullptr);
        survived += !watched.expired();
    };
    job = std::make_shared<Job>();
    Event<> event;
    event.Add(*job, drop);
    event.Raise();
    job = std::make_shared<Job>();
    Callback<>(*job, drop)();
    EXPECT_EQ(survived, 2);
    // The first job is gone, and its listener no longer counts.
    EXPECT_FALSE(event.HasListeners());
}

TEST_F(LifeTest, APlainObjectIsRefusedAsAReference) {
    struct IPayer {
        virtual ~IPayer() = default;
    } plain;
    // A Ref turns empty when its component is destroyed. A local variable is no component, so the
    // Ref is refused at once.
    EXPECT_THROW(Ref<IPayer>{plain}, std::logic_error);
}

TEST_F(LifeTest, WhatIsAddedDuringAWalkWaitsForItsStart) {
    // Static, because the local classes below may not use an ordinary local variable of the test.
    static const auto note = [](const char* text) { diary.push_back(text); };
    struct Early final : Component {
        enum { LATE_ORDER = -1 };
        void OnLateUpdate() override { note("early"); }
    };
    struct Last final : Component {
        enum { LATE_ORDER = 1 };
        void OnStart() override { note("last starts"); }
        void OnLateUpdate() override { note("last"); }
    };
    Actor& host = Make("host");
    app.Frame(0.02);
    // Added in the middle of the late hooks. The place of Early is already past and that of Last
    // still to come, yet both wait for the next frame; only the start of Last comes in this one.
    host.does["late"] = [&] {
        host.Object().GetOrAdd<Early>();
        host.Object().GetOrAdd<Last>();
    };
    Take();
    app.Frame(0.02);
    EXPECT_THAT(Take(), ElementsAre("host update", "host late", "last starts", "host gui"));
    app.Frame(0.02);
    EXPECT_THAT(Take(), ElementsAre("host update", "early", "host late", "last", "host gui"));
}

TEST_F(LifeTest, SwitchedOnAgainInsideOnDisableEverythingRunsOn) {
    Actor& door = Make("door");
    Make("bell", &door.Object());
    door.does["disable"] = [&] { door.Object().SetActive(true); };
    Take();
    door.Object().SetActive(false);
    // Cleared so that the disable at the end of the app does not switch the door on again.
    door.does.clear();
    // The door is back on before the bell's turn comes. The bell still gets a disable and an
    // enable, so its hooks stay in pairs.
    EXPECT_THAT(Take(), ElementsAre("door disable", "door enable", "bell disable", "bell enable"));
    app.Frame(0.02);
    EXPECT_THAT(Take(), testing::IsSupersetOf({"door update", "bell update"}));
}

TEST_F(LifeTest, WhatIsMovedBelowADyingParentIsDestroyedProperly) {
    Actor& table = Make("table");
    // A Ref and not a plain reference, since the cup is gone by the last check.
    const Ref<Actor> cup = Make("cup");
    // The cup comes under the table when the table's destruction is already running, and has to be
    // taken along with its own hooks.
    table.does["destroy"] = [&] { cup->Object().SetParent(&table.Object()); };
    SceneObject::Destroy(table.Object());
    app.Frame(0.02);
    EXPECT_THAT(Take(), testing::IsSupersetOf({"cup disable", "cup destroy"}));
    EXPECT_FALSE(cup);
}

TEST_F(LifeTest, WhatIsMadeBelowADyingParentGoesWithIt) {
    Actor &table = Make("table"), &cup = Make("cup");
    SceneObject::Destroy(table.Object());
    Take();
    EXPECT_TRUE(Make("crumb", &table.Object()).Object().IsMarkedForDestruction());
    EXPECT_TRUE(SceneObject::Copy(cup.Object(), &table.Object()).IsMarkedForDestruction());
    SceneObject::Destroy(cup.Object());
    EXPECT_FALSE(ObjectRegistry::Find<Actor>());
    // The first cup's entries went with the last Take, so these belong to the copy. Crumb was
    // added to an object already marked and has none.
    EXPECT_THAT(Take(), ElementsAre("cup create", "cup enable"));
    app.Frame(0.02);
    EXPECT_THAT(Take(), testing::Not(testing::Contains("cup start")));
}

TEST_F(LifeTest, ChildrenCanBeMovedAwayWhileTheyAreWalked) {
    SceneObject &tray = SceneObject::Make("tray"), &table = SceneObject::Make("table");
    for (const char* name : {"cup", "plate", "fork"}) SceneObject::Make(name, &tray);
    // Each move takes a child out of the list being walked. If the walk followed the list as it
    // shrinks, plate would slip into the place of cup and be passed over.
    for (SceneObject* child : tray.Children()) child->SetParent(&table);
    ASSERT_EQ(table.ChildCount(), 3);
    EXPECT_EQ(table.Child(1).Name(), "plate");
}
}  // namespace
