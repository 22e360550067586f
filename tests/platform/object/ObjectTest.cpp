/*
 * Drives scene objects and their components through their lives and checks which hooks run, when
 * and in what order. The components write what happens to them into one shared list, and a test
 * empties that list between steps, so an expectation covers just what came since the last look.
 * Time passes only when a test asks the app for a frame, which makes it visible what happens at
 * once and what waits for a frame. Later tests use the same objects to check references, copies,
 * places in space and event subscriptions.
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
// One list for all components of a test, so it also shows the order of hooks between different
// objects.
PerRun<std::vector<std::string>> happenings;
void Note(const Component& component, std::string_view what) {
    happenings->push_back(component.Name() + " " + std::string(what));
}

class Diarist : public Component {
public:
    void OnCreate() override {
        Note(*this, "create");
        // Comes while the object is still being activated: "create" is noted, but "enable" must
        // not follow.
        if (_switchesItselfOff) Object().SetActive(false);
    }
    void OnEnable() override { Note(*this, "enable"); }
    void OnStart() override { Note(*this, "start"); }
    void OnUpdate() override {
        Note(*this, "update");
        // Thrown after the note, so a failing update still shows in the list.
        if (_throws) throw std::runtime_error("burnt");
    }
    void OnLateUpdate() override { Note(*this, "late"); }
    void OnDisable() override { Note(*this, "disable"); }
    // Looks at the reference during destruction, to show whether a friend destroyed in the same
    // sweep can still be reached.
    void OnDestroy() override { Note(*this, _friend ? "destroy with friend" : "destroy"); }

    bool _switchesItselfOff = false;
    bool _throws = false;
    Ref<Diarist> _friend;
    std::vector<Ref<SceneObject>> _places;
    // The copy test expects _friend and _places, both named here, to arrive in the copy.
    FIELDS(Component, _switchesItselfOff, _throws, _friend, _places)
};
REGISTER(Diarist)

class QuietDiarist final : public Diarist {
    // Silences the update alone; the other hooks still take their notes through the base.
    void OnUpdate() override {}
};
REGISTER(QuietDiarist)

class First final : public Component {
public:
    // Lower orders come earlier: this runs before the late update of a Diarist, which declares no
    // order.
    static constexpr int LATE_ORDER = -1;
    void OnLateUpdate() override { Note(*this, "first"); }
};

// Not a component itself, so that a search for a plain interface can be tried.
struct Named {
    virtual ~Named() = default;
    virtual std::string Say() const = 0;
};
class Parrot final : public Component, public Named {
public:
    std::string Say() const override { return "krah"; }
};

class ObjectTest : public testing::Test {
protected:
    App app;
    // Leaves an empty list behind, so no note is seen twice.
    static std::vector<std::string> Take() { return std::exchange(*happenings, {}); }
};

TEST_F(ObjectTest, HooksComeInTheirOrder) {
    SceneObject& object = SceneObject::Make("a");
    object.Add<Diarist>();
    EXPECT_THAT(Take(), ElementsAre("a create", "a enable"));
    app.Frame(0.1);
    EXPECT_THAT(Take(), ElementsAre("a start", "a update", "a late"));
    object.SetActive(false);
    EXPECT_THAT(Take(), ElementsAre("a disable"));
    app.Frame(0.1);
    EXPECT_THAT(Take(), ElementsAre());
    // Enabling happens a second time, but "start" does not: it comes once in a life.
    object.SetActive(true);
    app.Frame(0.1);
    EXPECT_THAT(Take(), ElementsAre("a enable", "a update", "a late"));
    // Destroying only marks the object. Its last two hooks wait for the next frame.
    SceneObject::Destroy(object);
    EXPECT_THAT(Take(), ElementsAre());
    app.Frame(0.1);
    EXPECT_THAT(Take(), ElementsAre("a disable", "a destroy"));
}

TEST_F(ObjectTest, ObjectsThatStartInactiveWaitForTheirFirstActivation) {
    SceneObject& parent = SceneObject::Make("parent");
    parent.SetActive(false);
    SceneObject& child = SceneObject::Make("child", &parent);
    child.Add<Diarist>();
    EXPECT_THAT(Take(), ElementsAre());
    // Although it has been added, a component below an inactive parent is not found.
    EXPECT_FALSE(ObjectRegistry::Find<Diarist>());
    parent.SetActive(true);
    EXPECT_THAT(Take(), ElementsAre("child create", "child enable"));
    SceneObject& shy = SceneObject::Make("shy");
    shy.SetActive(false);
    // The flag can still be set after Add, because "create" waits while the object is inactive. On
    // an active object it would come too late.
    shy.Add<Diarist>()._switchesItselfOff = true;
    shy.SetActive(true);
    EXPECT_THAT(Take(), ElementsAre("shy create"));
    EXPECT_FALSE(shy.IsActive());
}

TEST_F(ObjectTest, DestroyedObjectsHoldUntilTheLastHookOfTheSweep) {
    Diarist& a = SceneObject::Make("a").Add<Diarist>();
    Diarist& b = SceneObject::Make("b").Add<Diarist>();
    a._friend = b;
    b._friend = a;
    const Ref<Diarist> refA = a, refB = b;
    SceneObject::Destroy(a.Object());
    SceneObject::Destroy(b.Object());
    // Between the order to destroy and the sweep, references still hold while the registry already
    // passes the objects over.
    EXPECT_TRUE(refA && refB);
    EXPECT_FALSE(ObjectRegistry::Find<Diarist>());
    Take();
    app.Frame(0.1);
    // The sweep goes in two rounds, all "disable" before any "destroy". Were a finished off
    // completely before b, one of the two would find its friend gone.
    EXPECT_THAT(Take(), ElementsAre("a disable", "b disable", "a destroy with friend", "b destroy with friend"));
    EXPECT_FALSE(refA || refB);
    // Both are empty now, yet two empty references to different components do not count as equal.
    EXPECT_FALSE(refA == refB);
    EXPECT_THROW(refA->Name(), EmptyReference);
}

TEST_F(ObjectTest, AFailingHookStopsNobodyElse) {
    LogCapture log;
    SceneObject::Make("a").Add<Diarist>()._throws = true;
    SceneObject::Make("b").Add<Diarist>();
    Take();
    app.Frame(0.1);
    // The failed update costs a neither its late update nor b anything.
    EXPECT_THAT(Take(), ElementsAre("a start", "b start", "a update", "b update", "a late", "b late"));
    EXPECT_EQ(log.Problems(), "burnt (a/Diarist)\n");
}

/// Destroys the next one and makes another, which waits for its turn.
class Shuffler final : public Component {
public:
    // Shared by both shufflers, so a count of 1 proves that b, destroyed by a in the same round,
    // never had its turn.
    static inline int updates = 0;
    Ref<SceneObject> _victim;
    void OnUpdate() override {
        ++updates;
        if (_victim) SceneObject::Destroy(*_victim);
        // Adds to the components while they are being updated. The newcomer is created and enabled
        // at once, misses this round of updates, but still gets its start and late update in the
        // same frame.
        SceneObject::Make("new").Add<Diarist>();
    }
};

TEST_F(ObjectTest, ListsSurviveWhatHooksDoToThem) {
    Shuffler& a = SceneObject::Make("a").Add<Shuffler>();
    Shuffler& b = SceneObject::Make("b").Add<Shuffler>();
    a._victim = b.Object();
    app.Frame(0.1);
    EXPECT_EQ(Shuffler::updates, 1);
    EXPECT_THAT(Take(), ElementsAre("new create", "new enable", "new start", "new late"));
}

TEST_F(ObjectTest, LateUpdatesFollowTheirOrder) {
    SceneObject::Make("a").Add<Diarist>();
    SceneObject::Make("b").Add<First>();
    app.Frame(0.1);
    const auto notes = Take();
    // Only the last two notes count here; before them come those of a's creation, start and
    // update. The later object b goes first because of its order.
    EXPECT_THAT(std::vector(notes.end() - 2, notes.end()), ElementsAre("b first", "a late"));
}

TEST_F(ObjectTest, CopiesPointIntoThemselves) {
    SceneObject& outside = SceneObject::Make("outside");
    SceneObject& original = SceneObject::Make("original");
    SceneObject& child = SceneObject::Make("child", &original);
    child.SetLocalPosition({1, 2, 3});
    Diarist& top = original.Add<Diarist>();
    Diarist& below = child.Add<QuietDiarist>();
    top._friend = below;
    top._places = {child, outside};
    Take();
    SceneObject& copy = SceneObject::Copy(original, Vec3(10, 0, 0), NO_TURN);
    // The whole copied tree is created before any of it is enabled, parents before children, and
    // the names stay the same.
    EXPECT_THAT(Take(), ElementsAre("original create", "child create", "original enable", "child enable"));
    Diarist& copied = *copy.Get<Diarist>();
    // References to something within the original lead to its counterpart in the copy; those to
    // something outside, as in _places[1], stay as they were.
    EXPECT_EQ(&copied._friend->Object(), &copy.Child(0));
    EXPECT_TRUE(copied._friend.As<QuietDiarist>());
    EXPECT_EQ(copied._places[0].Get(), &copy.Child(0));
    EXPECT_EQ(copied._places[1].Get(), &outside);
    EXPECT_EQ(copy.Child(0).Position(), Vec3(11, 2, 3));
}

TEST_F(ObjectTest, PlacesFollowTheParent) {
    SceneObject& parent = SceneObject::Make("parent");
    parent.SetPosition({0, 0, 10});
    parent.SetEuler({0, 90, 0});
    parent.SetLocalScale(Vec3(2));
    SceneObject& child = SceneObject::Make("child", &parent);
    child.SetLocalPosition({0, 0, 1});
    // The parent doubles (0, 0, 1) to (0, 0, 2), turns it to (2, 0, 0) and moves it by (0, 0, 10).
    EXPECT_TRUE(IsSamePoint(child.Position(), {2, 0, 10}));
    const auto version = child.PlaceVersion();
    parent.SetPosition({0, 0, 0});
    // The child's version changes although only its parent was moved.
    EXPECT_NE(child.PlaceVersion(), version);
    EXPECT_TRUE(IsSamePoint(child.Position(), {2, 0, 0}));
    // Leaving the parent keeps the place in the world, so the inherited scale and turn become the
    // child's own.
    child.SetParent(nullptr);
    EXPECT_TRUE(IsSamePoint(child.Position(), {2, 0, 0}));
    EXPECT_TRUE(IsSamePoint(child.LocalScale(), Vec3(2)));
    EXPECT_TRUE(IsSamePoint(child.Forward(), RIGHT));
}

TEST_F(ObjectTest, InterfacesCanBeFoundAndReferredTo) {
    Parrot& parrot = SceneObject::Make("cage").Add<Parrot>();
    const Ref<Named> named = ObjectRegistry::Find<Named>();
    EXPECT_EQ(named->Say(), "krah");
    // Destroys just the component: the object stays, with nothing on it.
    SceneObject::Destroy(parrot);
    app.Frame(0.1);
    EXPECT_FALSE(named);
    EXPECT_EQ(ObjectRegistry::FindObject("cage")->Components().size(), 0u);
}

class Listener final : public Component {
public:
    int heard = 0;
    Event<int>* event = nullptr;
    void OnRing(int) { ++heard; }
    void OnRingOnce(int) {
        ++heard;
        // Swaps its own subscription from within the call, so the event's list changes while it is
        // being gone through.
        event->Remove<&Listener::OnRingOnce>(*this);
        event->Add<&Listener::OnRing>(*this);
    }
};

TEST_F(ObjectTest, EventsBearChangesWhileTheyAreRaised) {
    Event<int> event;
    Listener& a = SceneObject::Make("a").Add<Listener>();
    Listener& b = SceneObject::Make("b").Add<Listener>();
    a.event = &event;
    event.Add<&Listener::OnRingOnce>(a);
    event.Add<&Listener::OnRing>(b);
    event.Add<&Listener::OnRing>(b);
    event.Raise(1);
    // What is added during a raise waits for the next one, otherwise this would be 2. The double
    // subscription of b counts twice.
    EXPECT_EQ(a.heard, 1);
    EXPECT_EQ(b.heard, 2);
    // Takes away one of the two equal subscriptions, so the next raise brings b from 2 to 3.
    event.Remove<&Listener::OnRing>(b);
    event.Raise(1);
    EXPECT_EQ(a.heard, 2);
    EXPECT_EQ(b.heard, 3);
    SceneObject::Destroy(b.Object());
    SceneObject::Destroy(a.Object());
    app.Frame(0.1);
    // Nobody unsubscribed, yet after this raise the destroyed listeners are gone from the event.
    event.Raise(1);
    EXPECT_FALSE(event.HasListeners());
}

struct Lesson : std::enable_shared_from_this<Lesson> {
    int heard = 0;
    void OnRing() { ++heard; }
};

TEST_F(ObjectTest, SubscriptionsEndWithPlainObjectsToo) {
    Event<> event;
    auto lesson = std::make_shared<Lesson>();
    event.Add<&Lesson::OnRing>(*lesson);
    const auto callback = Callback<>::To<&Lesson::OnRing>(*lesson);
    event.Raise();
    callback();
    EXPECT_EQ(lesson->heard, 2);
    EXPECT_TRUE(callback);
    // Drops the last owner. Neither the event nor the callback keeps the lesson alive, and calling
    // them afterwards does nothing.
    lesson.reset();
    EXPECT_FALSE(callback);
    event.Raise();
    callback();
    Lesson loose;
    // No shared_ptr owns this one, so its end could not be noticed, and subscribing it is refused.
    EXPECT_THROW(event.Add<&Lesson::OnRing>(loose), std::logic_error);
}
}  // namespace
