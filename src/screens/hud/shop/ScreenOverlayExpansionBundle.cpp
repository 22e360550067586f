/*
 * Sells the expansion bundle under a countdown. ShowOffer fills the labels when the popup opens or
 * the store connects, while OnUpdate rewrites the remaining time and dismisses the popup when none
 * is left. A successful purchase is reported to the bundle controller before the popup closes. One
 * purchase id ties the bundle, the price, the timer and the purchase together.
 */
#include "screens/hud/shop/ScreenOverlayExpansionBundle.h"

#include "economy/offers/IAPBundleController.h"
#include "flow/TimedEventController.h"
#include "flow/camera/CameraController.h"
#include "gamedata/GlobalDefines.h"
#include "gamedata/IAPBundle.h"
#include "platform/object/Registration.h"
#include "platform/ui/RichText.h"
#include "screens/Elements.h"
#include "screens/hud/shop/ShopTexts.h"
#include "services/purchasing/ProjectPurchaseFacade.h"
#include "ui/AmountTexts.h"

REGISTER(ScreenOverlayExpansionBundle)

namespace {
constexpr auto EXPANSION_OFFER = PurchaseFacadeBridge::EPurchaseItemId::BUNDLE_CAFE_EXPANSION;
}

void ScreenOverlayExpansionBundle::ShowOffer() {
    const Ref<IAPBundleController> bundles = IAPBundleController::_pInstance();
    const Ref<IAPBundle> bundle = bundles ? bundles->GetBundleByPurchaseId(EXPANSION_OFFER) : nullptr;
    // Without a bundle the labels keep their earlier text, and the countdown goes on.
    if (!bundle) return;
    ShopTexts::ShowPrice(_buttonText, EXPANSION_OFFER);
    Elements::SetText(_goldText, ShopTexts::GoldCoins(bundle->_pGold()));
    Elements::SetText(_moneyText, AmountText(bundle->_pMoney(), true) + " " + Elements::Localised(LOCALISED_NODE_CASH));
}

void ScreenOverlayExpansionBundle::OnUpdate() {
    OfferPopup::OnUpdate();
    if (_isClosingScreen || !_pIsShowing()) return;
    // Starts at 0 so that a lookup that writes nothing counts as expired.
    float seconds = 0;
    TimedEventController::TryGetEventTime(EnumText(EXPANSION_OFFER), seconds);
    if (!_timerText || seconds <= 0) return BtnOnDismiss();
    _timerText->SetText(GlobalDefines::TimeSpanToFormattedString(TimeSpan::FromSeconds(seconds)));
}

void ScreenOverlayExpansionBundle::BtnOnPurchase() {
    if (_isClosingScreen || !IAPBundleController::_pInstance()) return;
    ProjectPurchaseFacade::MakePurchase(EXPANSION_OFFER,
                                        Callback<bool>::To<&ScreenOverlayExpansionBundle::OnPurchaseComplete>(*this));
}

// A failed purchase closes the popup too, but does not reach the controller.
void ScreenOverlayExpansionBundle::OnPurchaseComplete(bool isSuccess) {
    if (isSuccess) IAPBundleController::_pInstance()->OnExpansionPurchased();
    CameraController::OnUIButtonPressed();
    CloseScreen();
}
