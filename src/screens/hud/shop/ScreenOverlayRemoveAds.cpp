/*
 * Sells the removal of adverts: ShowOffer prices it, BtnOnPurchase hands the request to the
 * purchase facade, and the facade's callback closes the popup.
 */
#include "screens/hud/shop/ScreenOverlayRemoveAds.h"

#include "gamedata/GlobalDefines.h"
#include "platform/animation/ClipPlayer.h"
#include "platform/object/Registration.h"
#include "platform/ui/RichText.h"
#include "screens/hud/shop/ShopTexts.h"
#include "services/purchasing/ProjectPurchaseFacade.h"

REGISTER(ScreenOverlayRemoveAds)

void ScreenOverlayRemoveAds::ShowOffer() {
    ShopTexts::ShowPrice(_costText, PurchaseFacadeBridge::EPurchaseItemId::REMOVE_ADS);
}

void ScreenOverlayRemoveAds::BtnOnPurchase() {
    // A tap during the exit clip must not start a purchase.
    if (_isClosingScreen) return;
    ProjectPurchaseFacade::MakePurchase(PurchaseFacadeBridge::EPurchaseItemId::REMOVE_ADS,
                                        Callback<bool>::To<&ScreenOverlayRemoveAds::OnPurchaseComplete>(*this));
    if (_animBtnPurchase) _animBtnPurchase->Play();
    PlaySound(GlobalDefines::AUDIOGROUP_SFX_INTERACT);
}

// Closes after a failed purchase as well, so another try means opening the popup again.
void ScreenOverlayRemoveAds::OnPurchaseComplete(bool /*isSuccess*/) { CloseScreen(); }
