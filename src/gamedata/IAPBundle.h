#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "gamedata/GameDefines.h"
#include "platform/base/PerRun.h"
#include "platform/object/DataAsset.h"
#include "platform/object/Event.h"
#include "services/purchasing/PurchaseFacadeBridge.h"

class Json;

/// What one product of the shop gives.
class IAPBundle final : public DataAsset {
public:
    static inline PerRun<Event<IAPBundle&>> _OnAppliedModifiers;

    PurchaseFacadeBridge::EPurchaseItemId _pId() const { return _id; }
    /// A second product that is tied to this one.
    PurchaseFacadeBridge::EPurchaseItemId _pLinkedId() const { return _linkedId; }
    double _pGold() const { return _gold; }
    double _pMoney() const { return _money; }
    const std::vector<GameDefines::EBuffModifierType>& GetModifiers() const { return _modifiers; }
    const std::vector<GameDefines::EInventoryItem>& _pInventoryItems() const { return _inventoryItems; }
    /// Offered in the first café only.
    bool _pShowDedoDuzizirOnly() const { return _showDedoDuzizirOnly; }
    double _pExpiryTimeSecs() const { return _expiryTimeSecs; }

    /// A restored purchase gives modifiers and items again, but no gold or money.
    void Apply(bool isRestore);

    /// Reads one entry of a timed offer's remote section, and answers whether the gold changed. Once the section names
    /// any item, the bundle holds exactly the items that it names.
    bool ProcessRemoteConfigData(const std::string& id, const Json& value);
    /// Starts the offer's countdown, or removes it when the date has passed.
    void SetExpiry(const Json& value);

private:
    static constexpr std::string_view REMOTE_ITEM_IDS[] = {"BFO_INV1", "BFO_INV2", "BFO_INV3", "BFO_INV4"};

    void SetRemoteItem(int slot, const Json& value);
    std::string LabelOf(std::string_view field) const;

    PurchaseFacadeBridge::EPurchaseItemId _id = PurchaseFacadeBridge::EPurchaseItemId::NULL_;
    bool _showDedoDuzizirOnly = false;
    double _gold = 0;
    double _money = 0;
    double _expiryTimeSecs = 0;
    std::vector<GameDefines::EBuffModifierType> _modifiers;
    std::vector<GameDefines::EInventoryItem> _inventoryItems;
    PurchaseFacadeBridge::EPurchaseItemId _linkedId = PurchaseFacadeBridge::EPurchaseItemId::NULL_;

    /// By slot; NULL_ where the section names none.
    std::vector<GameDefines::EInventoryItem> _remoteItems =
        std::vector(std::size(REMOTE_ITEM_IDS), GameDefines::EInventoryItem::NULL_);

    FIELDS(DataAsset, _id, _showDedoDuzizirOnly, _gold, _money, _expiryTimeSecs, _modifiers, _inventoryItems, _linkedId)
};
