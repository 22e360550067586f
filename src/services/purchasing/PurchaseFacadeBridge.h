#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/base/Enum.h"
#include "platform/object/DataAsset.h"

/// Says which product of the catalogue stands for each thing that the game sells.
class PurchaseFacadeBridge final : public DataAsset {
public:
    /// What an item gives is the bundle with the same id. Saved games hold these texts.
    MEMBER_ENUM(EPurchaseItemId, NULL_, BUNDLE_DOUBLE_INGAME_EARNINGS_FOREVER, BUNDLE_DOUBLE_OFFLINE_EARNINGS_FOREVER,
                COIN_BUNDLE_1, COIN_BUNDLE_2, COIN_BUNDLE_3, COIN_BUNDLE_4, COIN_BUNDLE_5, COIN_BUNDLE_6,
                BUNDLE_CAFE_EXPANSION, BUNDLE_WELCOME_OFFER, OFFLINE_CAP_1, OFFLINE_CAP_3, OFFLINE_CAP_8, EARNINGS_50,
                EARNINGS_100, EARNINGS_150, EARNINGS_200, BUNDLE_BASIC_PACK, REMOVE_ADS, BUNDLE_ADVANCED_PACK,
                BUNDLE_MASTER_PACK, BUNDLE_STARTER_PACK, HAPPINESS_VIP, BUNDLE_BLACK_FRIDAY_OFFER, RENAME_CAFE,
                BUNDLE_CUSTOMISATION, BUNDLE_XMAS)

    struct PurchaseItem {
        EPurchaseItemId _purchaseItemID = EPurchaseItemId::NULL_;
        /// A note for whoever edits the asset.
        std::string _internalReference;
        /// The product's id in the catalogue of PurchaseFacade.
        std::string _backendItemId;
        /// What the trial store's page says. Without a title it says what the bundle gives.
        std::string _titleNode, _descriptionNode;
        RECORD(_purchaseItemID, _internalReference, _backendItemId, _titleNode, _descriptionNode)
    };

    /// Null, with an error line, when there is none.
    const PurchaseItem* GetPurchaseItem(EPurchaseItemId itemId) const;
    const PurchaseItem* GetPurchaseItem(std::string_view backendItemId) const;

private:
    std::vector<PurchaseItem> _items;

    FIELDS(DataAsset, _items)
};
