#include "promo/text/TextBible.h"

#include <ranges>

#include <fmt/format.h>
#include <fmt/ranges.h>

#include "platform/base/Log.h"
#include "platform/io/Text.h"
#include "platform/object/Registration.h"
#include "platform/scene/Resources.h"

REGISTER(L10n::TextBible)

namespace L10n {
namespace {
constexpr std::string_view ROW_END = "\r\n";
constexpr std::string_view WRITTEN_LINE_BREAK = "\\n";

std::vector<std::string_view> SplitAt(std::string_view text, std::string_view separator) {
    std::vector<std::string_view> pieces;
    for (const auto piece : std::views::split(text, separator)) pieces.emplace_back(piece.begin(), piece.end());
    return pieces;
}

void LogTextProblem(std::string_view problem) { Log::Error(fmt::format("L10n -- {0}", problem)); }
}  // namespace

void TextBible::OnCreate() {
    Component::OnCreate();
    instance = this;
    Load(Resources::Text(_translationCSV).value_or(""));
}

void TextBible::OnDestroy() {
    if (instance->Get() == this) instance = nullptr;
    Component::OnDestroy();
}

void TextBible::Load(std::string_view csv) {
    const std::vector<std::string_view> rows = SplitAt(csv, ROW_END);
    const std::vector<std::string_view> header = Text::Split(rows.empty() ? "" : rows.front(), ',');
    if (header.size() < 2) return LogTextProblem("no languages in: " + _translationCSV);
    for (const std::string_view language : header | std::views::drop(1)) _translations[std::string(language)];
    for (const std::string_view row : rows | std::views::drop(1)) AddRow(header, Text::Split(row, ','));
    _currentLanguage = header[1];
}

void TextBible::AddRow(const std::vector<std::string_view>& header, const std::vector<std::string_view>& cells) {
    const std::string_view key = cells.front();
    for (std::size_t column = 1; column < header.size(); ++column) {
        const std::string_view language = header[column];
        std::string text;
        if (column < cells.size()) {
            text = fmt::format("{}", fmt::join(SplitAt(cells[column], WRITTEN_LINE_BREAK), "\n"));
        } else {
            text = fmt::format("**** [{}] MISSING: {}", language, key);
            LogTextProblem(text);
        }
        const bool isNew = _translations.find(language)->second.emplace(key, std::move(text)).second;
        if (!isNew) LogTextProblem(fmt::format("[{}] has this key twice: {}", language, key));
    }
}

std::string TextBible::GetTranslation(std::string_view key) {
    return GetTranslation(*instance ? (*instance)->_currentLanguage : std::string(), key);
}

std::string TextBible::GetTranslation(std::string_view language, std::string_view key) {
    if (!CheckLanguage(language)) return {};
    const Texts& texts = (*instance)->_translations.find(language)->second;
    if (const auto found = texts.find(key); found != texts.end()) return found->second;
    Log::Error(fmt::format("L10n -- invalid translation key: {0}", key));
    return {};
}

void TextBible::SetLanguage(std::string_view language) {
    if (CheckLanguage(language)) (*instance)->_currentLanguage = language;
}

bool TextBible::IsLanguageAvailable(std::string_view language) {
    return *instance && (*instance)->_translations.contains(language);
}

bool TextBible::CheckLanguage(std::string_view language) {
    if (IsLanguageAvailable(language)) return true;
    Log::Error(fmt::format("L10n -- invalid language: {0}", language));
    return false;
}

}  // namespace L10n
