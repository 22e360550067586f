#include "promo/web/OstrevoWebResponse.h"

#include <fmt/format.h>

#include "platform/io/Text.h"

namespace KorvaneOstrevoSDK {

std::string OstrevoWebResponse::ToString() const {
    std::size_t end = 0;
    for (std::size_t count = 0; count < ToStringDataMaxLength && end < Data.size(); ++count) Text::Next(Data, end);
    return fmt::format("{0} - {1} - ", StatusCode, StatusDescription) + Data.substr(0, end) +
           (end < Data.size() ? "..." : "");
}

}  // namespace KorvaneOstrevoSDK
