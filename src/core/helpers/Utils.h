#pragma once

#include <string>
#include <string_view>

class Utils {
public:
    /// "1.5 KB", in units of 1024. The format has a 0 for each decimal; blanks fill the unit up to the given length.
    static std::string MemSizeToString(long long bytes, std::string_view numberFormat = "0.0", int minSuffixLength = 0);
};
