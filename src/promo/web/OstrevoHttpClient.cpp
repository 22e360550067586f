#include "promo/web/OstrevoHttpClient.h"

#include <utility>

#include "platform/base/PerRun.h"
#include "platform/frame/App.h"

namespace KorvaneOstrevoSDK {

namespace {
/// One request holds up all others, so a server that only drips must not keep it for ever.
constexpr double REQUEST_SECONDS = 100;
constexpr std::size_t MAX_REPLY_BYTES = 1 << 20;

PerRun<OstrevoHttpClient> currentClient;
const FrameStep deliveryStep(
    App::Phase::PUBLISH, [] { currentClient->DeliverResponses(); }, 1);
}  // namespace

OstrevoHttpClient& OstrevoHttpClient::Current() { return currentClient; }

void OstrevoHttpClient::Send(const OstrevoWebRequest& request, const std::string& contentType, ReadResponse read,
                             IOstrevoWebFramework::OnResponse callback) {
    _transfers.push_back({CreateHttpRequestMessage(request, contentType), read, std::move(callback)});
}

HttpRequest OstrevoHttpClient::CreateHttpRequestMessage(const OstrevoWebRequest& request,
                                                        const std::string& contentType) {
    if (!Http::IsSecure(request.Url)) return {};
    HttpRequest message = HttpRequest::Post(request.Url, request.Data, contentType);
    if (request.Method != "POST") message.SetMethod(request.Method);
    message.RedirectOnlyToHttps();
    message.LimitSeconds(REQUEST_SECONDS);
    message.LimitBody(MAX_REPLY_BYTES);
    return message;
}

void OstrevoHttpClient::DeliverResponses() {
    for (Transfer& transfer : std::exchange(_transfers, {})) {
        if (!transfer.message) {
            transfer.callback.CallGuarded({0, "The address is no secure web address"});
        } else if (transfer.message.IsDone()) {
            transfer.callback.CallGuarded(transfer.read(transfer.message));
        } else {
            _transfers.push_back(std::move(transfer));
        }
    }
}

}  // namespace KorvaneOstrevoSDK
