/*
 * Does the work that needs no enum type: it handles values as long long, which the templates in
 * the header cast back.
 */
#include "core/jobs/EnumUtils.h"

#include "platform/io/NumberText.h"
#include "platform/io/Text.h"

namespace TovixEngine {
std::optional<long long> EnumUtils::Read(const EnumTable& table, std::string_view input) {
    if (const auto number = NumberText::ToLong(input)) return number;
    long long values = 0;
    while (true) {
        const auto comma = input.find(',');
        const auto value = table.Value(Text::Trim(input.substr(0, comma)));
        if (!value) return std::nullopt;
        // With names for 1 and 4, the two joined by a comma give 1 | 4 = 5. One unknown name makes
        // the whole text unreadable.
        values |= *value;
        if (comma == std::string_view::npos) return values;
        input.remove_prefix(comma + 1);
    }
}

std::vector<long long> EnumUtils::ValuesOf(const EnumTable& table) {
    std::vector<long long> values;
    for (const EnumTable::Member& member : table.Members()) values.push_back(member.value);
    std::ranges::sort(values, {}, [](long long value) { return static_cast<unsigned long long>(value); });
    // Needs the sorting above, as std::unique drops only equal neighbours, here members that share
    // a value.
    values.erase(std::unique(values.begin(), values.end()), values.end());
    return values;
}

/// Names are plain ASCII, so the rules of the player's language have no say here.
std::string EnumUtils::ToUpper(std::string_view text) {
    std::string upper(text);
    for (char& c : upper) {
        if (c >= 'a' && c <= 'z') c = static_cast<char>(c - 'a' + 'A');
    }
    return upper;
}

}  // namespace TovixEngine
