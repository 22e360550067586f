#pragma once

#include <initializer_list>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "platform/io/Json.h"
#include "services/analytics/EventValue.h"

namespace TovixEngine::Analytics {

/// The parameters of an event, in the order in which they were first set.
class EventData {
public:
    struct Entry {
        std::string key;
        EventValue value;
    };

    EventData() = default;
    EventData(std::initializer_list<Entry> entries) : _entries(entries) {}

    /// Adds or replaces an entry; without a value, removes it. Answers whether anything changed.
    bool Update(const std::string& key, const EventValue& value);
    bool Contains(std::string_view key) const;

    auto begin() const { return _entries.begin(); }
    auto end() const { return _entries.end(); }

    Json ToJson() const;
    std::map<std::string, std::string> ToTexts() const;

private:
    std::vector<Entry> _entries;
};

}  // namespace TovixEngine::Analytics
