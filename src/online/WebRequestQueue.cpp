#include "online/WebRequestQueue.h"

namespace TovixEngine {

WebRequestQueue::WebRequestQueue(std::string name)
    : _actionQueue(std::move(name)),
      _isPausedRequests([this](bool isPaused) { _isPaused = isPaused; }, [this] { return _isPaused; }, false,
                        BooleanStateRequests::ERequestField::SOURCE) {}

int WebRequestQueue::SendRequest(const std::shared_ptr<IWebRequest>& request, const Identity& groupId) {
    return AddRequest(request, ActionQueue::EActionStart::LAST, groupId);
}

int WebRequestQueue::SendRequestNext(const std::shared_ptr<IWebRequest>& request, const Identity& groupId) {
    return AddRequest(request, ActionQueue::EActionStart::NEXT, groupId);
}

int WebRequestQueue::SendRequestNow(const std::shared_ptr<IWebRequest>& request, const Identity& groupId) {
    return AddRequest(request, ActionQueue::EActionStart::NOW, groupId);
}

int WebRequestQueue::AddRequest(const std::shared_ptr<IWebRequest>& request, ActionQueue::EActionStart start,
                                const Identity& groupId) {
    // The listener must be there before the request can start: some report inside Send.
    const auto onActionAdded = [this, &request](int id) {
        request->_pOnResult(*this, [this, id] { _actionQueue.OnActionComplete(id); });
    };
    return _actionQueue.AddAction([request] { request->Send(); }, onActionAdded, true, request->ToString(), groupId,
                                  start);
}

void WebRequestQueue::CancelRequests(const Identity& groupId) {
    if (groupId) {
        _actionQueue.CancelActions(groupId);
    } else {
        _actionQueue.Reset();
    }
}

void WebRequestQueue::PauseRequests(bool wantPaused, const Identity& requester) {
    _isPausedRequests.RequestState(wantPaused, requester, BooleanStateRequests::DEFAULT_PRIORITY, true);
}

void WebRequestQueue::Update() {
    if (!_isPaused) _actionQueue.DoActions([this] { return _canStartNextRequest(); });
}

}  // namespace TovixEngine
