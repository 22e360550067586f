#pragma once

#include <memory>

#include "platform/base/Enum.h"
#include "promo/web/IOstrevoWebFramework.h"

namespace KorvaneOstrevoSDK {

ENUM(OstrevoWebFrameworkType, Engine, Ostrevo)

/// Where all requests to the campaign service leave.
class OstrevoWeb {
public:
    /// An OstrevoWebFramework until another one is set; it may be none.
    static std::shared_ptr<IOstrevoWebFramework>& Framework();
    static void SetFrameworkType(OstrevoWebFrameworkType type);
    /// None for a type that does not exist.
    static std::shared_ptr<IOstrevoWebFramework> CreateFrameworkOfType(OstrevoWebFrameworkType type);

    /// Without a framework it calls back inside the call.
    static void SendWebRequest(const OstrevoWebRequest& request, IOstrevoWebFramework::OnResponse callback);
};

}  // namespace KorvaneOstrevoSDK
