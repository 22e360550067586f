#include "online/BootParams.h"

#include "core/helpers/ReplaceAll.h"
#include "platform/io/Files.h"
#include "platform/io/Text.h"

namespace {
constexpr const char* PREPEND_FILE_PATH = "file:///";
}  // namespace

std::string BootParams::ValidateURL(std::string_view url) {
    const std::string decoded = Text::UrlUnescape(url);
    if (decoded.starts_with("http")) return decoded;
    const std::string FULL_DATA_PATH = PREPEND_FILE_PATH + Files::DataFolder().string();
    return ReplaceAll(FULL_DATA_PATH, "%20", " ") + "/" + decoded;
}
