#pragma once

#include <string>
#include <string_view>

#include "platform/services/Service.h"

/// Opens web addresses in the device's browser.
class WebLink : public Service<WebLink> {
public:
    /// Only "http" and "https" are followed; anything else is an error line. It never passes through a shell.
    static void Open(const std::string& address);
    static bool IsSafe(std::string_view address);

    /// Without a player, a line in the log takes the browser's place.
    static std::shared_ptr<WebLink> MakeStandIn();

protected:
    virtual void Follow(const std::string& address) = 0;
};
