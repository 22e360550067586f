#include "platform/io/PreferencesText.h"

#include <array>
#include <charconv>
#include <optional>

#include <fmt/format.h>

namespace {
constexpr std::string_view HEAD = "preferences 1";
constexpr std::string_view END = "end";

void AppendEscaped(std::string& line, std::string_view text, bool isKey) {
    for (std::size_t i = 0; i < text.size(); ++i) {
        const unsigned char c = static_cast<unsigned char>(text[i]);
        // Editors like to cut blanks off the end of a line.
        const bool isLastBlank = c == ' ' && i + 1 == text.size();
        if (c == '\n') {
            line += "\\n";
        } else if (c < ' ' || c == 127 || c == '\\' || isLastBlank || (isKey && c == '=')) {
            line += fmt::format("\\x{:02X}", c);
        } else {
            line += text[i];
        }
    }
}

std::optional<std::string> Unescaped(std::string_view text) {
    std::string plain;
    plain.reserve(text.size());
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (static_cast<unsigned char>(text[i]) < ' ') return {};
        if (text[i] != '\\') {
            plain += text[i];
        } else if (text.substr(i, 2) == "\\n") {
            plain += '\n';
            ++i;
        } else {
            const std::string_view code = text.substr(i, 4);
            unsigned char c = 0;
            if (code.size() < 4 || code[1] != 'x') return {};
            if (std::from_chars(code.data() + 2, code.data() + 4, c, 16).ptr != code.data() + 4) return {};
            plain += static_cast<char>(c);
            i += 3;
        }
    }
    return plain;
}

template <class Number>
std::optional<Preference> ReadNumber(std::string_view text) {
    Number number{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size()) return {};
    return number;
}

std::optional<Preference> ReadValue(std::string_view kind, std::string_view text) {
    if (kind == "int") return ReadNumber<std::int32_t>(text);
    if (kind == "float") return ReadNumber<float>(text);
    if (kind == "text") return Unescaped(text);
    return {};
}

bool ReadEntry(std::string_view line, PreferenceMap& preferences) {
    const auto blank = line.find(' ');
    const auto equals = line.find('=');
    if (equals == line.npos || blank + 1 >= equals || line[equals - 1] != ' ') return false;
    const auto key = Unescaped(line.substr(blank + 1, equals - blank - 2));
    std::string_view text = line.substr(equals + 1);
    if (text.starts_with(' ')) text.remove_prefix(1);
    auto value = ReadValue(line.substr(0, blank), text);
    return key && value && preferences.emplace(*key, std::move(*value)).second;
}
}  // namespace

std::string PreferencesText::Write(const PreferenceMap& preferences) {
    std::string text(HEAD);
    text += '\n';
    for (const auto& [key, value] : preferences) {
        text += std::array{"int ", "float ", "text "}[value.index()];
        AppendEscaped(text, key, true);
        text += " = ";
        if (const auto* string = std::get_if<std::string>(&value)) {
            AppendEscaped(text, *string, false);
        } else if (const auto* number = std::get_if<float>(&value)) {
            char digits[32];  // the shortest form that reads back as the same number
            text.append(digits, std::to_chars(digits, std::end(digits), *number).ptr);
        } else {
            text += std::to_string(std::get<std::int32_t>(value));
        }
        text += '\n';
    }
    return text.append(END) += '\n';
}

bool PreferencesText::Read(std::string_view text, PreferenceMap& preferences) {
    bool isWhole = text.starts_with(HEAD);
    for (bool isFirst = true;; isFirst = false) {
        const auto length = text.find('\n');
        std::string_view line = text.substr(0, length);
        text.remove_prefix(length == text.npos ? text.size() : length + 1);
        if (line.ends_with('\r')) line.remove_suffix(1);
        if (line == END && text.empty()) return isWhole;
        // A line without an end may hold the first half of a value.
        if (length == text.npos) return false;
        if (!(isFirst && line == HEAD) && !ReadEntry(line, preferences)) isWhole = false;
    }
}
