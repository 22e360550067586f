/*
 * Runs start-up jobs through real frames and checks in which order they start, when the runner
 * counts as finished and who is told. SlowService is a job itself, while Promoter becomes one
 * through an InitialisationProxy; both enter their names in startOrder as they start. The tests
 * load a scene or make jobs by hand, let app run its frames and then compare that list, the
 * runner's state and the captured log.
 */
#include <gmock/gmock.h>

#include "core/pools/ObjectPoolProject.h"
#include "core/startup/InitialisationFacade.h"
#include "core/startup/InitialisationProxy.h"
#include "platform/frame/App.h"
#include "platform/object/Registration.h"
#include "platform/scene/Scenes.h"

using testing::ElementsAre;

namespace {

PerRun<std::vector<std::string>> startOrder;

/// Takes some frames, and may not be able to start at first.
class SlowService final : public InitialisationObject {
public:
    int refusals = 0;
    int frames = 1;

protected:
    void startInitialising() override {
        // A refusal leaves the state as it was and enters no name, so the runner has to ask again.
        // With refusals = 2 the first two calls return here and the third starts the job.
        if (refusals-- > 0) return;
        startOrder->push_back(Name());
        _currentState = InitialisationState::INITIALISING;
    }
    InitialisationState updateInitialisation() override {
        // Counts down before comparing: frames = 3 gives INITIALISING twice and FINISHED on the
        // third update, and the default of 1 finishes on the first.
        return --frames > 0 ? InitialisationState::INITIALISING : InitialisationState::FINISHED;
    }

private:
    FIELDS(InitialisationObject, refusals, frames)
};
REGISTER(SlowService)

/// A customer is there as soon as the pools are.
class Promoter final : public Component, public InitialisationProxy::ITarget {
public:
    Ref<SceneObject> customer;
    // Starts as FINISHED, so a WAITING_TO_START seen later has come through the setter.
    InitialisationState state = InitialisationState::FINISHED;

    InitialisationState _pInitialisationState() const override { return state; }
    void _pInitialisationState(InitialisationState newState) override { state = newState; }
    void OnStartInitialising() override {
        startOrder->push_back(Name());
        customer = ObjectPoolProject::GetObjectFromPool(ePooledObjects::CUSTOMER);
        state = InitialisationState::FINISHED;
    }
    InitialisationState OnUpdateInitialising() override { return state; }

private:
    FIELDS(Component)
};
REGISTER(Promoter)

class StartupTest : public testing::Test {
protected:
    StartupTest() { Resources::AddFolder("tests/core/data"); }
    static SlowService& MakeJob(const char* name, SceneObject* parent = nullptr) {
        return SceneObject::Make(name, parent).Add<SlowService>();
    }
    static bool HasFinished() { return InitialisationFacade::_pInstance()->_pHasFinished(); }

    App app;
    LogCapture log;
};

TEST_F(StartupTest, ACafeComesUpInTheOrderOfItsNumbers) {
    ASSERT_TRUE(Scenes::Load("startup"));
    EXPECT_FALSE(ObjectRegistry::Find<Promoter>()->customer);
    // The scene's list has the first pool, CUSTOMER.
    for (int i = 1; i < static_cast<int>(ePooledObjects::NUM_POOLS); ++i) {
        SceneObject& pool = SceneObject::Copy(*Resources::Template("pool"));
        pool.SetName(EnumText(static_cast<ePooledObjects>(i)));
        pool.SetParent(&ObjectPoolProject::_pInstance()->Object());
    }
    int finished = 0;
    InitialisationFacade::_pInstance()->_pOnFinished().Add(Owner(), [&] { ++finished; });

    ASSERT_TRUE(app.RunUntil([&] { return finished > 0; }, 5));
    // The parts between the dots count as numbers: 2 comes before 10, though as text "1.10" would
    // sort before "1.2". Music has no number and goes first.
    EXPECT_THAT(*startOrder, ElementsAre("Music", "1 Settings", "1.2 Adverts", "1.10 Store", "3 Promoter"));
    EXPECT_TRUE(ObjectPoolProject::_pInstance()->_pPoolsReadyForUse());
    for (int i = 0; i < static_cast<int>(ePooledObjects::NUM_POOLS); ++i) {
        EXPECT_TRUE(ObjectPoolProject::GetObjectFromPool(static_cast<ePooledObjects>(i))) << i;
    }
    EXPECT_TRUE(ObjectRegistry::Find<Promoter>()->customer);
    EXPECT_EQ(log.Problems(), "");

    // The runner stays, and starts the jobs of the next scene, too.
    ASSERT_TRUE(Scenes::Load("self_returning"));
    // Adds 10 rather than 1 to tell the two listeners apart: 1 + 10 = 11 means that the first was
    // not called again, which would have given 12.
    InitialisationFacade::_pInstance()->_pOnFinished().Add(Owner(), [&] { finished += 10; });
    ASSERT_TRUE(app.RunUntil([&] { return finished > 1; }, 5));
    EXPECT_EQ(finished, 11);
    EXPECT_EQ(log.Problems(), "");
}

TEST_F(StartupTest, SortsNamesByTheirDottedNumbers) {
    // Compared in all 49 pairs, an entry with itself included, which must not be before itself.
    // "2" precedes "2.0.1" because a missing part counts as zero.
    const std::vector<std::string> ordered = {"Sound", "1", "1.2 a", "1.10", "2", "2.0.1", "10"};
    for (std::size_t i = 0; i < ordered.size(); ++i) {
        for (std::size_t j = 0; j < ordered.size(); ++j) {
            EXPECT_EQ(InitialisationFacade::IsBefore(ordered[i], ordered[j]), i < j)
                << ordered[i] << ", " << ordered[j];
        }
    }
    // Neither name of a pair may come before the other: the text behind the number, leading zeros
    // and closing zero parts or dots make no difference.
    const std::pair<const char*, const char*> equal[] = {
        {"3 A", "3 B"}, {"1", "1.0"}, {"01", "1"}, {"A", ""}, {"1.0.", "1"}};
    for (const auto& [a, b] : equal) {
        EXPECT_FALSE(InitialisationFacade::IsBefore(a, b) || InitialisationFacade::IsBefore(b, a)) << a << ", " << b;
    }
}

TEST_F(StartupTest, AJobThatGoesReleasesTheOthers) {
    SlowService& stuck = MakeJob("Stuck");
    stuck.frames = 1000000;
    app.RunFor(11);
    EXPECT_FALSE(HasFinished());
    // One message in eleven seconds, not one per frame.
    EXPECT_EQ(log.Count(Log::Level::INFO, "Still waiting for Stuck"), 1);
    // The job goes while it is still running, so it will never report FINISHED; the runner must
    // drop it or wait for good.
    SceneObject::Destroy(stuck.Object());
    app.RunFor(0.1);
    EXPECT_TRUE(HasFinished());
}

TEST_F(StartupTest, AListenerThatAsksAgainIsToldNextTime) {
    int told = 0;
    MakeJob("First").frames = 3;
    const Ref<InitialisationFacade> runner = InitialisationFacade::_pInstance();
    // The inner listener is added while the runner is telling its listeners. It must wait for the
    // next finish, hence 0 after the first job and 1 after the second.
    runner->_pOnFinished().Add(Owner(), [&] { runner->_pOnFinished().Add(Owner(), [&] { ++told; }); });
    app.RunFor(1);
    EXPECT_TRUE(HasFinished());
    EXPECT_EQ(told, 0);
    MakeJob("Second").frames = 3;
    app.RunFor(1);
    EXPECT_EQ(told, 1);
}

TEST_F(StartupTest, AProxyWithoutAProperTargetStaysOut) {
    ASSERT_TRUE(Scenes::Load("bad_proxy"));
    EXPECT_EQ(log.Count(Log::Level::ERROR, "[InitialisationProxy] Target script 'StartUp/Wrong/"), 1);
    app.RunFor(0.1);
    EXPECT_TRUE(HasFinished());
}

TEST_F(StartupTest, EqualNumbersKeepTheirOrderAndALaterSceneHasAChainOfItsOwn) {
    ASSERT_TRUE(Scenes::Load("first_jobs"));
    app.RunFor(1);
    // Sound stays before Music, as equal numbers are not sorted by their text. The exchange also
    // empties the list for the next scene.
    EXPECT_THAT(std::exchange(*startOrder, {}), ElementsAre("1 Screens", "2 Sound", "2 Music"));
    for (int visit = 0; visit < 2; ++visit) {
        ASSERT_TRUE(Scenes::Load("later_jobs"));
        app.RunFor(1);
        EXPECT_THAT(std::exchange(*startOrder, {}), ElementsAre("101 Pools", "102 Tables"));
    }
}

TEST_F(StartupTest, AProxyResetsItsTargetAndReleasesItWhenItGoes) {
    ASSERT_TRUE(Scenes::Load("startup"));
    const Ref<Promoter> promoter = ObjectRegistry::Find<Promoter>();
    EXPECT_EQ(promoter->state, InitialisationState::WAITING_TO_START);
    // Removes just the proxy; Promoter lives on and must not be left waiting.
    SceneObject::Destroy(*promoter->Get<InitialisationProxy>());
    app.Frame(0.02);
    EXPECT_EQ(promoter->state, InitialisationState::FINISHED);
    // OnStartInitialising ends in FINISHED too, but fetches a customer; none here points to a
    // release without a start.
    EXPECT_FALSE(promoter->customer);
}

}  // namespace
