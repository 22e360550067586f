#include "services/lifecycle/LifecycleCallbacks.h"

#include <algorithm>
#include <utility>

void LifecycleCallbacks::Add(Entry entry) {
    // A new owner may have the address of one that has gone.
    std::erase_if(_entries, [](const Entry& listed) { return !listed.callback; });
    if (Find(entry) == _entries.end()) _entries.push_back(std::move(entry));
}

void LifecycleCallbacks::Remove(const Entry& entry) {
    if (const auto found = Find(entry); found != _entries.end()) _entries.erase(found);
}

void LifecycleCallbacks::Run() {
    const std::vector<Entry> due = _entries;
    for (const Entry& entry : due) {
        if (Find(entry) != _entries.end()) entry.callback.CallGuarded();
    }
}

std::vector<LifecycleCallbacks::Entry>::iterator LifecycleCallbacks::Find(const Entry& entry) {
    return std::ranges::find_if(_entries, [&](const Entry& listed) {
        return listed.function == entry.function && listed.owner == entry.owner;
    });
}
