/*
 * Stands in for a web browser with a dialogue that names the site and can hand the address to
 * WebLink. A flag, set in Open and cleared by the answer, drops the calls in between.
 */
#include "platform/services/WebBrowser.h"

#include "platform/services/ModalPage.h"
#include "platform/services/PageTexts.h"
#include "platform/services/PlayerScript.h"
#include "platform/services/WebLink.h"

namespace {
/// "www.example.com": the rest of an address tells a reader little.
std::string Site(const std::string& address) {
    const auto begin = address.find("://");
    return begin == std::string::npos ? address
                                      : address.substr(begin + 3, address.find_first_of("/?#", begin + 3) - begin - 3);
}

class OutsideBrowser final : public WebBrowser {
public:
    void Open(const Page& page) override {
        if (std::exchange(_isOpen, true)) return;
        ModalPage::Open({.picture = "🌍",
                         .title = page.title,
                         .text = PageTexts::Get("PAGE_BROWSER_TEXT", Site(page.address)),
                         .buttons = {{PageTexts::Get("PAGE_BROWSER_OPEN"), ModalPage::Face::PISTACHIO}, {page.back}}},
                        PlayerScript::IsPlayerPresent() ? std::nullopt : std::optional(1),
                        Callback<int>(*this, [this, address = page.address](int button) {
                            // The address was copied into the callback, since the page is only
                            // borrowed for the call of Open.
                            _isOpen = false;
                            if (button == 0) WebLink::Open(address);
                        }));
    }
    bool IsOpen() const override { return _isOpen; }

private:
    bool _isOpen = false;
};
}  // namespace

std::shared_ptr<WebBrowser> WebBrowser::MakeStandIn() { return std::make_shared<OutsideBrowser>(); }
