#pragma once

#include <string>

#include "platform/services/Service.h"

/// Shows a page of the web over the game.
class WebBrowser : public Service<WebBrowser> {
public:
    struct Page {
        std::string address, title;
        /// On the button that leads back to the game.
        std::string back = "Back";
    };
    /// Nothing happens while another page is open.
    virtual void Open(const Page& page) = 0;
    /// From the call of Open until the game goes on.
    virtual bool IsOpen() const = 0;

    /// Shows no pages, but can hand them on to the device's own browser.
    static std::shared_ptr<WebBrowser> MakeStandIn();
};
