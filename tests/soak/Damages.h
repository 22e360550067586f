#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/io/PreferencesText.h"

/// One way in which one saved value can come to harm.
struct Damage {
    /// Missing, garbled and extreme: the whole value, and each field of one that has several.
    static std::vector<Damage> AllOf(const std::string& key, const Preference& value);
    /// The entries of a list; the value itself when it is none.
    static std::vector<std::string_view> EntriesOf(std::string_view text);

    std::string key;
    std::string description;
    /// None when it is missing.
    std::optional<Preference> value;
    /// The other entries are whole.
    bool isOfOneField = false;
};
