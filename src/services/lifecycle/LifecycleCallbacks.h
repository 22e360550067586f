#pragma once

#include <vector>

#include "platform/object/Callback.h"
#include "platform/object/Owner.h"

/// An ordered list of callbacks in which each method of each owner stands at most once.
class LifecycleCallbacks {
public:
    struct Entry {
        /// These two tell entries apart.
        const void* function;
        const void* owner;
        Callback<> callback;
    };

    template <auto Method, class T>
    static Entry EntryOf(T& owner) {
        return {&_identity<Method>, dynamic_cast<const void*>(&owner), Callback<>::To<Method>(owner)};
    }
    template <auto Function>
    static Entry EntryOf() {
        return {&_identity<Function>, nullptr, Callback<>::Unowned([] { Function(); })};
    }

    void Add(Entry entry);
    void Remove(const Entry& entry);
    /// Those added meanwhile wait for the next run, those removed meanwhile are not called.
    void Run();

private:
    std::vector<Entry>::iterator Find(const Entry& entry);

    /// Only its address matters: there is one for each function.
    template <auto Function>
    static inline char _identity;

    std::vector<Entry> _entries;
};
