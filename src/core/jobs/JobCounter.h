#pragma once

#include <functional>
#include <memory>

#include "platform/object/Callback.h"

namespace TovixEngine {

/// Counts open jobs and tells when the first one begins and when the last one has ended.
/// One that must outlive its maker, as others still report to it, is held by a shared pointer.
class JobCounter : public std::enable_shared_from_this<JobCounter> {
public:
    using Action = std::function<void()>;

    explicit JobCounter(Action onEnd) : JobCounter({}, std::move(onEnd)) {}
    JobCounter(Action onBegin, Action onEnd);

    bool _pHasJobs() const { return _count > 0; }
    /// The callback comes once, when the last job has ended. With the first job, onBegin runs before anything counts.
    void BeginJob(Callback<> onNextEnd = {});
    /// Nothing happens when no job is open. Whoever is told of the end may begin jobs again, so onEnd can run while
    /// some are open.
    void EndJob();

private:
    int _count = 0;
    Action _onBegin;
    Action _onEnd;
    CallbackList<> _onNextEnd;
};

}  // namespace TovixEngine
