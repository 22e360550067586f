/*
 * Keeps a shop entry in step with the store: it looks up the bundle, works out whether the product
 * is owned, and shows either a price or the owned label. Setup() does this for a screen and again
 * once the store has connected, while a press goes through the purchase facade and comes back in
 * OnPurchaseComplete(). RefreshPurchaseButton() chooses by _isPurchased, so that flag has to be
 * right before it is called.
 */
#include "screens/hud/shop/ShopItemBase.h"

#include "cafe/CafeSound.h"
#include "economy/offers/IAPBundleController.h"
#include "gamedata/GlobalDefines.h"
#include "gamedata/IAPBundle.h"
#include "platform/animation/ClipPlayer.h"
#include "platform/object/Registration.h"
#include "platform/ui/Button.h"
#include "platform/ui/RichText.h"
#include "platform/ui/UiRect.h"
#include "screens/Elements.h"
#include "screens/ScreenQueries.h"
#include "screens/hud/shop/ScreenOverlayPremiumShop.h"
#include "screens/hud/shop/ShopTexts.h"
#include "services/purchasing/ProjectPurchaseFacade.h"
#include "services/purchasing/PurchaseFacade.h"

REGISTER(ShopItemBase)

void ShopItemBase::OnCreate() {
    Component::OnCreate();
    TovixEngine::Purchasing::PurchaseFacade::_pOnInitialised->Add<&ShopItemBase::OnStoreConnected>(*this);
}

void ShopItemBase::OnStoreConnected() {
    // An entry that has hidden is inactive, so a late connection passes it by. False keeps an
    // entry in view that turns out to be owned.
    if (Object().IsActiveInScene()) Setup(false);
}

void ShopItemBase::Setup(bool isInitialSetup) {
    // Without a controller the bundle of an earlier set-up stays, and without a bundle so do the
    // modifiers below.
    if (const auto bundles = IAPBundleController::_pInstance()) _bundle = bundles->GetBundleByPurchaseId(_purchaseId);
    _isPurchased = ProjectPurchaseFacade::HasPurchased(_purchaseId);
    ShowPurchasedMarker(_isPurchased);
    if (_bundle) _modifierTypes = _bundle->GetModifiers();
    if (isInitialSetup && _isPurchased && _hideWhenPurchased) Hide();
    RefreshPurchaseButton();
}

void ShopItemBase::RefreshPurchaseButton() {
    if (_purchaseButton) _purchaseButton->SetInteractable(!_isPurchased);
    if (_isPurchased) {
        Elements::SetText(_purchaseButtonText, Elements::Localised(LOCALISED_NODE_PURCHASED));
    } else {
        ShopTexts::ShowPrice(_purchaseButtonText, _purchaseId);
    }
}

void ShopItemBase::OnBtnPurchase() {
    ProjectPurchaseFacade::MakePurchase(_purchaseId, Callback<bool>::To<&ShopItemBase::OnPurchaseComplete>(*this));
    if (_purchaseButtonAnim) _purchaseButtonAnim->Play();
    PlayCafeSound(GlobalDefines::AUDIOGROUP_SFX_INTERACT);
}

void ShopItemBase::OnPurchaseComplete(bool isSuccess) {
    if (!isSuccess) return;
    // Set before the refresh, which reads it to lock the button and replace the price.
    _isPurchased = true;
    ShowPurchasedMarker(true);
    RefreshPurchaseButton();
    // The entry may also sit in a popup, with no premium shop to scroll.
    if (IsScreenShowing<ScreenOverlayPremiumShop>())
        ScreenOverlayPremiumShop::_pInstance()->SnapToItemAndRefreshShop(_contentRect);
}

void ShopItemBase::Hide() { Object().SetActive(false); }

void ShopItemBase::ShowPurchasedMarker(bool isShown) {
    if (_purchasedRect) _purchasedRect->Object().SetActive(isShown);
}
