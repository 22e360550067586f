#include "platform/services/PageTexts.h"

#include "platform/base/PerRun.h"

namespace {
constexpr std::string_view PLACEHOLDER = "{X}";
PerRun<std::function<std::string(std::string_view)>> textSource;
}  // namespace

void PageTexts::UseSource(std::function<std::string(std::string_view key)> source) { *textSource = std::move(source); }

std::string PageTexts::Get(std::string_view key, std::string_view value) {
    std::string text = *textSource ? (*textSource)(key) : std::string(key);
    if (const auto at = text.find(PLACEHOLDER); at != std::string::npos) text.replace(at, PLACEHOLDER.size(), value);
    return text;
}
