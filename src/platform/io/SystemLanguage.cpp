#include "platform/io/SystemLanguage.h"

#include <cstdlib>
#include <utility>

#include "platform/base/PerRun.h"

namespace {
PerRun<std::optional<SystemLanguage>> chosen;

/// Such as "de_DE.UTF-8".
std::string_view LocaleName() {
    for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
        if (const char* name = std::getenv(variable); name && *name) return name;
    }
    return "C";
}
}  // namespace

SystemLanguage PresentSystemLanguage() {
    using enum SystemLanguage;
    if (*chosen) return **chosen;
    constexpr std::pair<std::string_view, SystemLanguage> NAMES[] = {
        {"C", English},
        {"POSIX", English},
        {"ar", Arabic},
        {"zh_CN", ChineseSimplified},
        {"zh_SG", ChineseSimplified},
        {"zh_TW", ChineseTraditional},
        {"zh_HK", ChineseTraditional},
        {"zh_MO", ChineseTraditional},
        {"zh", Chinese},
        {"cs", Czech},
        {"da", Danish},
        {"nl", Dutch},
        {"en", English},
        {"fi", Finnish},
        {"fr", French},
        {"de", German},
        {"el", Greek},
        {"hu", Hungarian},
        {"it", Italian},
        {"ja", Japanese},
        {"ko", Korean},
        {"nb", Norwegian},
        {"nn", Norwegian},
        {"no", Norwegian},
        {"pl", Polish},
        {"pt", Portuguese},
        {"ro", Romanian},
        {"ru", Russian},
        {"sr", SerboCroatian},
        {"hr", SerboCroatian},
        {"bs", SerboCroatian},
        {"es", Spanish},
        {"sv", Swedish},
        {"tr", Turkish},
        {"uk", Ukrainian},
    };
    const std::string_view name = LocaleName();
    for (const auto& [start, language] : NAMES) {
        const std::string_view rest = name.starts_with(start) ? name.substr(start.size()) : "x";
        if (rest.empty() || rest[0] == '_' || rest[0] == '.' || rest[0] == '@') return language;
    }
    return Unknown;
}

void UseSystemLanguage(SystemLanguage language) { *chosen = language; }
