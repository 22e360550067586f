#pragma once

#include <string>
#include <vector>

#include "platform/io/Http.h"
#include "promo/web/IOstrevoWebFramework.h"

namespace KorvaneOstrevoSDK {

/// Carries the requests of both frameworks to their end, also when the framework is replaced meanwhile. It sends
/// nothing to an address that is not secure, since every request holds the campaign key.
class OstrevoHttpClient {
public:
    using ReadResponse = OstrevoWebResponse (*)(const HttpRequest& finished);

    static OstrevoHttpClient& Current();

    void Send(const OstrevoWebRequest& request, const std::string& contentType, ReadResponse read,
              IOstrevoWebFramework::OnResponse callback);
    /// Once a frame.
    void DeliverResponses();

private:
    struct Transfer {
        /// None for a request that was refused.
        HttpRequest message;
        ReadResponse read;
        IOstrevoWebFramework::OnResponse callback;
    };

    static HttpRequest CreateHttpRequestMessage(const OstrevoWebRequest& request, const std::string& contentType);

    std::vector<Transfer> _transfers;
};

}  // namespace KorvaneOstrevoSDK
