/*
 * Builds a URL piece by piece and enforces the order scheme, authority, path, query. _lastPart
 * remembers the newest piece, and Append throws before it changes anything if the next one may not
 * follow.
 */
#include "online/UrlBuilder.h"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>

#include "platform/io/Text.h"

namespace TovixEngine {

void UrlBuilder::SetUrl(std::string_view url) {
    // Comes first because it can throw; the old URL then stays whole.
    _lastPart = GetLastPart(url);
    _sb = url;
}

void UrlBuilder::Reset() { SetUrl({}); }

UrlBuilder::EPart UrlBuilder::GetLastPart(std::string_view url) {
    // Tested before the slashes, since a query may contain some.
    if (url.find('?') != url.npos) return EPart::QUERY;
    const std::size_t slash = url.rfind('/');
    if (slash == url.npos) return url.find(':') != url.npos ? EPart::SCHEME : EPart::NULL_;
    if (slash < 2) throw std::invalid_argument(fmt::format("Invalid slash placement: {}", slash));
    return url[slash - 1] == '/' ? EPart::AUTH : EPart::PATH;
}

UrlBuilder& UrlBuilder::Append(EPart part, std::initializer_list<EPart> allowedAfter, std::string_view text) {
    if (std::ranges::find(allowedAfter, _lastPart) == allowedAfter.end())
        throw std::logic_error("Invalid call. _lastPart = " + EnumText(_lastPart));
    _sb += text;
    _lastPart = part;
    return *this;
}

UrlBuilder& UrlBuilder::AppendScheme(std::string_view scheme) {
    return Append(EPart::SCHEME, {EPart::NULL_}, fmt::format("{}:", scheme));
}

// A negative port is left out.
UrlBuilder& UrlBuilder::AppendAuthority(std::string_view host, std::string_view user, int port) {
    std::string text = fmt::format("//{}{}{}", user, user.empty() ? "" : "@", host);
    if (port >= 0) text += fmt::format(":{}", port);
    return Append(EPart::AUTH, {EPart::SCHEME}, text);
}

UrlBuilder& UrlBuilder::AppendPath(std::string_view path) {
    if (path.empty()) throw std::invalid_argument("Invalid call. The path is empty");
    return Append(EPart::PATH, {EPart::SCHEME, EPart::AUTH, EPart::PATH},
                  fmt::format("{}{}", path.starts_with('/') ? "" : "/", path));
}

UrlBuilder& UrlBuilder::AppendQuery(std::string_view key, std::string_view value, bool doUrlEncode) {
    const auto written = [&](std::string_view text) { return doUrlEncode ? UrlEncode(text) : std::string(text); };
    // A query needs a path before it. After "/a", adding k=1 and j=2 gives "/a?k=1&j=2".
    return Append(EPart::QUERY, {EPart::PATH, EPart::QUERY},
                  fmt::format("{}{}={}", _lastPart == EPart::PATH ? '?' : '&', written(key), written(value)));
}

std::string UrlBuilder::UrlEncode(std::string_view text) { return Text::UrlEscape(text); }

}  // namespace TovixEngine
