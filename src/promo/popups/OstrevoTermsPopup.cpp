#include "promo/popups/OstrevoTermsPopup.h"

#include <utility>

#include "platform/object/Registration.h"
#include "platform/ui/RichText.h"
#include "ui/PlainText.h"

REGISTER(KorvaneOstrevoSDK::OstrevoTermsPopup)

namespace KorvaneOstrevoSDK {

void OstrevoTermsPopup::OnCreate() {
    OstrevoPopup::OnCreate();
    instance = this;
}

void OstrevoTermsPopup::OnDestroy() {
    if (instance->Get() == this) instance = nullptr;
    OstrevoPopup::OnDestroy();
}

void OstrevoTermsPopup::Show(const std::string& terms, OnPopupClosed onClosed) {
    OstrevoPopup::Show(std::move(onClosed));
    landscapeTermsText->SetText(AsPlainText(terms));
    portraitTermsText->SetText(AsPlainText(terms));
}

}  // namespace KorvaneOstrevoSDK
