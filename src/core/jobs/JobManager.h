#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/base/Enum.h"
#include "platform/object/Event.h"
#include "platform/object/Ref.h"

/// Starts jobs when those they depend on have finished, and asks each running one, once a pass, whether it is done.
/// It waits for ever: a job that never starts or ends, or a circle of dependencies, keeps the rest waiting.
class JobManager {
public:
    MEMBER_ENUM(EJobState, NULL_ = 0, WAITING_TO_START, RUNNING, WAITING_TO_FINISH, FINISHED)

    /// A component (or asset) that can be run as a job.
    class IJob {
    public:
        virtual ~IJob() = default;
        virtual std::string _pName() const = 0;
        /// False when it cannot start yet; it is asked again in the next pass.
        virtual bool Start() = 0;
        /// Once a pass while it runs, the first time right after its start.
        virtual void Update() = 0;
        virtual bool _pIsFinished() const = 0;
    };

    class IOwner {
    public:
        virtual ~IOwner() = default;
        virtual std::string _pName() const = 0;
        /// While false, running jobs go on, but none starts.
        virtual bool _pCanStartJobs() const = 0;
    };

    explicit JobManager(Ref<IOwner> owner) : _owner(owner) {}

    /// With every attempt to start a job, also those that fail.
    Event<IJob&>& _pOnJobStarting() { return _onJobStarting; }
    Event<IJob&>& _pOnJobStarted() { return _onJobStarted; }
    Event<IJob&>& _pOnJobFinished() { return _onJobFinished; }
    /// When the last job has finished, unless all began and ended within one pass: ask _pHasAllJobsFinished first.
    Event<>& _pOnAllJobsFinished() { return _onAllJobsFinished; }
    /// As of the last pass: true before the first one.
    bool _pHasAllJobsFinished() const { return _numUnfinishedJobs == 0; }
    std::string _pOwnerName() const { return _owner ? _owner->_pName() : "[no owner]"; }
    std::string _pLogTag() const { return "[JobManager:" + _pOwnerName() + "] "; }

    /// A job that is not enabled does not start, and so keeps those waiting that depend on it.
    void RegisterJob(Ref<IJob> job, bool isEnabled);
    void EnableJob(Ref<IJob> job);
    /// Releases the jobs that wait for it.
    void UnregisterJob(Ref<IJob> job);
    void AddDependency(Ref<IJob> job, Ref<IJob> dependency);
    void RemoveDependency(Ref<IJob> job, Ref<IJob> dependency);

    /// One pass over all jobs, in the order in which they were registered.
    void Update();

    /// "Adverts (after Consent), Sound": what has not finished, for log lines.
    std::string DescribeUnfinishedJobs() const;

private:
    struct JobData {
        Ref<IJob> _job;  // empty once it is no longer registered
        EJobState _state = EJobState::NULL_;
        std::vector<std::weak_ptr<JobData>> _dependencies;

        bool IsUnfinished() const { return _job && _state != EJobState::FINISHED; }
        bool _pHasUnfinishedDependencies() const;
    };

    std::shared_ptr<JobData> Find(const Ref<IJob>& job) const;
    void UpdateJob(JobData& data);
    void TryFinish(JobData& data, IJob& job);
    void ForgetUnregistered();

    Ref<IOwner> _owner;
    std::vector<std::shared_ptr<JobData>> _jobs;
    Event<IJob&> _onJobStarting;
    Event<IJob&> _onJobStarted;
    Event<IJob&> _onJobFinished;
    Event<> _onAllJobsFinished;
    int _numUnfinishedJobs = 0;
    bool _isInPass = false;
};
