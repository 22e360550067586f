/*
 * Checks the order in which JobManager starts, updates and finishes jobs by comparing a text diary
 * with expected lines. Jobs write their own updates into it, while listeners on the manager's
 * events write the rest, so a single list shows how both interleave. A test sets up jobs and
 * dependencies, then steps the manager through Pass(), which empties the diary, runs one update
 * and returns what was written.
 */
#include <gmock/gmock.h>

#include "core/jobs/JobManager.h"
#include "platform/base/Log.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

using Diary = std::vector<std::string>;

// A job steered from the test: counters decide when it starts and finishes, and a hook lets it act
// on the manager from inside Start().
class Task final : public Referable, public JobManager::IJob {
public:
    Task(std::string name, Diary& diary) : _name(std::move(name)), _diary(diary) {}

    // Start() compares before it decrements, so with 2 the calls answer false, false, true.
    int refusals = 0;
    int updates = 1;
    std::function<void()> onStart;

    std::string _pName() const override { return _name; }
    bool Start() override {
        // The hook runs before the refusal count is touched, so one that throws leaves the count
        // as it was.
        if (onStart) onStart();
        return refusals-- <= 0;
    }
    void Update() override {
        _diary.push_back("update " + _name);
        --updates;
    }
    bool _pIsFinished() const override { return updates <= 0; }

private:
    std::string _name;
    Diary& _diary;
};

class Foreman final : public Referable, public JobManager::IOwner {
public:
    bool canStart = true;
    std::string _pName() const override { return "Foreman"; }
    bool _pCanStartJobs() const override { return canStart; }
};

class JobManagerTest : public testing::Test {
protected:
    JobManagerTest() {
        const auto note = [this](const char* what) {
            return [this, what](JobManager::IJob& job) { diary.push_back(what + job._pName()); };
        };
        manager._pOnJobStarting().Add(Owner(), note("starting "));
        manager._pOnJobStarted().Add(Owner(), note("started "));
        manager._pOnJobFinished().Add(Owner(), note("finished "));
        manager._pOnAllJobsFinished().Add(Owner(), [this] { diary.push_back("all"); });
    }
    Diary Pass() {
        diary.clear();
        manager.Update();
        return diary;
    }
    // Must stay ahead of the tasks, which are built with a reference to it.
    Diary diary;
    Foreman foreman;
    JobManager manager{foreman};
    Task a{"a", diary};
    Task b{"b", diary};
};

TEST_F(JobManagerTest, RunsAJobThatIsDoneAtOnceInOnePass) {
    manager.RegisterJob(a, true);
    // Registration alone doesn't make this false; only a pass that leaves work over does. For the
    // same reason no "all" follows below.
    EXPECT_TRUE(manager._pHasAllJobsFinished());
    EXPECT_THAT(Pass(), ElementsAre("starting a", "started a", "update a", "finished a"));
    EXPECT_TRUE(manager._pHasAllJobsFinished());
    EXPECT_THAT(Pass(), IsEmpty());
}

TEST_F(JobManagerTest, AsksAgainUntilAJobStartsAndTellsWhenAllHaveFinished) {
    a.refusals = 2;
    // Two passes are refused; the third starts the job and takes updates from 2 to 1, the fourth
    // brings it to 0.
    a.updates = 2;
    manager.RegisterJob(a, true);
    EXPECT_THAT(Pass(), ElementsAre("starting a"));
    EXPECT_FALSE(manager._pHasAllJobsFinished());
    EXPECT_THAT(Pass(), ElementsAre("starting a"));
    EXPECT_THAT(Pass(), ElementsAre("starting a", "started a", "update a"));
    EXPECT_THAT(Pass(), ElementsAre("update a", "finished a", "all"));
}

TEST_F(JobManagerTest, StartsDependentJobsInTheSamePassOnlyWhenTheyStandLater) {
    manager.RegisterJob(b, true);
    manager.RegisterJob(a, true);
    // b waits for a but was registered first, so the pass has gone by b when a finishes, and b
    // starts one pass later.
    manager.AddDependency(b, a);
    EXPECT_THAT(Pass(), ElementsAre("starting a", "started a", "update a", "finished a"));
    EXPECT_EQ(manager.DescribeUnfinishedJobs(), "b");
    EXPECT_THAT(Pass(), ElementsAre("starting b", "started b", "update b", "finished b", "all"));
}

TEST_F(JobManagerTest, WaitsForADependencyThatWasNeverEnabled) {
    manager.RegisterJob(a, true);
    manager.AddDependency(a, b);
    // Adding the pair twice counts once: a single RemoveDependency() below sets a free.
    manager.AddDependency(a, b);
    EXPECT_THAT(Pass(), IsEmpty());
    // b was never registered, yet as a dependency it is known and listed as unfinished. That also
    // holds back "all" until it has run.
    EXPECT_EQ(manager.DescribeUnfinishedJobs(), "a (after b), b");
    manager.RemoveDependency(a, b);
    EXPECT_THAT(Pass(), ElementsAre("starting a", "started a", "update a", "finished a"));
    manager.EnableJob(b);
    EXPECT_THAT(Pass(), ElementsAre("starting b", "started b", "update b", "finished b", "all"));
}

TEST_F(JobManagerTest, FinishesOnlyAfterADependencyThatCameLate) {
    a.updates = 2;
    b.updates = 3;
    manager.RegisterJob(a, true);
    manager.RegisterJob(b, true);
    Pass();
    manager.AddDependency(a, b);
    // a has used up its updates here but may not finish before b. It isn't updated again while it
    // waits, and as it stands before b it finishes one pass after b.
    EXPECT_THAT(Pass(), ElementsAre("update a", "update b"));
    EXPECT_THAT(Pass(), ElementsAre("update b", "finished b"));
    EXPECT_THAT(Pass(), ElementsAre("finished a", "all"));
}

TEST_F(JobManagerTest, StartsNothingWhileTheOwnerForbidsIt) {
    a.updates = 2;
    manager.RegisterJob(a, true);
    Pass();
    manager.RegisterJob(b, true);
    // Only starting is forbidden: a is already running, so it is still updated and finished.
    foreman.canStart = false;
    EXPECT_THAT(Pass(), ElementsAre("update a", "finished a"));
    EXPECT_FALSE(manager._pHasAllJobsFinished());
}

TEST_F(JobManagerTest, SkipsNobodyWhenAJobRemovesOthersOrItself) {
    Task c("c", diary);
    manager.RegisterJob(a, true);
    manager.RegisterJob(b, true);
    manager.RegisterJob(c, true);
    b.updates = 2;
    // Runs in the middle of the pass. b is gone when its Start() returns, so no "started b"
    // follows, and c must still get its turn.
    b.onStart = [&] {
        manager.UnregisterJob(a);
        manager.UnregisterJob(b);
    };
    EXPECT_THAT(Pass(), ElementsAre("starting a", "started a", "update a", "finished a", "starting b", "starting c",
                                    "started c", "update c", "finished c"));
    EXPECT_TRUE(manager._pHasAllJobsFinished());
}

TEST_F(JobManagerTest, ReleasesThoseWhoWaitForARemovedJob) {
    // Too many updates to finish by itself here, so only the removal can release a.
    b.updates = 100;
    manager.RegisterJob(a, true);
    manager.RegisterJob(b, true);
    manager.AddDependency(a, b);
    Pass();
    manager.UnregisterJob(b);
    EXPECT_THAT(Pass(), ElementsAre("starting a", "started a", "update a", "finished a", "all"));
}

TEST_F(JobManagerTest, CountsAJobThatThrowsAsUnfinished) {
    LogCapture log;
    a.onStart = [] { throw std::runtime_error("no network"); };
    manager.RegisterJob(a, true);
    manager.RegisterJob(b, true);
    // After the throw a gets no "started" line, and the pass goes on with b.
    EXPECT_THAT(Pass(), ElementsAre("starting a", "starting b", "started b", "update b", "finished b"));
    EXPECT_FALSE(manager._pHasAllJobsFinished());
    EXPECT_EQ(log.Count(Log::Level::EXCEPTION, "no network"), 1);
}

}  // namespace
