/*
 * Takes registered jobs through their states, one pass per Update, and raises events on the way.
 * The entries in _jobs are shared pointers, and dependencies are weak pointers to the same
 * entries, so a dropped entry holds nobody back. Jobs and listeners may call back into the manager
 * during a pass; the list can then grow, but entries are erased only after the loop.
 */
#include "core/jobs/JobManager.h"

#include <algorithm>

#include "platform/object/Errors.h"

bool JobManager::JobData::_pHasUnfinishedDependencies() const {
    return std::ranges::any_of(_dependencies, [](const std::weak_ptr<JobData>& dependency) {
        const std::shared_ptr<JobData> data = dependency.lock();
        // An unregistered dependency counts as done: its entry is gone, or its _job is empty and
        // IsUnfinished is false.
        return data && data->IsUnfinished();
    });
}

std::shared_ptr<JobManager::JobData> JobManager::Find(const Ref<IJob>& job) const {
    if (!job) return nullptr;
    const auto found = std::ranges::find(_jobs, job, [](const auto& data) { return data->_job; });
    return found == _jobs.end() ? nullptr : *found;
}

void JobManager::RegisterJob(Ref<IJob> job, bool isEnabled) {
    if (!job) return;
    if (!Find(job)) _jobs.push_back(std::make_shared<JobData>(JobData{job}));
    if (isEnabled) EnableJob(job);
}

void JobManager::EnableJob(Ref<IJob> job) {
    const auto data = Find(job);
    // Only from NULL_, so enabling a job again does not restart one that runs or has finished.
    if (data && data->_state == EJobState::NULL_) data->_state = EJobState::WAITING_TO_START;
}

void JobManager::UnregisterJob(Ref<IJob> job) {
    const auto data = Find(job);
    if (!data) return;
    data->_job = {};
    data->_state = EJobState::NULL_;
    // Erasing during a pass would shift the entries under the index in Update and skip one. Until
    // the pass ends the emptied entry stays in the list.
    if (!_isInPass) ForgetUnregistered();
}

void JobManager::AddDependency(Ref<IJob> job, Ref<IJob> dependency) {
    const auto data = Find(job);
    if (!data || !dependency) return;
    // Must come before Find below, which would give null for an unknown job. A dependency that is
    // new here is not enabled yet.
    RegisterJob(dependency, false);
    // Keeps one entry per dependency, however often it is added.
    RemoveDependency(job, dependency);
    data->_dependencies.push_back(Find(dependency));
}

void JobManager::RemoveDependency(Ref<IJob> job, Ref<IJob> dependency) {
    const auto data = Find(job);
    const auto other = Find(dependency);
    if (data && other) std::erase_if(data->_dependencies, [&](const auto& entry) { return entry.lock() == other; });
}

void JobManager::Update() {
    const int numUnfinishedBefore = _numUnfinishedJobs;
    _isInPass = true;
    for (std::size_t i = 0; i < _jobs.size(); ++i) {  // jobs may register others
        // Holds the entry itself, as a job that registers another can make the vector move its
        // storage.
        const std::shared_ptr<JobData> data = _jobs[i];
        if (data->IsUnfinished()) Guarded("a job", [&] { UpdateJob(*data); });
    }
    _isInPass = false;
    ForgetUnregistered();
    _numUnfinishedJobs =
        static_cast<int>(std::ranges::count_if(_jobs, [](const auto& data) { return data->IsUnfinished(); }));
    if (numUnfinishedBefore != 0 && _numUnfinishedJobs == 0) _onAllJobsFinished.Raise();
}

void JobManager::UpdateJob(JobData& data) {
    // Anything called here may unregister the job, which takes its state back to NULL.
    const Ref<IJob> job = data._job;
    const bool canStart = !_owner || _owner->_pCanStartJobs();
    // A job listed before its dependency sees it finished only in the next pass.
    if (canStart && data._state == EJobState::WAITING_TO_START && !data._pHasUnfinishedDependencies()) {
        _onJobStarting.Raise(*job);
        if (job->Start() && data._state == EJobState::WAITING_TO_START) {
            data._state = EJobState::RUNNING;
            // Provisional, as Update counts anew after the loop. Until then it keeps
            // _pHasAllJobsFinished false for listeners.
            ++_numUnfinishedJobs;
            _onJobStarted.Raise(*job);
        }
    }
    if (data._state == EJobState::RUNNING) {
        job->Update();
        if (data._state == EJobState::RUNNING && job->_pIsFinished()) TryFinish(data, *job);
    } else if (data._state == EJobState::WAITING_TO_FINISH) {
        TryFinish(data, *job);
    }
}

void JobManager::TryFinish(JobData& data, IJob& job) {
    if (data._pHasUnfinishedDependencies()) {
        // Dependencies can be added while a job runs. From here on the job gets no more Update
        // calls, just this check in each pass.
        data._state = EJobState::WAITING_TO_FINISH;
    } else {
        data._state = EJobState::FINISHED;
        _onJobFinished.Raise(job);
    }
}

void JobManager::ForgetUnregistered() {
    std::erase_if(_jobs, [](const auto& data) { return !data->_job; });
}

std::string JobManager::DescribeUnfinishedJobs() const {
    std::string text;
    for (const auto& data : _jobs) {
        if (!data->IsUnfinished()) continue;
        text += (text.empty() ? "" : ", ") + data->_job->_pName();
        for (const auto& dependency : data->_dependencies) {
            const auto other = dependency.lock();
            if (!other || !other->IsUnfinished()) continue;
            text += " (after " + other->_job->_pName() + ")";
            break;
        }
    }
    return text;
}
