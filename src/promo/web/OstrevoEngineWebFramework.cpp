#include "promo/web/OstrevoEngineWebFramework.h"

#include <utility>

#include "promo/web/OstrevoHttpClient.h"

namespace KorvaneOstrevoSDK {

void OstrevoEngineWebFramework::SendWebRequest(const OstrevoWebRequest& request, OnResponse callback) {
    const auto read = [](const HttpRequest& finished) {
        return OstrevoWebResponse{finished.Status(), finished.Error(), std::string(finished.Text())};
    };
    OstrevoHttpClient::Current().Send(request, "application/json", read, std::move(callback));
}

}  // namespace KorvaneOstrevoSDK
