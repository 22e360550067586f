#pragma once

#include <cstddef>
#include <string>

namespace KorvaneOstrevoSDK {

struct OstrevoWebResponse {
    static constexpr std::size_t ToStringDataMaxLength = 64;

    /// 0 when no answer came.
    long long StatusCode = 0;
    std::string StatusDescription;
    std::string Data;

    bool IsHttpError() const { return StatusCode >= 400; }
    bool IsNetworkError() const { return !IsHttpError() && StatusCode != 200; }
    /// With only the beginning of long data.
    std::string ToString() const;
};

}  // namespace KorvaneOstrevoSDK
