/*
 * Runs onBegin as the count leaves 0, and the collected callbacks, then onEnd, as it returns
 * there.
 */
#include "core/jobs/JobCounter.h"

#include <utility>

namespace TovixEngine {

JobCounter::JobCounter(Action onBegin, Action onEnd) : _onBegin(std::move(onBegin)), _onEnd(std::move(onEnd)) {}

void JobCounter::BeginJob(Callback<> onNextEnd) {
    if (_count == 0) {
        _onNextEnd.Clear();
        if (_onBegin) _onBegin();
    }
    if (onNextEnd) _onNextEnd.Add(std::move(onNextEnd));
    ++_count;
}

void JobCounter::EndJob() {
    // The count is already 0 when the listeners run, so BeginJob called from one opens a new
    // round.
    if (_count < 1 || --_count > 0) return;
    const auto self = weak_from_this().lock();  // a listener may let go of the counter
    _onNextEnd.CallAll();
    if (_onEnd) _onEnd();
}

}  // namespace TovixEngine
