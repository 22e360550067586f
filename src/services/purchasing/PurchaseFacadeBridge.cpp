#include "services/purchasing/PurchaseFacadeBridge.h"

#include <fmt/format.h>

#include <algorithm>

#include "platform/base/Log.h"
#include "platform/object/Registration.h"

REGISTER(PurchaseFacadeBridge)

namespace {
constexpr std::string_view BRIDGE_LOG_PREFIX = "[PurchaseFacadeBridge] ";
}

const PurchaseFacadeBridge::PurchaseItem* PurchaseFacadeBridge::GetPurchaseItem(EPurchaseItemId itemId) const {
    const auto found = std::ranges::find(_items, itemId, &PurchaseItem::_purchaseItemID);
    if (found != _items.end()) return &*found;
    Log::Error(fmt::format("{0} {1} - itemID not found", BRIDGE_LOG_PREFIX, EnumText(itemId)));
    return nullptr;
}

const PurchaseFacadeBridge::PurchaseItem* PurchaseFacadeBridge::GetPurchaseItem(std::string_view backendItemId) const {
    const auto found = std::ranges::find(_items, backendItemId, &PurchaseItem::_backendItemId);
    if (found != _items.end()) return &*found;
    Log::Error(fmt::format("{0} {1} -backendItemID not found", BRIDGE_LOG_PREFIX, backendItemId));
    return nullptr;
}
