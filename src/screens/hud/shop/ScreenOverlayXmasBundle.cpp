/*
 * Adds two modifiers to the seasonal offer and looks for items across the cafés instead of in the
 * current one. ShowContents lets the base handle the decor first and then gives each modifier its
 * own line. Gold for modifiers goes into the same _extraGoldAmount as gold for owned items, so the
 * popup shows and pays one sum.
 */
#include "screens/hud/shop/ScreenOverlayXmasBundle.h"

#include "economy/buffs/BuffModifierController.h"
#include "economy/inventory/InventoryController.h"
#include "economy/offers/IAPBundleController.h"
#include "gamedata/InventoryItemBase.h"
#include "platform/object/Registration.h"
#include "screens/hud/shop/BundleUIModifier.h"

REGISTER(ScreenOverlayXmasBundle)

Ref<InventoryItemBase> ScreenOverlayXmasBundle::GetItemData(GameDefines::EInventoryItem item) const {
    return InventoryController::GetInventoryItemDataFromAnyCafe(item);
}

bool ScreenOverlayXmasBundle::IsItemOwned(GameDefines::EInventoryItem item) const {
    return InventoryController::IsItemInAnyInventoryByType(item);
}

void ScreenOverlayXmasBundle::ShowContents() {
    SeasonalOfferPopup::ShowContents();
    ShowModifier(GameDefines::EBuffModifierType::MOD_DOUBLE_OFFLINE_EARNINGS_FOREVER, _offlineTextObj);
    ShowModifier(GameDefines::EBuffModifierType::MOD_PLUS_100_EARNINGS, _earningsTextObj);
}

void ScreenOverlayXmasBundle::ShowModifier(GameDefines::EBuffModifierType modifier, const Ref<SceneObject>& line) {
    // A modifier that converts to gold raises the total even when it has no line in the popup.
    if (double gold; IAPBundleController::_pInstance()->TryConvertBundleModToGold(modifier, gold))
        _extraGoldAmount += gold;
    if (!line) return;
    // A modifier that is already active is not offered again, so its line goes.
    line->SetActive(!BuffModifierController::IsBuffModifierActive(modifier));
    if (const auto description = line->Get<BundleUIModifier>()) description->Setup(modifier);
}
