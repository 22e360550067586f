#include "promo/SecretMask.h"

#include <algorithm>
#include <array>
#include <string_view>

#include <fmt/format.h>

#include "platform/io/Text.h"

namespace KorvaneOstrevoSDK {

namespace {
constexpr std::array<std::string_view, 2> SECRET_MEMBERS{"key", "user_id"};
constexpr std::string_view MASK = "***";
constexpr std::size_t MAX_LINE_BYTES = 2000;

/// Copies the text, with the mask in place of what `lengthOfSecret` finds behind each `mark`.
template <class F>
std::string MaskBehind(std::string_view text, std::string_view mark, std::string_view keptMark, F lengthOfSecret) {
    std::string masked;
    for (auto at = text.find(mark); at != text.npos; at = text.find(mark)) {
        masked.append(text.substr(0, at)).append(keptMark).append(MASK);
        text.remove_prefix(at + mark.size());
        text.remove_prefix(std::min(lengthOfSecret(text), text.size()));
    }
    return masked.append(text);
}

std::string MaskValue(std::string_view text, std::string_view value) {
    return MaskBehind(text, value, "", [](std::string_view) { return std::size_t{0}; });
}

/// By the look of the text, since it need not be whole JSON.
std::string MaskMember(std::string_view text, std::string_view name) {
    const std::string quoted = fmt::format("\"{}\"", name);
    return MaskBehind(text, quoted, quoted + ":", [](std::string_view rest) { return rest.find_first_of(",}"); });
}

/// Line ends could forge log lines, and other control characters steer the terminal.
std::string AsOneShortLine(std::string_view text) {
    std::string line;
    std::size_t at = 0;
    while (at < text.size() && line.size() < MAX_LINE_BYTES) {
        const char32_t character = Text::Next(text, at);
        const bool isControl = character < U' ' || (character >= U'\x7F' && character <= U'\x9F');
        Text::Append(line, isControl ? U' ' : character);
    }
    return at < text.size() ? line + "..." : line;
}
}  // namespace

SecretMask::SecretMask(const Json& requestBody) {
    Json body = Json::Object();
    for (const auto& [name, value] : requestBody.Members()) {
        const bool isSecret = std::ranges::count(SECRET_MEMBERS, name) > 0 && !value.AsText().empty();
        if (isSecret) _secrets.push_back(value.AsText());
        body.Set(name, isSecret ? Json(MASK) : value);
    }
    _body = body.ToJson();
}

std::string SecretMask::Apply(std::string text) const {
    for (const std::string& secret : _secrets) text = MaskValue(text, secret);
    for (const std::string_view name : SECRET_MEMBERS) text = MaskMember(text, name);
    // Cut last, or half a secret could stay.
    return AsOneShortLine(text);
}

}  // namespace KorvaneOstrevoSDK
