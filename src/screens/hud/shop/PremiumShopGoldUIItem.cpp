/*
 * Keeps a gold pack's price and amount current by running Setup on each update. The item id alone
 * links the button to its price, its bundle and its purchase. The result of a purchase comes back
 * through a callback, which plays an effect on the top bar but adds no gold itself.
 */
#include "screens/hud/shop/PremiumShopGoldUIItem.h"

#include "cafe/CafeSound.h"
#include "economy/offers/IAPBundleController.h"
#include "gamedata/GlobalDefines.h"
#include "gamedata/IAPBundle.h"
#include "platform/animation/ClipPlayer.h"
#include "platform/object/Registration.h"
#include "platform/ui/RichText.h"
#include "screens/Elements.h"
#include "screens/ScreenQueries.h"
#include "screens/hud/ScreenLayerTopMain.h"
#include "screens/hud/shop/ShopTexts.h"
#include "services/purchasing/ProjectPurchaseFacade.h"
#include "ui/AmountTexts.h"

REGISTER(PremiumShopGoldUIItem)

void PremiumShopGoldUIItem::OnUpdate() {
    Component::OnUpdate();
    Setup();
}

void PremiumShopGoldUIItem::Setup() {
    ShopTexts::ShowPrice(_costText, _itemID);
    if (const auto bundles = IAPBundleController::_pInstance()) _bundle = bundles->GetBundleByPurchaseId(_itemID);
    // Until a bundle is found, the label keeps the text it has.
    if (_bundle) Elements::SetText(_goldText, AmountText(_bundle->_pGold()));
}

void PremiumShopGoldUIItem::BtnOnPurchase() {
    ProjectPurchaseFacade::MakePurchase(_itemID, Callback<bool>::To<&PremiumShopGoldUIItem::OnPurchaseComplete>(*this));
    if (_animBtnPurchase) _animBtnPurchase->Play();
    PlayCafeSound(GlobalDefines::AUDIOGROUP_SFX_INTERACT);
}

void PremiumShopGoldUIItem::OnPurchaseComplete(bool isSuccess) {
    // The instance is used directly, so the screen has to be showing first.
    if (isSuccess && IsScreenShowing<ScreenLayerTopMain>()) ScreenLayerTopMain::_pInstance()->PlayGoldPfx();
}
