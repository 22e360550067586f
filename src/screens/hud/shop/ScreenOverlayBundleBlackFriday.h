#pragma once

#include "platform/base/PerRun.h"
#include "screens/hud/shop/SeasonalOfferPopup.h"

/// The autumn sale. An item counts as owned when the current café has it.
class ScreenOverlayBundleBlackFriday final : public SeasonalOfferPopup {
public:
    static Ref<ScreenOverlayBundleBlackFriday> _pInstance() { return _instance; }

    void OnCreate() override;

private:
    PurchaseFacadeBridge::EPurchaseItemId GetPurchaseId() const override {
        return PurchaseFacadeBridge::EPurchaseItemId::BUNDLE_BLACK_FRIDAY_OFFER;
    }
    Ref<InventoryItemBase> GetItemData(GameDefines::EInventoryItem item) const override;
    bool IsItemOwned(GameDefines::EInventoryItem item) const override;

    static inline PerRun<Ref<ScreenOverlayBundleBlackFriday>> _instance;

    FIELDS(SeasonalOfferPopup)
};
