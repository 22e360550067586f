/*
 * Adds two things to a shop entry: gold in place of modifiers that are already active, and the
 * countdown of a timed offer. Setup() clears _extraGoldAmount, then SetBundleUiMods() adds to it,
 * and GetTotalGold() joins it to the bundle's own gold for display. A successful purchase pays out
 * that same field, so the extra gold shown and the extra gold paid have one source.
 */
#include "screens/hud/shop/ShopItemBundle.h"

#include "economy/buffs/BuffModifierController.h"
#include "economy/offers/IAPBundleController.h"
#include "flow/TimedEventController.h"
#include "gamedata/IAPBundle.h"
#include "platform/object/Registration.h"
#include "platform/ui/RichText.h"
#include "screens/Elements.h"
#include "screens/hud/shop/BundleUIModifier.h"
#include "screens/hud/shop/ShopTexts.h"
#include "ui/AmountTexts.h"

REGISTER(ShopItemBundle)

void ShopItemBundle::Setup(bool isInitialSetup) {
    ShopItemBase::Setup(isInitialSetup);
    // Set-up can run again, and without this the gold for active modifiers would pile up.
    _extraGoldAmount = 0;
    _expireEventId = EnumText(_purchaseId);
    if (!_bundleUiMods.empty()) SetBundleUiMods();
}

void ShopItemBundle::SetBundleUiMods() {
    if (_isPurchased) return;
    std::size_t numConverted = 0;
    // The lists are matched by index, so nothing is converted when their sizes differ.
    if (_modifierTypes.size() == _bundleUiMods.size()) {
        for (std::size_t i = 0; i < _modifierTypes.size(); ++i) {
            if (BuffModifierController::IsBuffModifierActive(_modifierTypes[i])) {
                _bundleUiMods[i]->Object().SetActive(false);
                if (TryConvertToExtraGold(_modifierTypes[i])) ++numConverted;
            } else {
                _bundleUiMods[i]->Setup(_modifierTypes[i]);
            }
        }
    }
    // With two modifiers, both turned into gold, 2 < 2 fails and the entry hides, as nothing but
    // gold is left. With one of them turned, 1 < 2 holds and the raised amount shows. An active
    // modifier that is worth no gold does not count as turned, so it keeps the entry in view.
    if (numConverted < _modifierTypes.size()) {
        SetGoldAmountText();
    } else {
        Hide();
    }
}

void ShopItemBundle::SetGoldAmountText() {
    const double gold = GetTotalGold();
    if (const std::string text = ShopTexts::GoldCoins(gold); !text.empty()) Elements::SetText(_goldDescText, text);
    Elements::SetText(_largeGoldText, "x" + AmountText(gold));
    if (_goldLine) _goldLine->SetActive(gold > 0);
}

bool ShopItemBundle::TryConvertToExtraGold(EBuffModifierType modifier) {
    const Ref<IAPBundleController> bundles = IAPBundleController::_pInstance();
    double gold = 0;
    if (!bundles || !bundles->TryConvertBundleModToGold(modifier, gold)) return false;
    _extraGoldAmount += gold;
    return true;
}

double ShopItemBundle::GetTotalGold() const { return _bundle->_pGold() + _extraGoldAmount; }

void ShopItemBundle::OnUpdate() {
    ShopItemBase::OnUpdate();
    Update();
}

void ShopItemBundle::Update() {
    if (!_canExpire) return;
    float seconds = 0;
    // An event without a time counts as over, like one that has run down to 0.
    if (!TimedEventController::TryGetEventTime(_expireEventId, seconds) || seconds <= 0) return Hide();
    Elements::SetText(_expireText, ShopTexts::OfferEnds(seconds));
}

void ShopItemBundle::OnPurchaseComplete(bool isSuccess) {
    // Comes before the base handler, which calls into the shop: a Setup() in the course of that
    // would put the amount back to 0.
    if (isSuccess) IAPBundleController::PayExtraGold(_extraGoldAmount);
    ShopItemBase::OnPurchaseComplete(isSuccess);
}
