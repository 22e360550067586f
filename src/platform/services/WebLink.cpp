/*
 * Checks an address and passes it to the current service, which gives it to SDL or, without a
 * player, to the log. Follow does not check again, so it relies on being reached through Open.
 */
#include "platform/services/WebLink.h"

#include <SDL2/SDL.h>

#include <algorithm>

#include "platform/base/Log.h"
#include "platform/services/PlayerScript.h"

namespace {
class DeviceBrowser final : public WebLink {
    void Follow(const std::string& address) override {
        if (!PlayerScript::IsPlayerPresent()) return Log::Info("The browser would open " + address);
        if (SDL_OpenURL(address.c_str()) != 0) Log::Error(std::string("No browser opens: ") + SDL_GetError(), address);
    }
};
}  // namespace

bool WebLink::IsSafe(std::string_view address) {
    const auto begins = [&](std::string_view scheme) {
        return address.size() > scheme.size() &&
               std::equal(scheme.begin(), scheme.end(), address.begin(),
                          [](char a, char b) { return a == (b >= 'A' && b <= 'Z' ? b + ('a' - 'A') : b); });
    };
    // Without the cast, bytes above 127 would be negative where char is signed, and be refused
    // like control characters.
    const bool isPlain = std::none_of(address.begin(), address.end(),
                                      [](char c) { return static_cast<unsigned char>(c) <= ' ' || c == '\x7f'; });
    return isPlain && (begins("https://") || begins("http://"));
}

void WebLink::Open(const std::string& address) {
    if (!IsSafe(address)) return Log::Error("This is no web address, so it is not opened", address);
    Current().Follow(address);
}

std::shared_ptr<WebLink> WebLink::MakeStandIn() { return std::make_shared<DeviceBrowser>(); }
