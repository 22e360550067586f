/*
 * Declares a button that is tied together by _id: Setup finds the bundle with it, a press passes
 * it on, and the manager looks up the timer by it.
 */
#pragma once

#include <string_view>

#include "platform/object/Component.h"
#include "services/purchasing/PurchaseFacadeBridge.h"

class IAPBundle;
class RichText;

/// The HUD's button of a timed offer. BundleOfferManagerHud shows and hides it.
class BundleOfferHud final : public Component {
public:
    PurchaseFacadeBridge::EPurchaseItemId _pId() const { return _id; }

    void Setup();
    void UpdateTimer(std::string_view text);
    void BtnOnPressed();

private:
    PurchaseFacadeBridge::EPurchaseItemId _id = PurchaseFacadeBridge::EPurchaseItemId::NULL_;
    Ref<RichText> _timerText, _coinText, _moneyText;

    // Stays null until Setup finds a bundle for _id.
    Ref<IAPBundle> _bundle;

    FIELDS(Component, _id, _timerText, _coinText, _moneyText)
    HANDLERS(BtnOnPressed)
};
