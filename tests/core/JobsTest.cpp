/*
 * Checks small helpers for queued and counted work, state requests, events, enums and frame-driven
 * components, mostly by what their callbacks leave behind. Callbacks write to a log or flip a
 * flag, and the test compares the result after each step, so both the order and the number of
 * calls count. Many cases call back into the helper while it is still at work, to pin down what it
 * must tolerate. The last tests drive an App frame by frame, because routines and update functions
 * advance only with its frames.
 */
#include <gmock/gmock.h>

#include "core/helpers/DontDestroyOnLoad.h"
#include "core/jobs/ActionQueue.h"
#include "core/jobs/AutoEvent.h"
#include "core/jobs/BooleanStateRequests.h"
#include "core/jobs/CorountineHelper.h"
#include "core/jobs/EnumUtils.h"
#include "core/jobs/JobCounter.h"
#include "core/jobs/NullableWeakRef.h"
#include "core/jobs/RunFromMain.h"
#include "core/jobs/UpdateForwarder.h"
#include "platform/base/Log.h"
#include "platform/frame/App.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/object/SceneObject.h"

using testing::ElementsAre;
using testing::IsEmpty;
using namespace TovixEngine;

namespace {

// The values have gaps, negatives and an alias, DESSERT, that shares 4 with CAKE. NULL_ is written
// "NULL" in text. ESmall has a one-byte base for the range checks, and the names of ECases differ
// only in case.
ENUM(EDish, NULL_ = -1, SOUP, PIE = 2, CAKE = 4, DESSERT = CAKE, OTHER = -5)
ENUM_OF(ESmall, unsigned char, ONE = 1, TWO)
ENUM(ECases, Tea, TEA)

TEST(EnumUtilsTest, ReadsNamesListsAndNumbers) {
    // An empty expected value means the text is refused. Names joined by a comma combine their
    // values, so PIE (2) and CAKE (4) give 6. A number need not belong to a name, as 99 shows, but
    // it must fit: the last two rows exceed 32 and 64 bits.
    const struct {
        const char* text;
        std::optional<EDish> expected;
    } cases[] = {
        {"PIE", EDish::PIE},
        {" PIE\n", EDish::PIE},
        {"PIE, CAKE", static_cast<EDish>(6)},
        {"NULL", EDish::NULL_},
        {"2", EDish::PIE},
        {" +4 ", EDish::CAKE},
        {"99", static_cast<EDish>(99)},
        {"pie", {}},
        {"", {}},
        {"PIE,", {}},
        {"2.5", {}},
        {"99999999999", {}},
        {"99999999999999999999999", {}},
    };
    for (const auto& c : cases) {
        EDish dish = EDish::SOUP;
        EXPECT_EQ(EnumUtils::ToEnum(c.text, dish), c.expected.has_value()) << c.text;
        EXPECT_EQ(dish, c.expected.value_or(EDish::SOUP)) << c.text;
    }
    ESmall small = ESmall::TWO;
    // Cut down to one byte, 257 would become 1, which is ONE, and -1 would become 255. The range
    // has to be checked before narrowing, and a refusal leaves the variable alone.
    EXPECT_FALSE(EnumUtils::ToEnum("257", small) || EnumUtils::ToEnum("-1", small));
    EXPECT_EQ(small, ESmall::TWO);
    EXPECT_TRUE(EnumUtils::EnumHasValue<EDish>("PIE"));
    // Only names count here, although ToEnum() reads "2" as PIE.
    EXPECT_FALSE(EnumUtils::EnumHasValue<EDish>("2"));
}

TEST(EnumUtilsTest, ListsValuesWithNegativeOnesLast) {
    // The order is that of the values taken as unsigned: 0, 2, 4, then -5 and -1, which become the
    // two largest. CAKE and DESSERT share one entry.
    EXPECT_THAT(EnumUtils::CreateValueArray<EDish>(),
                ElementsAre(EDish::SOUP, EDish::PIE, EDish::CAKE, EDish::OTHER, EDish::NULL_));
    // The list names the values to leave out, not those to keep.
    EXPECT_THAT(EnumUtils::CreateValueArray({EDish::NULL_, EDish::OTHER, EDish::PIE}),
                ElementsAre(EDish::SOUP, EDish::CAKE));
}

TEST(EnumUtilsTest, MapsLookUpInAnyCaseWhenAsked) {
    // CAKE is the fallback for unknown names; false turns off the distinction of case.
    const EnumUtils::FromStringMap<EDish> loose(EDish::CAKE, false);
    EXPECT_EQ(loose.Lookup("pIe"), EDish::PIE);
    EDish dish = EDish::SOUP;
    EXPECT_FALSE(loose.TryLookup("tart", dish));
    // A failed TryLookup() overwrites the variable with the map's fallback, unlike ToEnum(), which
    // leaves it as it was.
    EXPECT_EQ(dish, EDish::CAKE);
    EXPECT_EQ(EnumUtils::FromStringMap<EDish>().Lookup("pie"), EDish::SOUP);
    // Without regard to case, Tea and TEA would be the same key with two values, so building the
    // map fails.
    EXPECT_THROW(EnumUtils::FromStringMap<ECases>(false), std::invalid_argument);
}

// Holds the state that the requests control. They read and set it through two callbacks that
// capture this, so a Lamp must not be copied or moved.
struct Lamp {
    bool isOn = false;
    int switched = 0;
    // Has to come after isOn and switched: its constructor may already call the setter, as with a
    // default of true, and later member initialisers would undo that.
    BooleanStateRequests requests;

    // The fields say what makes two requests the same one. With SOURCE alone, a source has one
    // request, and asking again replaces it.
    explicit Lamp(bool defaultState = false,
                  BooleanStateRequests::ERequestField fields = BooleanStateRequests::ERequestField::SOURCE)
        : requests(
              [this](bool state) {
                  isOn = state;
                  ++switched;
              },
              [this] { return isOn; }, defaultState, fields) {}
};

TEST(BooleanStateRequestsTest, SwitchesOnlyOnAChange) {
    const BooleanStateRequests::Context guest;
    Lamp lamp;
    EXPECT_EQ(lamp.switched, 0);
    lamp.requests.RequestState(true, guest, 0, true);
    lamp.requests.RequestState(true, guest, 0, true);
    // Same source, so this replaces the request. The lamp is already on, and the setter stays at
    // one call.
    lamp.requests.RequestState(true, guest, 3, true);
    EXPECT_EQ(lamp.switched, 1);
    lamp.isOn = false;  // by other means: the next request sets it back
    lamp.requests.RequestState(true, guest, 4, true);
    EXPECT_TRUE(lamp.isOn);
    // The last request had priority 4, but with SOURCE alone the priority isn't compared, so 0
    // withdraws it too.
    lamp.requests.RequestState(false, guest, 0, true);
    EXPECT_FALSE(lamp.isOn);
    EXPECT_TRUE(Lamp(true).isOn);
}

TEST(BooleanStateRequestsTest, ARequestCanBeWithdrawnInADestructor) {
    struct Lesson : std::enable_shared_from_this<Lesson> {
        explicit Lesson(Lamp& lamp) : lamp(lamp) {}
        // In the destructor the object's shared_ptr count is already zero and shared_from_this()
        // would throw. The identity made from *this must still match the one from the lesson's
        // lifetime.
        ~Lesson() { lamp.requests.RequestState(false, *this, 0, true); }
        Lamp& lamp;
    };
    Lamp lamp;
    auto lesson = std::make_shared<Lesson>(lamp);
    lamp.requests.RequestState(true, *lesson, 0, true);
    EXPECT_TRUE(lamp.isOn);
    lesson.reset();
    EXPECT_FALSE(lamp.isOn);
}

TEST(BooleanStateRequestsTest, TheHighestPriorityWinsAndADisagreementTakesTheDefault) {
    const BooleanStateRequests::Context a, b;
    // In the last row both sides ask for true at this priority and the lamp still keeps its
    // default: a request at the smallest int wins nothing.
    constexpr int LOWEST = std::numeric_limits<int>::min();
    const struct {
        int priorityA;
        bool stateA;
        int priorityB;
        bool stateB;
        bool isDefault, expected;
    } cases[] = {
        {0, true, 0, false, false, false}, {0, true, 0, false, true, true},
        {5, false, 0, true, false, false}, {0, true, 5, false, false, false},
        {0, true, 0, true, false, true},   {-1, true, 0, false, true, false},
        {0, true, 5, true, false, true},   {LOWEST, true, LOWEST, true, false, false},
    };
    // A row such as 5/false against 0/true gives false by priority. With 0/true against 0/false
    // neither wins, and the result follows isDefault.
    for (const auto& c : cases) {
        Lamp lamp(c.isDefault);
        lamp.requests.RequestState(true, a, c.priorityA, c.stateA);
        lamp.requests.RequestState(true, b, c.priorityB, c.stateB);
        EXPECT_EQ(lamp.isOn, c.expected) << c.priorityA << c.stateA << " " << c.priorityB << c.stateB;
    }
}

TEST(BooleanStateRequestsTest, OneSourceMayAskOncePerPriority) {
    using enum BooleanStateRequests::ERequestField;
    const BooleanStateRequests::Context guest;
    // The fields are flags, joined here through int. Source and priority together now identify a
    // request, so the guest can hold one at 0 and another at 1.
    Lamp lamp(false,
              static_cast<BooleanStateRequests::ERequestField>(static_cast<int>(SOURCE) | static_cast<int>(PRIORITY)));
    lamp.requests.RequestState(true, guest, 0, true);
    lamp.requests.RequestState(true, guest, 1, false);
    // Both requests stand: false at 1 outranks true at 0, and true returns once the one at 1 is
    // withdrawn.
    EXPECT_FALSE(lamp.isOn);
    lamp.requests.RequestState(false, guest, 1, false);
    EXPECT_TRUE(lamp.isOn);
    // Each request is withdrawn while the walk is on it, so the walk must survive changes to the
    // list it goes through.
    lamp.requests.ForEachStateRequest([&](const Identity& source, int priority, bool state) {
        lamp.requests.RequestState(false, source, priority, state);
    });
    EXPECT_FALSE(lamp.isOn);
}

TEST(BooleanStateRequestsTest, ARequestOutlivesItsSourceAndNobodyInheritsIt) {
    LogCapture log;
    Lamp lamp;
    auto guest = std::make_unique<BooleanStateRequests::Context>();
    lamp.requests.RequestState(true, *guest, 0, true);
    guest.reset();
    guest = std::make_unique<BooleanStateRequests::Context>();  // most likely at the same address
    // The new context never asked for anything, so this must not take away the old one's request,
    // which a comparison of bare addresses could do.
    lamp.requests.RequestState(false, *guest, 0, true);
    EXPECT_TRUE(lamp.isOn);

    lamp.requests.RequestState(true, nullptr, 0, false);
    lamp.requests.RequestState(false, nullptr, 0, false);
    EXPECT_TRUE(lamp.isOn);
    EXPECT_EQ(log.Count(Log::Level::ERROR, "[BooleanStateRequests] Can not add request with null source!"), 1);
    EXPECT_EQ(log.Count(Log::Level::WARNING, "[BooleanStateRequests] Removing request with null source!"), 1);
}

TEST(IdentityTest, TellsKindsApart) {
    const auto plain = std::make_shared<int>(1);
    const BooleanStateRequests::Context context;
    // The two shared pointers both hold 1 but own different objects, so they must differ: an
    // object's identity is not its content.
    const Identity all[] = {Identity(), plain, std::make_shared<int>(1), context, "lamp", std::string("door")};
    for (const Identity& a : all) {
        // An entry may equal only itself, which comparing the addresses of the two references
        // expresses.
        for (const Identity& b : all) EXPECT_EQ(a == b, &a == &b);
    }
    // Made anew from the same pointer, or through a Ref to the same context, an identity equals
    // the earlier one. A null pointer gives the empty identity.
    EXPECT_EQ(Identity(plain), all[1]);
    EXPECT_EQ(Identity(Ref<const BooleanStateRequests::Context>(context)), all[3]);
    EXPECT_FALSE(Identity(std::shared_ptr<int>()));
}

/// A queue that notes what happens to it.
struct Kitchen : std::enable_shared_from_this<Kitchen> {
    ActionQueue queue{"kitchen"};
    std::vector<std::string> log;

    // The listeners are added after make_shared, since during its constructor the object has no
    // shared_ptr to hand out yet. They keep a raw pointer: a shared one would make the kitchen own
    // itself through its queue.
    static std::shared_ptr<Kitchen> Open() {
        auto kitchen = std::make_shared<Kitchen>();
        kitchen->queue._pOnActionEnded.Add(*kitchen,
                                           [k = kitchen.get()](int id) { k->log.push_back("end " + k->names[id]); });
        kitchen->queue._pOnAllActionsEnded.Add(*kitchen, [k = kitchen.get()] { k->log.push_back("all"); });
        return kitchen;
    }
    int Add(const std::string& name, bool isAsync = false,
            ActionQueue::EActionStart start = ActionQueue::EActionStart::LAST, const Identity& group = {}) {
        // The name is stored by the callback that receives the id, not from the return value: with
        // NOW the action runs and ends inside AddAction(), and the "end" listener already looks
        // the name up.
        return queue.AddAction([this, name] { log.push_back(name); }, [this, name](int id) { names[id] = name; },
                               isAsync, name, group, start);
    }
    std::vector<std::string> Take() { return std::exchange(log, {}); }

    std::map<int, std::string> names;
};

TEST(ActionQueueTest, RunsInOrder) {
    using enum ActionQueue::EActionStart;
    const auto kitchen = Kitchen::Open();
    kitchen->Add("A");
    kitchen->Add("B");
    kitchen->Add("C", false, NEXT);
    kitchen->Add("D", false, NOW);
    // D ran within Add(). No "all" yet, because three actions still wait.
    EXPECT_THAT(kitchen->Take(), ElementsAre("D", "end D"));
    kitchen->queue.DoActions();
    EXPECT_THAT(kitchen->Take(), ElementsAre("C", "end C", "A", "end A", "B", "end B", "all"));
    // Under the default policy, ended actions leave the queue once all have ended.
    EXPECT_EQ(kitchen->queue._pTotalCount(), 0);
    EXPECT_EQ(kitchen->queue.AddAction({}), -1);
    EXPECT_GT(ActionQueue().AddAction([] {}), 3);  // ids go on through resets and queues
}

TEST(ActionQueueTest, StartsNoMoreThanAllowed) {
    const auto kitchen = Kitchen::Open();
    const int a = kitchen->Add("A", true);
    kitchen->Add("B", true);
    kitchen->Add("C", true);
    kitchen->queue.DoActions(1);
    // Starts nothing: A is asynchronous and stays active until OnActionComplete(), which uses up
    // the limit of 1.
    kitchen->queue.DoActions(1);
    EXPECT_THAT(kitchen->Take(), ElementsAre("A"));
    kitchen->queue.OnActionComplete(a);
    kitchen->queue.DoActions(1);
    EXPECT_THAT(kitchen->Take(), ElementsAre("end A", "B"));
    double now = 5;
    kitchen->Add("D", true);
    // With a clock the limit is time, not the number of active actions, so C starts although B is
    // still active. The readings go 5, 6, 7; by 7 more than 1.5 has passed, and D must wait.
    kitchen->queue.DoActions(1.5, [&] { return now++; });
    EXPECT_THAT(kitchen->Take(), ElementsAre("C"));
}

TEST(ActionQueueTest, CancelsByIdAndGroup) {
    LogCapture log;
    const auto kitchen = Kitchen::Open();
    const int active = kitchen->Add("active", true);
    kitchen->queue.DoActions();
    const int waiting = kitchen->Add("waiting", false, ActionQueue::EActionStart::LAST, "lunch");
    kitchen->Add("other", false, ActionQueue::EActionStart::LAST, "lunch");
    EXPECT_FALSE(kitchen->queue.IsAllActionsEnded("lunch"));
    // Completing an action that hasn't started is logged as an error and leaves it waiting; its
    // end is told only by the cancelling below.
    kitchen->queue.OnActionComplete(waiting);
    EXPECT_EQ(log.Count(Log::Level::ERROR, "[ActionQueue:kitchen] Unexpected action state: WAITING"), 1);
    kitchen->queue.CancelActions("lunch");
    EXPECT_TRUE(kitchen->queue.IsAllActionsEnded("lunch"));
    // A group that nobody used counts as ended.
    EXPECT_TRUE(kitchen->queue.IsAllActionsEnded("dinner"));
    kitchen->queue.CancelAction(active);
    // A cancelled action may still report back later. That brings neither a second "end" nor a log
    // line, unlike the unknown id below.
    kitchen->queue.OnActionComplete(active);
    // No "all" here, although nothing is left: after a cancellation the next DoActions() tells it.
    EXPECT_THAT(kitchen->Take(), ElementsAre("active", "end waiting", "end other", "end active"));
    EXPECT_EQ(log.Lines().size(), 1u);
    kitchen->queue.OnActionComplete(999);
    EXPECT_EQ(log.Count(Log::Level::WARNING, "[ActionQueue:kitchen] Failed to find action 999"), 1);
}

TEST(ActionQueueTest, CancellingWhatHasEndedChangesNothing) {
    const auto kitchen = Kitchen::Open();
    // Under the default policy the action would have left the queue by now, and there would be
    // nothing to cancel.
    kitchen->queue.SetActionRemovePolicy(ActionQueue::EActionRemovePolicy::UNMANAGED);
    const int a = kitchen->Add("A");
    kitchen->queue.DoActions();
    kitchen->Take();
    kitchen->queue.CancelAction(a);
    EXPECT_THAT(kitchen->Take(), IsEmpty());
}

TEST(ActionQueueTest, TheEndOfAllIsToldAlsoAfterACancelledLastAction) {
    for (const auto policy :
         {ActionQueue::EActionRemovePolicy::ON_ALL_ENDED, ActionQueue::EActionRemovePolicy::ON_ONE_ENDED}) {
        const auto kitchen = Kitchen::Open();
        kitchen->queue.SetActionRemovePolicy(policy);
        const int active = kitchen->Add("active", true);
        kitchen->queue.DoActions();
        kitchen->queue.CancelAction(kitchen->Add("last"));
        kitchen->queue.OnActionComplete(active);
        kitchen->queue.DoActions();
        // Exactly one "all", whether ended actions leave the queue one by one or together.
        EXPECT_EQ(std::ranges::count(kitchen->log, "all"), 1) << EnumText(policy);
        EXPECT_EQ(kitchen->queue._pTotalCount(), 0);
        kitchen->log.clear();
        // This one never starts, so DoActions() finds nothing to run and must still tell the end
        // of all.
        kitchen->queue.CancelAction(kitchen->Add("only"));
        kitchen->queue.DoActions();
        EXPECT_THAT(kitchen->log, ElementsAre("end only", "all")) << EnumText(policy);
    }
}

TEST(ActionQueueTest, AnActionAddedAtTheEndOfAllIsKept) {
    const auto kitchen = Kitchen::Open();
    kitchen->queue._pOnAllActionsEnded.Add(*kitchen, [&] {
        // The size check stops the chain: at the first "all" only "first" has a name, at the next
        // there are two. The queue may be clearing itself at this moment and must not sweep the
        // new action away with the old.
        if (kitchen->names.size() == 1) kitchen->Add("late", true);
    });
    kitchen->Add("first");
    kitchen->queue.DoActions();
    EXPECT_THAT(kitchen->Take(), ElementsAre("first", "end first", "all", "late"));
    // Ids grow and the map is sorted by them, so the last entry is "late".
    kitchen->queue.OnActionComplete(std::prev(kitchen->names.end())->first);
    EXPECT_THAT(kitchen->Take(), ElementsAre("end late", "all"));
}

TEST(ActionQueueTest, ActionsMayResetCancelAndFail) {
    LogCapture log;
    const auto kitchen = Kitchen::Open();
    ActionQueue& queue = kitchen->queue;
    // The queue is emptied under the running action. When that returns, it must neither count as
    // active nor report an end.
    queue.AddAction([&] { queue.Reset(); });
    queue.DoActions();
    EXPECT_EQ(queue._pActiveCount(), 0);
    EXPECT_THAT(kitchen->Take(), IsEmpty());

    int own = 0;
    // own is filled in by the id callback before the action runs, so the action can cancel itself.
    // Its end is told once, not again on return.
    queue.AddAction([&] { queue.CancelAction(own); }, [&](int id) { own = id; });
    queue.DoActions();
    // The action didn't go through Kitchen::Add(), so its id has no name and the lookup yields an
    // empty one.
    EXPECT_THAT(kitchen->Take(), ElementsAre("end ", "all"));

    // One that could not start never reports its end, and must not hold up the others.
    queue.AddAction([] { throw std::runtime_error("burnt"); }, {}, true);
    kitchen->Add("next");
    queue.DoActions(1);
    queue.DoActions(1);
    EXPECT_THAT(kitchen->Take(), ElementsAre("end ", "next", "end next", "all"));
    EXPECT_EQ(log.Count(Log::Level::EXCEPTION, "burnt"), 1);
}

TEST(JobCounterTest, TellsBeginAndEndOfEachBusyPeriod) {
    std::string log;
    const auto note = [&](const char* what) { return Callback<>::Unowned([&log, what] { log += what; }); };
    // The first callback logs "?" if a job already counts when it is called, so "begin " also
    // shows that it comes before the count goes up.
    JobCounter jobs([&] { log += jobs._pHasJobs() ? "?" : "begin "; }, [&] { log += "end "; });
    // An end without a beginning is ignored; the period below still opens and closes normally.
    jobs.EndJob();
    jobs.BeginJob(note("a "));
    jobs.BeginJob(note("b "));
    jobs.EndJob();
    // One of two jobs is still open, so the callbacks given to BeginJob() wait; they run when the
    // last one ends, ahead of "end ".
    EXPECT_EQ(log, "begin ");
    jobs.EndJob();
    EXPECT_EQ(log, "begin a b end ");

    log.clear();
    // Begins a job while the period is closing. The count is already zero, so a new "begin " is
    // told before the old "end ", and "c " is kept for the second period instead of running in
    // this one.
    jobs.BeginJob(Callback<>::Unowned([&] { jobs.BeginJob(note("c ")); }));
    jobs.EndJob();
    EXPECT_TRUE(jobs._pHasJobs());
    jobs.EndJob();
    EXPECT_EQ(log, "begin begin end c end ");
}

TEST(JobCounterTest, MayBeLetGoByItsListener) {
    bool hasEnded = false;
    auto jobs = std::make_shared<JobCounter>([&] { hasEnded = true; });
    // Drops the last pointer to the counter while its EndJob() is still running. What that call
    // needs must live on until the end callback has been told.
    jobs->BeginJob(Callback<>::Unowned([&] { jobs.reset(); }));
    jobs->EndJob();
    EXPECT_TRUE(hasEnded);
}

TEST(AutoEventTest, OneTimeListenersHearTheNextTimeOnly) {
    auto owner = std::make_shared<Kitchen>();
    AutoEvent<int> event;
    event._pOnEvent().Add(*owner, [&](int n) { owner->log.push_back("every " + std::to_string(n)); });
    event._pOnNextEvent().Add(*owner, [&](int n) {
        owner->log.push_back("once " + std::to_string(n));
        // Added while the event is being raised, this listener must wait for the next one: "again
        // 2", not "again 1". By 3 no one-time listener is left.
        event._pOnNextEvent().Add(*owner, [&](int m) { owner->log.push_back("again " + std::to_string(m)); });
    });
    for (int i = 1; i <= 3; ++i) event.OnEvent(i);
    EXPECT_THAT(owner->log, ElementsAre("every 1", "once 1", "every 2", "again 2", "every 3"));

    NullableWeakRef<Kitchen> weak;
    EXPECT_FALSE(weak._pTarget());
    weak._pTarget(owner);
    EXPECT_EQ(weak._pTarget(), owner);
    // The listeners capture owner by reference, so this was the last shared pointer and the weak
    // one must turn up empty.
    owner.reset();
    EXPECT_FALSE(weak._pTarget());
}

// Adds one for each time it runs and never ends by itself. The pointer is taken by value, so the
// counter lives as long as the routine does.
Routine Count(std::shared_ptr<int> steps) {
    while (true) {
        ++*steps;
        co_await NextFrame();
    }
}

TEST(CorountineHelperTest, ARoutineBegunAgainGoesOn) {
    App app;
    EXPECT_FALSE(CorountineHelper::_pExists());
    SceneObject& host = SceneObject::Make("host");
    auto& helper = host.Add<CorountineHelper>();
    host.Add<CorountineHelper>();
    // The second component doesn't take over: the first one stays the instance.
    EXPECT_EQ(CorountineHelper::_pInstance(), Ref<CorountineHelper>(helper));

    const auto steps = std::make_shared<int>(0);
    const Routine routine = helper.BeginCoroutine(Count(steps));
    app.Frame(0.1);
    // The first step is taken when the routine begins, the second in the frame.
    EXPECT_EQ(*steps, 2);
    helper.BeginCoroutine(routine);
    // Read afresh, so the check holds whether or not beginning again takes a step at once.
    const int begunAgain = *steps;
    app.Frame(0.1);
    EXPECT_EQ(*steps, begunAgain + 1);  // one routine, not two
    helper.EndCoroutine(routine);
    app.Frame(0.1);
    EXPECT_EQ(*steps, begunAgain + 1);

    SceneObject::Destroy(host);
    app.Frame(0.1);
    EXPECT_FALSE(CorountineHelper::_pExists());
}

TEST(SurvivorsTest, ForwardersAndMarkedObjectsStay) {
    LogCapture log;
    App app;
    // The objects made below belong to scene 1, which is unloaded later; a Ref to a destroyed
    // object then tests as false.
    ObjectRegistry::Current().SetCurrentScene(1);
    EXPECT_FALSE(RunFromMain::_pDidRunFromMain());
    EXPECT_EQ(log.Count(Log::Level::WARNING, "[RunFromMain] Did not run from Main"), 1);
    const Ref<SceneObject> main = SceneObject::Make("main");
    main->Add<RunFromMain>();
    EXPECT_TRUE(RunFromMain::_pDidRunFromMain());

    const Ref<SceneObject> forwarding = SceneObject::Make("forwarding");
    const Ref<SceneObject> marked = SceneObject::Make("marked");
    marked->Add<DontDestroyOnLoad>();
    int calls = 0;
    auto& forwarder = forwarding->Add<UpdateForwarder>();
    // OnUpdateFunction is still unset in this frame, so the forwarder must put up with an empty
    // function.
    app.Frame(0.1);
    forwarder.OnUpdateFunction = [&] {
        // The function clears the very variable it is called from, so the forwarder must not
        // depend on that variable during the call. Two calls in the frames that follow show that
        // it outlived the unloading and then stopped.
        if (++calls == 2) forwarder.OnUpdateFunction = nullptr;
    };
    ObjectRegistry::Current().Unload(1);
    EXPECT_FALSE(main);
    EXPECT_TRUE(marked);
    app.RunFor(0.5, 0.1);
    EXPECT_EQ(calls, 2);
}

}  // namespace
