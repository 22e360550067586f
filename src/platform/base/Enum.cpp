#include "platform/base/Enum.h"

#include <algorithm>
#include <charconv>
#include <stdexcept>

namespace {
std::string_view Trimmed(std::string_view text) {
    const auto first = text.find_first_not_of(" \t\n");
    if (first == std::string_view::npos) return {};
    return text.substr(first, text.find_last_not_of(" \t\n") - first + 1);
}

/// NULL_ stands for NULL, and so do others whose plain name is taken in C++.
std::string_view TextOf(std::string_view name) {
    if (name.ends_with('_')) name.remove_suffix(1);
    return name;
}
}  // namespace

EnumTable::EnumTable(std::string_view name, std::string_view list) : _name(name) {
    long long next = 0;
    while (!list.empty()) {
        const auto comma = std::min(list.find(','), list.size());
        const std::string_view entry = Trimmed(list.substr(0, comma));
        list.remove_prefix(std::min(comma + 1, list.size()));
        if (entry.empty()) continue;
        const auto equals = entry.find('=');
        const std::string_view member = TextOf(Trimmed(entry.substr(0, equals)));
        if (equals != std::string_view::npos) {
            const std::string_view value = Trimmed(entry.substr(equals + 1));
            const bool isHex = value.starts_with("0x");
            const char* begin = value.data() + (isHex ? 2 : 0);
            const auto [end, error] = std::from_chars(begin, value.data() + value.size(), next, isHex ? 16 : 10);
            if (error != std::errc() || end != value.data() + value.size()) {
                const auto earlier = Value(TextOf(value));
                if (!earlier)
                    throw std::logic_error("enumeration " + std::string(name) + ": cannot read " + std::string(entry));
                next = *earlier;
            }
        }
        _members.push_back({member, next++});
    }
}

std::string_view EnumTable::Text(long long value) const {
    const auto found = std::ranges::find(_members, value, &Member::value);
    return found == _members.end() ? std::string_view() : found->text;
}

std::optional<long long> EnumTable::Value(std::string_view text) const {
    const auto found = std::ranges::find(_members, text, &Member::text);
    return found == _members.end() ? std::nullopt : std::optional(found->value);
}
