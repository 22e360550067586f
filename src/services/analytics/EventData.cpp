/*
 * Keeps the parameters of an event as a list searched by key, and turns it into a JSON object or a
 * map of texts.
 */
#include "services/analytics/EventData.h"

#include <algorithm>

namespace TovixEngine::Analytics {

bool EventData::Update(const std::string& key, const EventValue& value) {
    const auto entry = std::ranges::find(_entries, key, &Entry::key);
    if (entry == _entries.end()) {
        // Removing a key that is not there changes nothing, so this answers false.
        if (value.HasValue()) _entries.push_back({key, value});
        return value.HasValue();
    }
    if (!value.HasValue()) {
        _entries.erase(entry);
        return true;
    }
    // The kind counts too: 1.0 over 1 is a change.
    if (entry->value == value) return false;
    entry->value = value;
    return true;
}

bool EventData::Contains(std::string_view key) const {
    return std::ranges::find(_entries, key, &Entry::key) != _entries.end();
}

Json EventData::ToJson() const {
    Json object = Json::Object();
    for (const auto& [key, value] : _entries) object.Set(key, value.ToJson());
    return object;
}

std::map<std::string, std::string> EventData::ToTexts() const {
    std::map<std::string, std::string> texts;
    // A std::map sorts by key, so the order of setting is lost here.
    for (const auto& [key, value] : _entries) texts[key] = value.ToString();
    return texts;
}

}  // namespace TovixEngine::Analytics
