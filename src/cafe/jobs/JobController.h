#pragma once

#include <memory>
#include <queue>

#include "platform/base/PerRun.h"
#include "platform/object/Component.h"

class JobBase;

/// The café's one queue of work for waiters: strictly first in, first out, whatever the priorities.
///
///     JobController::_pInstance()->AddJob(std::make_shared<PayBillJob>(tile));
class JobController final : public Component {
public:
    static Ref<JobController> _pInstance() { return _instance; }

    void AddJob(std::shared_ptr<JobBase> job);
    /// Takes the oldest out; none when the queue is empty.
    std::shared_ptr<JobBase> GetJob();

    void OnCreate() override;
    void OnDestroy() override;

private:
    static inline PerRun<Ref<JobController>> _instance;

    std::queue<std::shared_ptr<JobBase>> _jobs;

    FIELDS(Component)
};
