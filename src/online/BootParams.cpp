#include "online/BootParams.h"

#include "online/ReplaceAll.h"
#include "platform/io/Files.h"
#include "platform/io/Text.h"

namespace {
constexpr const char* PREPEND_FILE_PATH = "file:///";
}  // namespace

std::string BootParams::ValidateURL(std::string_view url) {
    const std::string decoded = Text::UrlUnescape(url);
    if (decoded.starts_with("http")) return decoded;
    return PREPEND_FILE_PATH + ReplaceAll(Files::DataFolder().string(), "%20", " ") + "/" + decoded;
}
