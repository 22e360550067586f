/*
 * Presents a dated bundle of decor and pays gold in place of items already owned. ShowOffer
 * fetches the bundle, lets ShowContents fill the lines and add up _extraGoldAmount, and then shows
 * the gold and the price. OnUpdate runs the countdown and closes the popup at its end. A
 * successful purchase pays out the _extraGoldAmount that ShowOffer worked out. Derived popups
 * choose the purchase id and decide what counts as owned.
 */
#include "screens/hud/shop/SeasonalOfferPopup.h"

#include "economy/offers/IAPBundleController.h"
#include "flow/TimedEventController.h"
#include "flow/camera/CameraController.h"
#include "gamedata/GlobalDefines.h"
#include "gamedata/IAPBundle.h"
#include "gamedata/InventoryItemBase.h"
#include "platform/object/Registration.h"
#include "platform/ui/RichText.h"
#include "screens/Elements.h"
#include "screens/hud/shop/BundleCustomiseItem.h"
#include "screens/hud/shop/ShopTexts.h"
#include "services/purchasing/ProjectPurchaseFacade.h"

REGISTER(SeasonalOfferPopup)

void SeasonalOfferPopup::ShowOffer() {
    const Ref<IAPBundleController> bundles = IAPBundleController::_pInstance();
    if (!bundles) return;
    _bundle = bundles->GetBundleByPurchaseId(GetPurchaseId());
    // An offer that has expired ends the flow directly, with no exit clip.
    if (!_bundle || _bundle->_pExpiryTimeSecs() <= 0) return EndFlow();

    // ShowOffer runs again when the store connects, and without this reset the extra gold would be
    // counted twice.
    _extraGoldAmount = 0;
    ShowContents();
    Elements::SetText(_goldText, ShopTexts::GoldCoins(_bundle->_pGold() + _extraGoldAmount));
    ShopTexts::ShowPrice(_btnText, GetPurchaseId());
}

void SeasonalOfferPopup::ShowContents() {
    // The remote configuration may have chosen other items, or fewer, so the lines follow the bundle.
    for (const Ref<SceneObject>& line : {_tableTextObj, _flooringTextObj, _carpetTextObj, _wallpaperTextObj}) {
        if (line) line->SetActive(false);
    }
    for (const GameDefines::EInventoryItem item : _bundle->_pInventoryItems()) {
        if (item == GameDefines::EInventoryItem::NULL_) continue;
        if (IsItemOwned(item)) {
            // If the bundle holds 500 gold and an owned item is worth 50, two owned items make
            // _extraGoldAmount 100 and the label shows 600.
            _extraGoldAmount += IAPBundleController::GetGoldForOwnedItem();
        } else {
            ShowItem(item);
        }
    }
}

void SeasonalOfferPopup::ShowItem(GameDefines::EInventoryItem item) {
    const Ref<InventoryItemBase> data = GetItemData(item);
    const Ref<SceneObject> line = data ? GetLine(data->_pInventoryType()) : nullptr;
    // An item without data, or of a type without a line, is left out and earns no gold either.
    if (!line) return;
    line->SetActive(true);
    if (const auto content = line->Get<BundleCustomiseItem>())
        content->Setup(data->GetLocalisedMenuItemName(), data->_pIcon());
}

Ref<SceneObject> SeasonalOfferPopup::GetLine(GameDefines::EInventoryType type) const {
    switch (type) {
        case GameDefines::EInventoryType::TABLE:
            return _tableTextObj;
        case GameDefines::EInventoryType::FLOOR:
            return _flooringTextObj;
        case GameDefines::EInventoryType::CARPET:
            return _carpetTextObj;
        case GameDefines::EInventoryType::WALLPAPER:
            return _wallpaperTextObj;
        default:
            return nullptr;
    }
}

void SeasonalOfferPopup::OnUpdate() {
    OfferPopup::OnUpdate();
    if (_isClosingScreen || !_bundle) return;
    // A lookup that writes nothing leaves 0, which closes the popup like an expired timer.
    float seconds = 0;
    TimedEventController::TryGetEventTime(EnumText(GetPurchaseId()), seconds);
    if (!_expireText || seconds <= 0) return BtnOnClose();
    _expireText->SetText(ShopTexts::OfferEnds(seconds));
}

void SeasonalOfferPopup::BtnOnPurchase() {
    if (_isClosingScreen || !IAPBundleController::_pInstance()) return;
    ProjectPurchaseFacade::MakePurchase(GetPurchaseId(),
                                        Callback<bool>::To<&SeasonalOfferPopup::OnPurchaseComplete>(*this));
}

void SeasonalOfferPopup::OnPurchaseComplete(bool isSuccess) {
    if (isSuccess) {
        TimedEventController::RemoveEventTimer(EnumText(GetPurchaseId()));
        // Pays the extra alone, without the bundle's own gold that the label included.
        IAPBundleController::PayExtraGold(_extraGoldAmount);
    }
    // A failed purchase closes the popup as well.
    CameraController::OnUIButtonPressed();
    BtnOnClose();
}

void SeasonalOfferPopup::BtnOnClose() {
    if (_isClosingScreen) return;
    CloseScreen();
    PlaySound(GlobalDefines::AUDIOGROUP_SFX_INTERACT);
}
