#pragma once

#include <algorithm>
#include <initializer_list>
#include <map>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "platform/base/Enum.h"

namespace TovixEngine {

/// Enumerations read from saved and remote texts, and listed.
class EnumUtils {
public:
    template <NamedEnum E>
    class FromStringMap;

    /// Reads an exact name, several names with commas between them (their values or-ed), or a whole number, also one
    /// without a name. Answers false, and leaves the value alone, for anything else.
    template <NamedEnum E>
    static bool ToEnum(std::string_view input, E& value) {
        using Number = std::underlying_type_t<E>;
        const auto read = Read(TableOf<E>(), input);
        if (!read || !std::in_range<Number>(*read)) return false;
        value = static_cast<E>(*read);
        return true;
    }

    /// Whether the text is exactly the name of a value.
    template <NamedEnum E>
    static bool EnumHasValue(std::string_view input) {
        return TableOf<E>().Value(input).has_value();
    }

    /// Every value once, in the order of the values read as unsigned numbers: negative ones come last.
    template <NamedEnum E>
    static std::vector<E> CreateValueArray(std::initializer_list<E> ignoreValues = {}) {
        std::vector<E> values;
        for (const long long value : ValuesOf(TableOf<E>())) {
            const E member = static_cast<E>(value);
            if (std::ranges::find(ignoreValues, member) == ignoreValues.end()) values.push_back(member);
        }
        return values;
    }

    /// The names of the values, with the separator between them.
    template <NamedEnum E>
    static std::string JoinNames(const std::vector<E>& values, char separator) {
        std::string names;
        for (const E value : values) names += EnumText(value) + separator;
        if (!names.empty()) names.pop_back();
        return names;
    }

private:
    static std::optional<long long> Read(const EnumTable& table, std::string_view input);
    static std::vector<long long> ValuesOf(const EnumTable& table);
    static std::string ToUpper(std::string_view text);
};

/// Looks up names that come from outside, in any mix of cases when it is told so.
template <NamedEnum E>
class EnumUtils::FromStringMap {
public:
    FromStringMap() : FromStringMap(E{}, true) {}
    explicit FromStringMap(bool isCaseSensitive) : FromStringMap(E{}, isCaseSensitive) {}
    explicit FromStringMap(E defaultValue) : FromStringMap(defaultValue, true) {}
    /// Throws when two names differ in nothing but their cases and those do not count.
    FromStringMap(E defaultValue, bool isCaseSensitive)
        : _defaultValue(defaultValue), _isCaseSensitive(isCaseSensitive) {
        for (const EnumTable::Member& member : TableOf<E>().Members()) {
            if (_dict.emplace(KeyOf(member.text), static_cast<E>(member.value)).second) continue;
            throw std::invalid_argument("FromStringMap: the name " + std::string(member.text) + " is there twice");
        }
    }

    E Lookup(std::string_view name) const {
        E value;
        TryLookup(name, value);
        return value;
    }
    /// The value becomes the default when the name is unknown.
    bool TryLookup(std::string_view name, E& value) const {
        const auto found = _dict.find(KeyOf(name));
        value = found == _dict.end() ? _defaultValue : found->second;
        return found != _dict.end();
    }

private:
    std::string KeyOf(std::string_view name) const { return _isCaseSensitive ? std::string(name) : ToUpper(name); }

    std::map<std::string, E> _dict;
    E _defaultValue;
    bool _isCaseSensitive;
};

}  // namespace TovixEngine
