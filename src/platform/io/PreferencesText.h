#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <variant>

using Preference = std::variant<std::int32_t, float, std::string>;
using PreferenceMap = std::map<std::string, Preference, std::less<>>;

/// Preferences as a text with one entry a line, so that damage to one costs that one alone:
///
///     preferences 1
///     float MUSIC_VOLUME = 0.8
///     int TUTORIAL_STEP = 4
///     text LANGUAGE = en
///     end
///
/// Control characters stand as \n or \x1F. The last line tells a whole file from the first half of one.
class PreferencesText {
public:
    static std::string Write(const PreferenceMap& preferences);
    /// Adds every entry that can be read. False when anything in the text was not as Write leaves it.
    static bool Read(std::string_view text, PreferenceMap& preferences);
};
