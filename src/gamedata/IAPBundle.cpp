/*
 * Hands a shop bundle's contents to the controllers that own them, and lets remote settings
 * replace parts of the bundle beforehand. Remote entries arrive one at a time and are routed by id
 * to the gold, the expiry date or an item slot. Apply then gives whatever the fields hold at that
 * moment, so entries processed later do not affect a bundle already applied.
 */
#include "gamedata/IAPBundle.h"

#include <fmt/format.h>

#include <algorithm>

#include "economy/buffs/BuffModifierController.h"
#include "economy/currency/CurrencyController.h"
#include "economy/inventory/InventoryController.h"
#include "flow/TimedEventController.h"
#include "gamedata/RemoteField.h"
#include "online/InternetTime.h"
#include "online/RemoteConfigSetters.h"
#include "platform/base/Log.h"
#include "platform/io/DateTime.h"
#include "platform/io/Json.h"
#include "platform/object/Registration.h"

using GameDefines::EAddCurrencyReason;
using GameDefines::EBuffModifierType;
using GameDefines::EInventoryItem;
using TovixEngine::BaaS::RemoteConfigSetters;

REGISTER(IAPBundle)

void IAPBundle::Apply(bool isRestore) {
    for (const EBuffModifierType modifier : _modifiers) {
        if (modifier != EBuffModifierType::NULL_) BuffModifierController::AddBuffModifierByType(modifier);
    }
    // Raised after the loop so that listeners find the modifiers already added; items and currency
    // follow later.
    if (!_modifiers.empty()) _OnAppliedModifiers->Raise(*this);
    if (!_inventoryItems.empty()) InventoryController::AddToInventoryFromBundle(_inventoryItems);

    const Ref<CurrencyController> currency = CurrencyController::_pInstance();
    // A restore ends here, after modifiers and items but before gold and money.
    if (!currency || isRestore) return;
    if (_gold > 0) currency->AddGold(_gold, EAddCurrencyReason::IAP, true);
    if (_money > 0) currency->AddMoney(_money, EAddCurrencyReason::IAP, true);
}

bool IAPBundle::ProcessRemoteConfigData(const std::string& id, const Json& value) {
    if (id == "BFO_GV") return SetRemoteNumber(LabelOf("_gold"), _gold, value, RemoteRanges::AMOUNT);
    if (id == "BFO_ED") SetExpiry(value);
    for (int slot = 0; slot < std::ssize(REMOTE_ITEM_IDS); ++slot) {
        if (id == REMOTE_ITEM_IDS[slot]) SetRemoteItem(slot, value);
    }
    // Expiry and item entries also end here, since the answer concerns gold alone.
    return false;
}

void IAPBundle::SetRemoteItem(int slot, const Json& value) {
    const std::string label = LabelOf(fmt::format("_inventory_{}", slot + 1));
    // If the helper leaves the number unset, the slot ends up empty.
    int number = static_cast<int>(EInventoryItem::NULL_);
    RemoteConfigSetters::SetIntHelper(label, number, value);
    const bool isItem = !TableOf<EInventoryItem>().Text(number).empty();
    if (!isItem) Log::Error(fmt::format("{}: no item has the number {}", label, number));
    _remoteItems[slot] = isItem ? static_cast<EInventoryItem>(number) : EInventoryItem::NULL_;

    // Rebuilt from all slots, replacing the asset's own list. _remoteItems keeps its gaps so that
    // slot numbers stay valid: with only slots 1 and 3 filled, the bundle gets two items.
    _inventoryItems = _remoteItems;
    std::erase(_inventoryItems, EInventoryItem::NULL_);
}

void IAPBundle::SetExpiry(const Json& value) {
    std::string text;
    RemoteConfigSetters::SetStringHelper(LabelOf("dateTimeStr"), text, value);
    const std::optional<DateTime> end = DateTime::Parse(text);
    // An unreadable date leaves the earlier expiry and timer in place.
    if (!end) return;

    // A date one hour past gives -3600, which becomes 0 and removes the timer.
    _expiryTimeSecs = std::max(0.0, (*end - TovixEngine::InternetTime::_pFallbackNow()).TotalSeconds());
    if (_expiryTimeSecs > 0) {
        TimedEventController::AddEventTimer(EnumText(_id), static_cast<float>(_expiryTimeSecs));
    } else {
        TimedEventController::RemoveEventTimer(EnumText(_id));
    }
}

std::string IAPBundle::LabelOf(std::string_view field) const { return fmt::format("[{}].{}", EnumText(_id), field); }
