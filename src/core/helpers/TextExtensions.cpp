/*
 * Writes colours as hexadecimal text and prepares form posts for later.
 */
#include "core/helpers/TextExtensions.h"

#include <algorithm>

#include "platform/base/Maths.h"

namespace Extensions {

std::string ToRGBHash(Colour color) {
    // The fraction is cut off: 0.5 gives 127.5, then 127, which reads 7F.
    const auto part = [](float channel) { return static_cast<unsigned>(SaturatingCast<int>(channel * 255)); };
    return fmt::format("#{:02X}{:02X}{:02X}", part(color.r), part(color.g), part(color.b));
}

std::function<HttpRequest()> HttpPost(std::string url, const std::map<std::string, std::string>& post) {
    // Copied, so the returned function does not depend on the map.
    std::vector<std::pair<std::string, std::string>> fields(post.begin(), post.end());
    return [url = std::move(url), fields = std::move(fields)] { return HttpRequest::PostForm(url, fields); };
}

}  // namespace Extensions
