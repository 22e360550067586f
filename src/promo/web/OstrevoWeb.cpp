#include "promo/web/OstrevoWeb.h"

#include <utility>

#include "platform/base/PerRun.h"
#include "promo/web/OstrevoEngineWebFramework.h"
#include "promo/web/OstrevoWebFramework.h"

namespace KorvaneOstrevoSDK {

std::shared_ptr<IOstrevoWebFramework>& OstrevoWeb::Framework() {
    struct InUse {
        std::shared_ptr<IOstrevoWebFramework> framework = std::make_shared<OstrevoWebFramework>();
    };
    static PerRun<InUse> inUse;
    return inUse->framework;
}

void OstrevoWeb::SetFrameworkType(OstrevoWebFrameworkType type) { Framework() = CreateFrameworkOfType(type); }

std::shared_ptr<IOstrevoWebFramework> OstrevoWeb::CreateFrameworkOfType(OstrevoWebFrameworkType type) {
    switch (type) {
        case OstrevoWebFrameworkType::Ostrevo:
            return std::make_shared<OstrevoWebFramework>();
        case OstrevoWebFrameworkType::Engine:
            return std::make_shared<OstrevoEngineWebFramework>();
    }
    return nullptr;
}

void OstrevoWeb::SendWebRequest(const OstrevoWebRequest& request, IOstrevoWebFramework::OnResponse callback) {
    if (const auto framework = Framework()) {
        framework->SendWebRequest(request, std::move(callback));
    } else {
        callback({0, "OstrevoWeb is missing framework. Set it via SetFrameworkType."});
    }
}

}  // namespace KorvaneOstrevoSDK
