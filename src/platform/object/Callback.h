#pragma once

#include <functional>
#include <utility>
#include <vector>

#include "platform/object/Errors.h"
#include "platform/object/Owner.h"

/// A completion: called once, when something has ended, unless its owner is gone by then.
///
///     Callback<bool>(*this, [this](bool isRewarded) { ... })
///     Callback<bool>::To<&Popup::OnRewarded>(*this)
template <class... Args>
class Callback {
public:
    Callback() = default;
    Callback(std::nullptr_t) {}
    Callback(const Owner& owner, std::function<void(Args...)> function)
        : _owner(owner), _function(std::move(function)) {}
    template <auto Method, class T>
    static Callback To(T& owner) {
        return Callback(Owner(owner), [&owner](Args... args) { (owner.*Method)(static_cast<Args>(args)...); });
    }
    /// For a function that needs nobody, or a wrapper that must run whoever is gone.
    static Callback Unowned(std::function<void(Args...)> function) { return Callback(Owner(), std::move(function)); }

    /// Whether a call would do something.
    explicit operator bool() const { return _function && _owner.IsAlive(); }

    void operator()(Args... args) const {
        if (!*this) return;
        const auto held = _owner.Hold();
        const auto function = _function;  // what it calls may replace this callback
        function(static_cast<Args>(args)...);
    }
    /// The same for whoever calls several: what it throws is logged, with its owner.
    void CallGuarded(Args... args) const {
        const Owner owner = _owner;
        try {
            (*this)(static_cast<Args>(args)...);
        } catch (...) {
            LogCaughtException("a callback of " + owner.Description());
        }
    }
    /// Takes the function out first, so that whatever it calls finds this empty.
    void CallOnce(Args... args) {
        const Callback taken = std::exchange(*this, {});
        taken(static_cast<Args>(args)...);
    }

private:
    Owner _owner;
    std::function<void(Args...)> _function;
};

/// Completions that wait for the same end. Those added while they are called wait for the next one.
template <class... Args>
class CallbackList {
public:
    void Add(Callback<Args...> callback) { _callbacks.push_back(std::move(callback)); }
    void Clear() { _callbacks.clear(); }
    bool IsEmpty() const { return _callbacks.empty(); }
    void CallAll(Args... args) {
        const auto taken = std::exchange(_callbacks, {});
        for (const Callback<Args...>& callback : taken) callback.CallGuarded(args...);
    }

private:
    std::vector<Callback<Args...>> _callbacks;
};
