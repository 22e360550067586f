#pragma once

#include <vector>

#include "services/purchasing/PurchaseFacadeBridge.h"

/// What the store delivered while no café was there to take it. The store will not bring it again, so the list is kept
/// in the preferences.
class PendingBundles {
public:
    struct Entry {
        PurchaseFacadeBridge::EPurchaseItemId itemId;
        bool isRestore;
    };

    /// Reads what an earlier run left.
    PendingBundles();

    bool IsEmpty() const { return _entries.empty(); }
    void Add(Entry entry);
    /// The oldest one. It is gone from the disk with the next flush, which must hold its goods too.
    Entry Take();

private:
    void Write() const;

    std::vector<Entry> _entries;
};
