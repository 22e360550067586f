#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "platform/object/Errors.h"
#include "platform/object/Owner.h"

/// A notification with any number of listeners, called in the order in which they were added.
///
/// A listener is a method and its owner; the subscription ends with the owner. Listeners may add and remove while the
/// event is raised: removed ones are not called any more, added ones wait for the next time. Adding twice counts twice,
/// removing takes one away. What a listener throws is logged, and the others are still called.
///
///     tile._OnPaid.Add<&Till::OnPaid>(*this);
template <class... Args>
class Event {
public:
    Event() = default;
    Event(const Event&) = delete;
    Event& operator=(const Event&) = delete;

    template <auto Method, class T>
    void Add(T& owner) {
        Append({Owner(owner), Target<Method>(owner), &CallMethod<Method>, nullptr});
    }
    /// For static methods and free functions.
    template <auto Function>
    void Add() {
        Append({Owner(), nullptr, &CallFunction<Function>, nullptr});
    }
    /// For whatever needs captures. It ends with its owner, and can only be removed with all of the owner's.
    void Add(const Owner& owner, std::function<void(Args...)> function) {
        Append({owner, nullptr, &CallStored, std::make_shared<std::function<void(Args...)>>(std::move(function))});
    }

    /// Removes the listener that was added last. Nothing happens when there is none.
    template <auto Method, class T>
    void Remove(T& owner) {
        RemoveLast(&CallMethod<Method>, Target<Method>(owner));
    }
    template <auto Function>
    void Remove() {
        RemoveLast(&CallFunction<Function>, nullptr);
    }
    template <class T>
    void RemoveAll(T& owner) {
        for (Listener& listener : _listeners) {
            if (listener.owner.Address() == &owner) Drop(listener);
        }
        Tidy();
    }
    void Clear() {
        for (Listener& listener : _listeners) Drop(listener);
        Tidy();
    }

    bool HasListeners() const {
        for (const Listener& listener : _listeners) {
            if (listener.call && listener.owner.IsAlive()) return true;
        }
        return false;
    }

    void Raise(Args... args) {
        const std::size_t count = _listeners.size();
        if (count == 0) return;
        ++_depth;
        std::size_t i = 0;
        while (i < count) {
            try {
                for (; i < count; ++i) {
                    const Listener& listener = _listeners[i];
                    if (!listener.call) continue;
                    if (!listener.owner.IsAlive()) {
                        Drop(_listeners[i]);
                        continue;
                    }
                    const auto held = listener.owner.Hold();
                    if (listener.function) {
                        const auto function = listener.function;  // the list may move while it runs
                        (*function)(args...);
                    } else {
                        listener.call(listener.target, args...);
                    }
                }
            } catch (...) {
                LogCaughtException(_listeners[i].owner.Description());
                ++i;
            }
        }
        --_depth;
        Tidy();
    }

private:
    using Call = void (*)(void*, Args...);
    struct Listener {
        Owner owner;
        void* target;
        Call call;
        std::shared_ptr<std::function<void(Args...)>> function;
    };

    /// The class that declares the method: one class may add what a base or a derived one removes.
    template <class Method>
    struct Declarer;
    template <class Function, class T>
    struct Declarer<Function T::*> {
        using Class = T;
    };
    template <auto Method>
    using ClassOf = typename Declarer<decltype(Method)>::Class;

    template <auto Method, class T>
    static void* Target(T& owner) {
        return const_cast<ClassOf<Method>*>(static_cast<const ClassOf<Method>*>(&owner));
    }
    template <auto Method>
    static void CallMethod(void* target, Args... args) {
        (static_cast<ClassOf<Method>*>(target)->*Method)(static_cast<Args>(args)...);
    }
    template <auto Function>
    static void CallFunction(void*, Args... args) {
        Function(static_cast<Args>(args)...);
    }
    static void CallStored(void*, Args...) {}

    /// An event that is hardly ever raised would otherwise keep the listeners of every scene that there has been.
    void Append(Listener added) {
        if (_listeners.size() == _listeners.capacity()) {
            for (Listener& listener : _listeners) {
                if (!listener.owner.IsAlive()) Drop(listener);
            }
            Tidy();
        }
        _listeners.push_back(std::move(added));
    }
    void RemoveLast(Call call, const void* target) {
        for (std::size_t i = _listeners.size(); i-- > 0;) {
            if (_listeners[i].call != call || _listeners[i].target != target) continue;
            Drop(_listeners[i]);
            break;
        }
        Tidy();
    }
    void Drop(Listener& listener) {
        listener.call = nullptr;
        _hasHoles = true;
    }
    void Tidy() {
        if (!_hasHoles || _depth > 0) return;
        std::erase_if(_listeners, [](const Listener& listener) { return !listener.call; });
        _hasHoles = false;
    }

    std::vector<Listener> _listeners;
    int _depth = 0;
    bool _hasHoles = false;
};
