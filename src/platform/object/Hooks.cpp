/*
 * Keeps the components of one hook in buckets sorted by order. Each component remembers its place,
 * so Remove needs no search among its neighbours. It leaves a null there instead of shifting the
 * rest, because Run may be walking the bucket by index; Tidy closes the gaps after the walk.
 */
#include "platform/object/Hooks.h"

#include <algorithm>

#include "platform/object/Component.h"

HookList::Bucket& HookList::BucketOf(int order) {
    // Inserting before the first bucket that is not lower keeps them ascending: 5 goes between 0
    // and 10.
    auto found = std::ranges::find_if(_buckets, [&](const auto& bucket) { return bucket->order >= order; });
    if (found == _buckets.end() || (*found)->order != order) {
        found = _buckets.insert(found, std::make_unique<Bucket>(Bucket{order, {}, 0, 0}));
    }
    return **found;
}

void HookList::Add(Component& component) {
    const Component::Traits& traits = component.ClassTraits();
    Bucket& bucket = BucketOf(_hook == Hook::LATE_UPDATE ? traits.lateOrder : traits.updateOrder);
    bucket.components.push_back(&component);
    // The size after the push is the index plus one, which leaves 0 to mean not listed.
    component._places[static_cast<std::size_t>(_hook)] = static_cast<std::uint32_t>(bucket.components.size());
}

void HookList::Remove(Component& component) {
    std::uint32_t& place = component._places[static_cast<std::size_t>(_hook)];
    if (place == 0) return;
    const Component::Traits& traits = component.ClassTraits();
    Bucket& bucket = BucketOf(_hook == Hook::LATE_UPDATE ? traits.lateOrder : traits.updateOrder);
    bucket.components[place - 1] = nullptr;
    ++bucket.holes;
    place = 0;
}

void HookList::Report(const Component* component) {
    LogCaughtException(component ? component->Description() : "a component that has gone meanwhile");
}

void HookList::Tidy() {
    for (const auto& bucket : _buckets) {
        // Compacts only above a quarter of holes: of 8 entries, 2 holes stay and 3 are closed.
        if (bucket->holes * 4 <= bucket->components.size()) continue;
        std::erase(bucket->components, nullptr);
        bucket->holes = 0;
        for (std::size_t i = 0; i < bucket->components.size(); ++i) {
            bucket->components[i]->_places[static_cast<std::size_t>(_hook)] = static_cast<std::uint32_t>(i + 1);
        }
    }
}
