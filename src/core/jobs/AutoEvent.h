#pragma once

#include <memory>
#include <utility>

#include "platform/object/Event.h"

namespace TovixEngine {

/// An event for those who want to hear of it every time, and for those who want the next time only.
template <class... Args>
class AutoEvent {
public:
    Event<Args...>& _pOnEvent() { return _onEvent; }
    Event<Args...>& _pOnNextEvent() { return *_onNextEvent; }

    /// Those who ask for the next time while one-time listeners are called wait for the one after.
    void OnEvent(Args... args) {
        _onEvent.Raise(args...);
        const auto taken = std::exchange(_onNextEvent, std::make_unique<Event<Args...>>());
        taken->Raise(args...);
    }

private:
    Event<Args...> _onEvent;
    std::unique_ptr<Event<Args...>> _onNextEvent = std::make_unique<Event<Args...>>();
};

}  // namespace TovixEngine
