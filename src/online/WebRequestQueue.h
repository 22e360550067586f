#pragma once

#include <functional>
#include <memory>
#include <string>

#include "core/jobs/ActionQueue.h"
#include "core/jobs/BooleanStateRequests.h"
#include "online/IWebRequest.h"

namespace TovixEngine {

/// Sends requests in order, so many at a time. Whoever owns it calls Update once a frame, and holds it by a shared
/// pointer. How a request ends does not matter here, only that it reports.
class WebRequestQueue : public std::enable_shared_from_this<WebRequestQueue> {
public:
    explicit WebRequestQueue(std::string name);

    /// Each with the number that sending gave. Cancelled requests end, too.
    Event<int>& _pOnRequestSent() { return _actionQueue._pOnActionStarted; }
    Event<int>& _pOnResponseReceived() { return _actionQueue._pOnActionEnded; }
    Event<>& _pOnAllResponsesReceived() { return _actionQueue._pOnAllActionsEnded; }

    /// Counts from the next Update. A negative one is no limit.
    void SetMaxConcurrentDownloads(int maxConcurrent) { _maxConcurrent = maxConcurrent; }

    /// Each answers the request's number. The group may be nothing.
    int SendRequest(const std::shared_ptr<IWebRequest>& request, const Identity& groupId = {});
    /// Before all that wait.
    int SendRequestNext(const std::shared_ptr<IWebRequest>& request, const Identity& groupId = {});
    /// At once, whatever the limit and the pauses.
    int SendRequestNow(const std::shared_ptr<IWebRequest>& request, const Identity& groupId = {});

    /// One that waits is never sent. One on its way goes on and reports to its own listeners, but no longer counts
    /// here.
    void CancelRequest(int requestId) { _actionQueue.CancelAction(requestId); }
    /// Without a group, all are forgotten and nobody is told.
    void CancelRequests(const Identity& groupId = {});
    bool IsAllResponsesReceived(const Identity& groupId = {}) const { return _actionQueue.IsAllActionsEnded(groupId); }

    /// While anyone wants a pause, nothing more is sent. What is on its way goes on.
    void PauseRequests(bool wantPaused, const Identity& requester);
    void Update();

private:
    int AddRequest(const std::shared_ptr<IWebRequest>& request, ActionQueue::EActionStart start,
                   const Identity& groupId);
    bool _canStartNextRequest() const { return _maxConcurrent < 0 || _actionQueue._pActiveCount() < _maxConcurrent; }

    ActionQueue _actionQueue;
    int _maxConcurrent = 1;
    bool _isPaused = false;
    BooleanStateRequests _isPausedRequests;
};

}  // namespace TovixEngine
