#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/PerRun.h"
#include "platform/object/Component.h"

namespace L10n {

/// The campaigns' own texts, from a comma-separated file with one column for each language. Rows end in CR LF and in
/// nothing else; there is no quoting, so no text holds a comma. "\n" in a text is a line break.
class TextBible final : public Component {
public:
    /// The one created last.
    static inline PerRun<Ref<TextBible>> instance;

    /// Empty, with an error line, when there is no such key or language.
    static std::string GetTranslation(std::string_view key);
    static std::string GetTranslation(std::string_view language, std::string_view key);
    static void SetLanguage(std::string_view language);
    static bool IsLanguageAvailable(std::string_view language);

protected:
    void OnCreate() override;
    void OnDestroy() override;

private:
    using Texts = std::map<std::string, std::string, std::less<>>;

    /// Logs a language that is not available.
    static bool CheckLanguage(std::string_view language);
    void Load(std::string_view csv);
    void AddRow(const std::vector<std::string_view>& header, const std::vector<std::string_view>& cells);

    /// The name of a file in data/texts.
    std::string _translationCSV;
    std::map<std::string, Texts, std::less<>> _translations;
    std::string _currentLanguage;

    FIELDS(Component, _translationCSV)
};

}  // namespace L10n
