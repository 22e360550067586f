#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/jobs/AutoEvent.h"
#include "core/jobs/JobManager.h"
#include "core/singletons/TovixMonoSingleton.h"

class InitialisationObject;

/// Runs the start-up jobs of all scenes: each starts once those that it waits for have finished.
///
/// With _orderByNumberPrefix, jobs whose objects are named "1 Sound", "1.2 Adverts", "1.10 Store" run in the order of
/// their numbers, one after the other; the others do not wait for them.
class InitialisationFacade final : public TovixMonoSingleton<InitialisationFacade>, public JobManager::IOwner {
public:
    /// As of the last frame: jobs made since then are not counted yet.
    bool _pHasFinished() const { return !_jobManager || _jobManager->_pHasAllJobsFinished(); }
    /// The next time that all jobs have finished; each listener is called once. Ask _pHasFinished first: when all jobs
    /// are done within their first frame, nobody is told.
    Event<>& _pOnFinished() { return _onFinished._pOnNextEvent(); }

    void addToQueue(Ref<InitialisationObject> object);
    void removeFromQueue(Ref<InitialisationObject> object);

    std::string _pName() const override { return "InitialisationFacade"; }
    bool _pCanStartJobs() const override { return _queueStartTime > 0; }

    void OnStart() override;
    void OnUpdate() override;

    /// "1.2 Adverts" comes before "1.10 Store"; names without a number come first.
    static bool IsBefore(std::string_view a, std::string_view b);

protected:
    void OnInitialise() override;

private:
    void SortByNumberPrefix();

    bool _orderByNumberPrefix = false;
    float _queueStartTime = 0;
    double _nextReminderTime = 0;
    std::unique_ptr<JobManager> _jobManager;
    std::vector<Ref<InitialisationObject>> _objects;
    TovixEngine::AutoEvent<> _onFinished;

    FIELDS(TovixMonoSingleton<InitialisationFacade>, _orderByNumberPrefix)
};
