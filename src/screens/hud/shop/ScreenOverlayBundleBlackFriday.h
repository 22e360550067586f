#pragma once

#include "core/singletons/WithInstance.h"
#include "screens/hud/shop/SeasonalOfferPopup.h"

/// The autumn sale. An item counts as owned when the current café has it.
class ScreenOverlayBundleBlackFriday final : public WithInstance<ScreenOverlayBundleBlackFriday, SeasonalOfferPopup> {
    PurchaseFacadeBridge::EPurchaseItemId GetPurchaseId() const override {
        return PurchaseFacadeBridge::EPurchaseItemId::BUNDLE_BLACK_FRIDAY_OFFER;
    }
    Ref<InventoryItemBase> GetItemData(GameDefines::EInventoryItem item) const override;
    bool IsItemOwned(GameDefines::EInventoryItem item) const override;

    FIELDS(SeasonalOfferPopup)
};
