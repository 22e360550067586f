#pragma once

#include <memory>
#include <queue>

#include "core/singletons/WithInstance.h"
#include "platform/object/Component.h"

class JobBase;

/// The café's one queue of work for waiters: strictly first in, first out, whatever the priorities.
///
///     JobController::_pInstance()->AddJob(std::make_shared<PayBillJob>(tile));
class JobController final : public WithInstance<JobController> {
public:
    void AddJob(std::shared_ptr<JobBase> job);
    /// Takes the oldest out; none when the queue is empty.
    std::shared_ptr<JobBase> GetJob();

private:
    std::queue<std::shared_ptr<JobBase>> _jobs;

    FIELDS(Component)
};
