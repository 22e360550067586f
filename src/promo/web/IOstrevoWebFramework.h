#pragma once

#include "platform/object/Callback.h"
#include "promo/web/OstrevoWebRequest.h"
#include "promo/web/OstrevoWebResponse.h"

namespace KorvaneOstrevoSDK {

/// A way of sending requests to the campaign service.
class IOstrevoWebFramework {
public:
    using OnResponse = Callback<const OstrevoWebResponse&>;

    virtual ~IOstrevoWebFramework() = default;
    /// Calls back exactly once, on the main thread.
    virtual void SendWebRequest(const OstrevoWebRequest& request, OnResponse callback) = 0;
};

}  // namespace KorvaneOstrevoSDK
