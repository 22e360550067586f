#pragma once

#include <string>

#include "promo/popups/OstrevoPopup.h"

class RichText;

namespace KorvaneOstrevoSDK {

/// The small print of a campaign. One serves all the other popups.
class OstrevoTermsPopup final : public OstrevoPopup {
public:
    static inline PerRun<Ref<OstrevoTermsPopup>> instance;

    using OstrevoPopup::Show;
    void Show(const std::string& terms, OnPopupClosed onClosed);

protected:
    void OnCreate() override;
    void OnDestroy() override;

private:
    Ref<RichText> landscapeTermsText, portraitTermsText;

    FIELDS(OstrevoPopup, landscapeTermsText, portraitTermsText)
};

}  // namespace KorvaneOstrevoSDK
