#pragma once

#include "promo/web/IOstrevoWebFramework.h"
#include "promo/web/OstrevoHttpClient.h"

namespace KorvaneOstrevoSDK {

/// Answers as a general HTTP client does: the description is the words beside the status, or why none came.
class OstrevoWebFramework final : public IOstrevoWebFramework {
public:
    void SendWebRequest(const OstrevoWebRequest& request, OnResponse callback) override;

private:
    static OstrevoWebResponse ReadResponse(const HttpRequest& finished);

    OstrevoHttpClient& _client = OstrevoHttpClient::Current();
};

}  // namespace KorvaneOstrevoSDK
