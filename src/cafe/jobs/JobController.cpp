/*
 * Moves shared ownership of a job into the queue and out again, so the queue keeps no reference to
 * a job once it is taken.
 */
#include "cafe/jobs/JobController.h"

#include <utility>

#include "platform/object/Registration.h"

REGISTER(JobController)

void JobController::AddJob(std::shared_ptr<JobBase> job) { _jobs.push(std::move(job)); }

std::shared_ptr<JobBase> JobController::GetJob() {
    if (_jobs.empty()) return nullptr;
    std::shared_ptr<JobBase> oldest = std::move(_jobs.front());
    _jobs.pop();
    return oldest;
}
