/*
 * Folds a list of requests and a default into one boolean and passes it on through two callbacks.
 * Each change that alters the list or the default ends in Refresh, which folds the list anew and
 * compares the result with what _getState reports, so no result is stored here. _requestIdFields
 * decides which request a new one replaces and which one a withdrawal hits.
 */
#include "core/jobs/BooleanStateRequests.h"

#include <algorithm>
#include <limits>

#include "platform/base/Log.h"

BooleanStateRequests::BooleanStateRequests(DSetState setState, DGetState getState, bool defaultState,
                                           ERequestField requestIdFields)
    : _setState(std::move(setState)),
      _getState(std::move(getState)),
      _defaultState(defaultState),
      _requestIdFields(requestIdFields) {
    // The list is still empty here, so the fold gives the default. Both callbacks must be ready to
    // run during construction.
    Refresh();
}

void BooleanStateRequests::RequestState(bool wantRequest, const Identity& source, int priority, bool wantState) {
    if (wantRequest) {
        AddRequest({source, priority, wantState});
    } else {
        RemoveRequest({source, priority, wantState});
    }
}

void BooleanStateRequests::SetDefaultState(bool defaultState) {
    _defaultState = defaultState;
    Refresh();
}

void BooleanStateRequests::Clear() {
    _requests.clear();
    Refresh();
}

void BooleanStateRequests::ForEachStateRequest(
    const std::function<void(const Identity& source, int priority, bool state)>& action) const {
    if (!action) return;
    // A copy, as an action that files or withdraws requests changes _requests and would invalidate
    // the iterators of a loop over it.
    const auto requests = _requests;
    for (const Request& request : requests) action(request._source, request._priority, request._state);
}

bool BooleanStateRequests::ResolveConflict(int /*priority*/) { return _defaultState; }

std::vector<BooleanStateRequests::Request>::iterator BooleanStateRequests::FindRequest(const Request& wanted) {
    // With SOURCE | PRIORITY, 1 | 2 = 3, a source can hold one request per priority. With NULL_
    // nothing is compared, so the first request in the list matches.
    const auto counts = [this](ERequestField field) {
        return (static_cast<int>(_requestIdFields) & static_cast<int>(field)) != 0;
    };
    return std::ranges::find_if(_requests, [&](const Request& request) {
        return (!counts(ERequestField::SOURCE) || request._source == wanted._source) &&
               (!counts(ERequestField::PRIORITY) || request._priority == wanted._priority) &&
               (!counts(ERequestField::STATE) || request._state == wanted._state);
    });
}

void BooleanStateRequests::AddRequest(const Request& wanted) {
    if (!wanted._source) {
        Log::Error("[BooleanStateRequests] Can not add request with null source!");
        return;
    }
    const auto found = FindRequest(wanted);
    if (found == _requests.end()) {
        _requests.push_back(wanted);
    } else {
        // A changed request is overwritten where it stands, so it keeps its place in the order.
        if (*found == wanted) return;
        *found = wanted;
    }
    Refresh();
}

void BooleanStateRequests::RemoveRequest(const Request& unwanted) {
    // The search still runs: when SOURCE is not among the id fields, a request can be found
    // without it.
    if (!unwanted._source) Log::Warning("[BooleanStateRequests] Removing request with null source!");
    const auto found = FindRequest(unwanted);
    if (found == _requests.end()) return;
    _requests.erase(found);
    Refresh();
}

/// A request of the lowest possible priority never comes to the top by itself: it can only disagree with the default.
bool BooleanStateRequests::FoldRequests() {
    int topPriority = std::numeric_limits<int>::min();
    bool state = _defaultState;
    bool isConflict = false;
    // With (5, true), (7, false), (7, true), the first sets true, the second replaces it with
    // false, and the third disagrees, so ResolveConflict(7) decides. A later (9, true) would clear
    // the conflict.
    for (const Request& request : _requests) {
        if (request._priority > topPriority) {
            topPriority = request._priority;
            state = request._state;
            isConflict = false;
        } else if (request._priority == topPriority && request._state != state) {
            isConflict = true;
        }
    }
    return isConflict ? ResolveConflict(topPriority) : state;
}

void BooleanStateRequests::Refresh() {
    const bool wanted = FoldRequests();
    if (_getState() != wanted) _setState(wanted);
}
