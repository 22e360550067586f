/*
 * Decides on each update which timed offers have a visible button and what their timers say. The
 * time left comes from the event named after the button's purchase id, and IsOfferOpenHere adds
 * the conditions of the bundle and the café. A press comes back through a static handler, which
 * needs no manager object and goes to the bundle controller.
 */
#include "screens/hud/shop/BundleOfferManagerHud.h"

#include "cafe/CafeSound.h"
#include "economy/offers/IAPBundleController.h"
#include "flow/GameController.h"
#include "flow/TimedEventController.h"
#include "gamedata/GlobalDefines.h"
#include "gamedata/IAPBundle.h"
#include "platform/object/Registration.h"
#include "screens/hud/shop/BundleOfferHud.h"

REGISTER(BundleOfferManagerHud)

namespace {
bool IsOfferOpenHere(IAPBundleController& bundles, PurchaseFacadeBridge::EPurchaseItemId id) {
    if (bundles.IsBundlePurchased(id) || bundles.IsBundleOfferExpired(id)) return false;
    const Ref<IAPBundle> bundle = bundles.GetBundleByPurchaseId(id);
    // A known bundle needs a positive expiry time, while an id without a bundle passes this check.
    if (bundle && bundle->_pExpiryTimeSecs() <= 0) return false;
    // In VARI_REREDAR each offer that got this far is open; in other cafés those that
    // IsShowDedoDuzizirOnly marks stay hidden.
    return GameController::_pCurrentCafe() == GameDefines::ECafe::VARI_REREDAR || !bundles.IsShowDedoDuzizirOnly(id);
}
}  // namespace

void BundleOfferManagerHud::SetupBundles() {
    for (const Ref<BundleOfferHud>& button : _bundleOffersHud) {
        if (button) button->Setup();
    }
}

void BundleOfferManagerHud::OnUpdate() {
    Component::OnUpdate();
    const Ref<IAPBundleController> bundles = IAPBundleController::_pInstance();
    if (!bundles) return;
    for (const Ref<BundleOfferHud>& button : _bundleOffersHud) {
        if (!button) continue;
        // The result of the lookup below is not tested. If it leaves this 0 untouched, the button
        // is hidden.
        float seconds = 0;
        TimedEventController::TryGetEventTime(EnumText(button->_pId()), seconds);
        const bool isShown = seconds > 0 && IsOfferOpenHere(*bundles, button->_pId());
        button->Object().SetActive(isShown);
        if (isShown) button->UpdateTimer(GlobalDefines::TimeSpanToFormattedString(TimeSpan::FromSeconds(seconds)));
    }
}

void BundleOfferManagerHud::OnPressedBundleOfferHud(PurchaseFacadeBridge::EPurchaseItemId id) {
    const Ref<IAPBundleController> bundles = IAPBundleController::_pInstance();
    if (!bundles) return;
    PlayCafeSound(GlobalDefines::AUDIOGROUP_SFX_INTERACT);
    bundles->TryShowBundleOffer(id);
}
