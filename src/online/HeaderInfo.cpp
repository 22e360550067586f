#include "online/HeaderInfo.h"

#include <algorithm>
#include <utility>

#include "core/helpers/ReplaceAll.h"
#include "platform/io/NumberText.h"
#include "platform/io/Text.h"

namespace {
constexpr std::string_view NEW_LINE = "\r\n";
constexpr std::string_view MAX_AGE_KEY = "max-age";

bool Contains(std::string_view text, std::string_view part) { return text.find(part) != text.npos; }
}  // namespace

void HeaderInfo::Add(std::string name, std::string value) {
    if (!Find(name)) _entries.push_back({std::move(name), std::move(value)});
}

const std::string* HeaderInfo::Find(std::string_view name) const {
    const auto found = std::ranges::find(_entries, name, &HttpHeader::name);
    return found == _entries.end() ? nullptr : &found->value;
}

std::string HeaderInfo::ToText() const {
    std::string text = "{";
    for (const auto& [name, value] : _entries) {
        text.append(NEW_LINE).append("\t\"").append(name).append("\":\"").append(value).append("\",");
    }
    // The last comma. Without any entry it is the bracket: older copies have that form, too.
    text.pop_back();
    return text.append(NEW_LINE).append("}");
}

void HeaderInfo::AddFrom(std::string_view text) {
    if (!AddFromLines(text)) AddFromPairs(WithoutLayout(text));
}

std::string HeaderInfo::WithoutLayout(std::string_view text) {
    std::string line = ReplaceAll(text, NEW_LINE, "");
    std::erase_if(line, [](char c) { return c == '\t' || c == '{' || c == '}'; });
    return line;
}

/// Values are not escaped, and many contain quotes. Line by line they can be told apart all the same.
bool HeaderInfo::AddFromLines(std::string_view text) {
    HttpHeaders found;
    for (std::string_view line : Text::Split(text, '\n')) {
        line = Text::Trim(line);
        if (line.empty() || line == "{" || line == "}") continue;
        constexpr std::string_view BETWEEN = "\":\"";
        const auto nameEnd = line.find(BETWEEN);
        if (!line.starts_with('"') || nameEnd == line.npos || nameEnd == 0) return false;
        const auto valueStart = nameEnd + BETWEEN.size();
        const auto valueEnd = line.rfind('"');
        if (valueEnd < valueStart) return false;
        found.push_back(
            {std::string(line.substr(1, nameEnd - 1)), std::string(line.substr(valueStart, valueEnd - valueStart))});
    }
    for (HttpHeader& header : found) Add(std::move(header.name), std::move(header.value));
    return true;
}

/// For a text in another layout: names and values take turns between quotes.
void HeaderInfo::AddFromPairs(std::string_view text) {
    const auto parts = Text::Split(text, '"');  // every other part stands between quotes
    std::string name;
    for (std::size_t i = 1; i + 1 < parts.size(); i += 2) {
        if (name.empty()) {
            name = parts[i];
        } else {
            Add(std::exchange(name, {}), std::string(parts[i]));
        }
    }
}

DateTime HeaderInfo::DownloadDate() const {
    const std::string* date = Find(DATE_KEY);
    return date ? DateTime::Parse(*date).value_or(DateTime()) : DateTime::Now();
}

std::optional<TimeSpan> HeaderInfo::CacheTimeout() const {
    const std::string* control = Find(CACHE_CONTROL_KEY);
    if (!control) return {};
    const TimeSpan never = TimeSpan::FromSeconds(-1);
    TimeSpan timeout = never;
    for (const std::string_view part : Text::Split(*control, ',')) {
        if (Contains(part, MAX_AGE_KEY)) {
            const auto pieces = Text::Split(part, '=');
            if (pieces.size() != 2) continue;
            const long long seconds = NumberText::ToLong(pieces[1]).value_or(0);
            timeout = seconds == 0 ? never : TimeSpan::FromSeconds(static_cast<double>(seconds));
        } else if (Contains(part, "no-cache") || Contains(part, "no-store")) {
            timeout = never;
        }
    }
    return timeout;
}
