#pragma once

#include <string>
#include <vector>

#include "platform/io/Json.h"

namespace KorvaneOstrevoSDK {

/// Keeps the campaign key and the user id of a request out of the log: the service asks for no other proof of who is
/// calling.
class SecretMask {
public:
    explicit SecretMask(const Json& requestBody);

    /// The request's body, fit for the log.
    const std::string& Body() const { return _body; }
    /// A text from the service, which may repeat the secrets, or hold a user id that is new to us. It comes back
    /// as one line of a length that suits the log.
    std::string Apply(std::string text) const;

private:
    std::string _body;
    std::vector<std::string> _secrets;
};

}  // namespace KorvaneOstrevoSDK
