#pragma once

#include <type_traits>
#include <vector>

#include "platform/object/ClassRegistry.h"
#include "platform/object/Event.h"
#include "platform/object/Ref.h"

class Component;

/// A handler that a scene file bound to an event.
struct BoundHandler {
    Ref<Component> target;
    const HandlerInfo* handler = nullptr;
    HandlerArgument argument;

    /// With the argument of the file, or, where it gives none, with the value of the control. What it throws is logged.
    void Call(const HandlerArgument& value) const;
};

/// An event that files can bind handlers to. Those come first; a copy of the component has them, too.
template <class... Args>
class SceneEvent : public Event<Args...> {
public:
    void Raise(Args... args) {
        HandlerArgument value;
        if constexpr (sizeof...(Args) == 1) value = AsArgument(args...);
        for (std::size_t i = 0; i < _bound.size(); ++i) {
            const BoundHandler bound = _bound[i];
            bound.Call(value);
        }
        Event<Args...>::Raise(args...);
    }
    bool HasListeners() const { return !_bound.empty() || Event<Args...>::HasListeners(); }

    std::vector<BoundHandler>& Bound() { return _bound; }
    const std::vector<BoundHandler>& Bound() const { return _bound; }

private:
    template <class T>
    static HandlerArgument AsArgument(const T& value) {
        if constexpr (std::is_same_v<T, bool>) {
            return value;
        } else if constexpr (std::is_arithmetic_v<T>) {
            return static_cast<double>(value);
        } else if constexpr (std::is_convertible_v<T, std::string>) {
            return std::string(value);
        } else {
            return {};
        }
    }

    std::vector<BoundHandler> _bound;
};
