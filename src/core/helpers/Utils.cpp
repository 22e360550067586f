/*
 * Turns byte counts and field names into readable text and fills pictures with one colour. The
 * size text is made by dividing down to a fitting unit and then applying a small number format.
 */
#include "core/helpers/Utils.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <cctype>
#include <cmath>

#include "platform/io/NumberText.h"
#include "platform/render/Display.h"

namespace {

std::string InNumberFormat(double value, std::string_view format) {
    const std::size_t point = format.find('.');
    const std::string_view places = point == format.npos ? "" : format.substr(point + 1);
    DisplayLocale neutral;
    if (format.find(',') == format.npos) neutral.groupSeparator.clear();
    std::string text = neutral.Number(value, static_cast<int>(places.size()));
    // Only as many zeros may go as the format has "#" decimals: with "0.0#", 1.50 becomes "1.5"
    // but 1.00 stays at "1.0".
    for (auto optional = std::ranges::count(places, '#'); optional > 0 && text.back() == '0'; --optional)
        text.pop_back();
    if (text.back() == '.') text.pop_back();
    return text;
}

}  // namespace

std::string Utils::MemSizeToString(long long bytes, std::string_view numberFormat, int minSuffixLength) {
    constexpr std::array _fileSizeSuffixes{"B", "KB", "MB", "GB", "TB"};
    constexpr double STEP = 1024;
    double value = static_cast<float>(bytes);
    std::size_t unit = 0;
    // 1536 is divided once and gives 1.5 KB. The last unit is never left, so larger values just
    // grow in TB.
    for (; std::abs(value) >= STEP && unit + 1 < _fileSizeSuffixes.size(); ++unit) value /= STEP;
    return fmt::format("{} {:<{}}", InNumberFormat(value, numberFormat), _fileSizeSuffixes[unit],
                       std::max(minSuffixLength, 1));
}

std::string Utils::FormatLikeInspectorVariable(std::string_view str) {
    constexpr unsigned char FIRST_BEYOND_ASCII = 0x80;
    std::string label;
    bool isAfterCapital = false;
    for (const unsigned char c : str) {
        if (label.empty() && !std::isalnum(c) && c < FIRST_BEYOND_ASCII) continue;
        const bool capOrDigit = std::isupper(c) || std::isdigit(c);
        // A space comes only where a run of capitals or digits begins: "level2Boss" becomes "Level
        // 2Boss", and "HTTPServer" stays whole. An underscore counts as part of such a run, so
        // "my_Name" becomes "My_Name".
        if (!label.empty() && capOrDigit && !isAfterCapital) label += ' ';
        label += static_cast<char>(label.empty() ? std::toupper(c) : c);
        isAfterCapital = capOrDigit || c == '_';
    }
    return label;
}

std::unique_ptr<Picture> Utils::GetSolidTexture(Colour colour, int width, int height) {
    auto picture = std::make_unique<Picture>(Picture{std::max(width, 0), std::max(height, 0)});
    const Vec4 bytes = glm::round(glm::clamp(Vec4(colour.r, colour.g, colour.b, colour.a), 0.0f, 1.0f) * 255.0f);
    // Widened before multiplying, so large sizes do not overflow an int. Each pixel takes four
    // bytes.
    picture->pixels.resize(static_cast<std::size_t>(picture->width) * picture->height * Vec4::length());
    for (std::size_t i = 0; i < picture->pixels.size(); ++i)
        picture->pixels[i] = SaturatingCast<std::uint8_t>(bytes[static_cast<int>(i % Vec4::length())]);
    return picture;
}
