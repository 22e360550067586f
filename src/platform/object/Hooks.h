#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <utility>
#include <vector>

#include "platform/object/Errors.h"

class Component;

/// The hooks that cost something for those who have them, each with a list of the components to call.
enum class Hook : std::uint8_t { FIXED_UPDATE, UPDATE, LATE_UPDATE, GUI, COUNT };

/// The components that override one hook and are switched on, in the order in which they were.
/// Components may come and go while the list is walked: those that go are passed over, those that come wait.
class HookList {
public:
    explicit HookList(Hook hook) : _hook(hook) {}

    void Add(Component& component);
    void Remove(Component& component);

    /// Calls them all. An exception is logged, and the others are still called.
    template <class Call>
    void Run(Call&& call) {
        for (const auto& bucket : _buckets) bucket->due = bucket->components.size();
        for (std::size_t b = 0; b < _buckets.size(); ++b) {
            Bucket& bucket = *_buckets[b];
            // A new bucket may push this one down the list, where the walk meets it again.
            const std::size_t count = std::exchange(bucket.due, 0);
            std::size_t i = 0;
            while (i < count) {
                try {
                    for (; i < count; ++i) {
                        if (Component* component = bucket.components[i]) call(*component);
                    }
                } catch (...) {
                    Report(bucket.components[i]);
                    ++i;
                }
            }
        }
        Tidy();
    }

private:
    /// Components whose class asks for the same place among the others.
    struct Bucket {
        int order;
        std::vector<Component*> components;
        std::size_t holes = 0;
        /// So many of the first ones are still to be called in the present walk.
        std::size_t due = 0;
    };
    Bucket& BucketOf(int order);
    static void Report(const Component* component);
    void Tidy();

    Hook _hook;
    std::vector<std::unique_ptr<Bucket>> _buckets;
};
