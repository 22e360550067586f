#pragma once

#include <string>
#include <string_view>

/// The text with the value in place of the first such placeholder, "{X}" for example.
inline std::string FillIn(std::string text, std::string_view placeholder, std::string_view value) {
    if (const auto at = text.find(placeholder); at != std::string::npos) text.replace(at, placeholder.size(), value);
    return text;
}
