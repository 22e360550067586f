#pragma once

#include <initializer_list>
#include <string>
#include <string_view>

#include "platform/base/Enum.h"

namespace TovixEngine {

/// Puts an address together, part by part. A part out of order throws std::logic_error and adds nothing.
class UrlBuilder {
public:
    MEMBER_ENUM(EPart, NULL_, SCHEME, AUTH, PATH, QUERY)
    static constexpr int NO_PORT = -1;

    UrlBuilder() = default;
    explicit UrlBuilder(std::string_view url) { SetUrl(url); }
    /// The beginning of an address, to go on from.
    void SetUrl(std::string_view url);
    void Reset();

    UrlBuilder& AppendScheme(std::string_view scheme);
    UrlBuilder& AppendAuthority(std::string_view host, std::string_view user = {}, int port = NO_PORT);
    /// Must not be empty.
    UrlBuilder& AppendPath(std::string_view path);
    UrlBuilder& AppendQuery(std::string_view key, std::string_view value, bool doUrlEncode = true);
    const std::string& ToString() const { return _sb; }

    static std::string UrlEncode(std::string_view text);
    /// Throws for a last slash that leaves no room for a scheme.
    static EPart GetLastPart(std::string_view url);

private:
    UrlBuilder& Append(EPart part, std::initializer_list<EPart> allowedAfter, std::string_view text);

    std::string _sb;
    EPart _lastPart = EPart::NULL_;
};

}  // namespace TovixEngine
