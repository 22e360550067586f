#include "promo/web/OstrevoWebFramework.h"

#include <utility>

#include <fmt/format.h>

#include "platform/io/Text.h"

namespace KorvaneOstrevoSDK {

void OstrevoWebFramework::SendWebRequest(const OstrevoWebRequest& request, OnResponse callback) {
    _client.Send(request, "application/json; charset=utf-8", &ReadResponse, std::move(callback));
}

OstrevoWebResponse OstrevoWebFramework::ReadResponse(const HttpRequest& finished) {
    if (finished.Status() == 0) return {0, finished.Error()};
    OstrevoWebResponse response{finished.Status(), finished.Reason(), std::string(finished.Text())};
    // An error status is an answer like any other, and its error text only repeats it.
    const std::string statusLine = fmt::format("{} {}", finished.Status(), finished.Reason());
    const bool isBodyLost = !finished.Error().empty() && finished.Error() != Text::Trim(statusLine);
    if (isBodyLost) response.StatusDescription += " - " + finished.Error();
    return response;
}

}  // namespace KorvaneOstrevoSDK
