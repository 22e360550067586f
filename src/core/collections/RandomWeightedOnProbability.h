#pragma once

#include <utility>
#include <vector>

#include "platform/base/Random.h"

/// Picks one of its items by chance, each as often as its weight says.
template <class T>
class RandomWeightedOnProbability {
public:
    struct Entry {
        /// The weights up to and including this entry.
        double _accumulatedWeight;
        T _item;
    };

    void AddEntry(T item, double weight) {
        _accumulatedWeight += weight;
        _entries.push_back({_accumulatedWeight, std::move(item)});
    }
    /// The type's default when there are no entries.
    T GetRandom() {
        const double drawn = _rand.Fraction() * _accumulatedWeight;
        for (const Entry& entry : _entries) {
            if (entry._accumulatedWeight >= drawn) return entry._item;
        }
        return T();
    }
    /// Removes every entry of the item. The others keep their weights.
    void RemoveEntry(T item) {
        double before = 0;
        _accumulatedWeight = 0;
        std::vector<Entry> kept;
        for (Entry& entry : _entries) {
            const double weight = entry._accumulatedWeight - std::exchange(before, entry._accumulatedWeight);
            if (entry._item == item) continue;
            _accumulatedWeight += weight;
            kept.push_back({_accumulatedWeight, std::move(entry._item)});
        }
        _entries = std::move(kept);
    }
    const std::vector<Entry>& _pEntries() const { return _entries; }

private:
    std::vector<Entry> _entries;
    double _accumulatedWeight = 0;
    // Its start comes from the shared source, so that a run with a given seed can be repeated.
    RandomGenerator _rand{Random::Bits()};
};
