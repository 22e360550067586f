/*
 * Shows the gold and money of one bundle, found by its purchase id, and passes a press on to the
 * manager under the same id. The manager calls Setup for the amounts and UpdateTimer for the time
 * left.
 */
#include "screens/hud/shop/BundleOfferHud.h"

#include "economy/offers/IAPBundleController.h"
#include "flow/camera/CameraController.h"
#include "gamedata/IAPBundle.h"
#include "platform/object/Registration.h"
#include "platform/ui/RichText.h"
#include "screens/Elements.h"
#include "screens/hud/shop/BundleOfferManagerHud.h"
#include "tutorial/FtueController.h"
#include "ui/AmountTexts.h"

REGISTER(BundleOfferHud)

void BundleOfferHud::Setup() {
    if (const auto bundles = IAPBundleController::_pInstance()) _bundle = bundles->GetBundleByPurchaseId(_id);
    // Without a bundle the two amounts keep their earlier texts, while the timer and the press
    // still work by id.
    if (!_bundle) return;
    Elements::SetText(_coinText, "x" + AmountText(_bundle->_pGold()));
    Elements::SetText(_moneyText, AmountText(_bundle->_pMoney(), true));
}

void BundleOfferHud::UpdateTimer(std::string_view text) { Elements::SetText(_timerText, text); }

void BundleOfferHud::BtnOnPressed() {
    if (FtueController::_pBlockAdsAndBoosts()) return;
    BundleOfferManagerHud::OnPressedBundleOfferHud(_id);
    CameraController::OnUIButtonPressed();
}
