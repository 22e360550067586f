#pragma once

#include "core/singletons/WithInstance.h"
#include "screens/hud/shop/SeasonalOfferPopup.h"

/// The winter pack, which also holds two modifiers. An item counts as owned when any café has it.
class ScreenOverlayXmasBundle final : public WithInstance<ScreenOverlayXmasBundle, SeasonalOfferPopup> {
    PurchaseFacadeBridge::EPurchaseItemId GetPurchaseId() const override { return _purchaseId; }
    Ref<InventoryItemBase> GetItemData(GameDefines::EInventoryItem item) const override;
    bool IsItemOwned(GameDefines::EInventoryItem item) const override;
    void ShowContents() override;
    void ShowModifier(GameDefines::EBuffModifierType modifier, const Ref<SceneObject>& line);

    PurchaseFacadeBridge::EPurchaseItemId _purchaseId = PurchaseFacadeBridge::EPurchaseItemId::NULL_;
    Ref<SceneObject> _earningsTextObj, _offlineTextObj;

    FIELDS(SeasonalOfferPopup, _purchaseId, _earningsTextObj, _offlineTextObj)
};
