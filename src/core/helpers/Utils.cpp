#include "core/helpers/Utils.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <cmath>

#include "platform/io/NumberText.h"

std::string Utils::MemSizeToString(long long bytes, std::string_view numberFormat, int minSuffixLength) {
    constexpr std::array _fileSizeSuffixes{"B", "KB", "MB", "GB", "TB"};
    constexpr double STEP = 1024;
    double value = static_cast<float>(bytes);
    std::size_t unit = 0;
    for (; std::abs(value) >= STEP && unit + 1 < _fileSizeSuffixes.size(); ++unit) value /= STEP;
    const std::size_t point = numberFormat.find('.');
    const int decimals = point == numberFormat.npos ? 0 : static_cast<int>(numberFormat.size() - point - 1);
    return fmt::format("{} {:<{}}", NumberText::Fixed(value, decimals), _fileSizeSuffixes[unit],
                       std::max(minSuffixLength, 1));
}
