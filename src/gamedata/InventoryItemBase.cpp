#include "gamedata/InventoryItemBase.h"

#include "core/jobs/EnumUtils.h"
#include "gamedata/LocalisedNode.h"
#include "gamedata/RemoteField.h"
#include "platform/io/Json.h"
#include "platform/object/Registration.h"

REGISTER(InventoryItemBase)

std::string InventoryItemBase::GetLocalisedMenuItemName() const { return LocalisedNodeText(_nameNode); }
std::string InventoryItemBase::GetLocalisedMenuItemDesc() const { return LocalisedNodeText(_descriptionNode); }

bool InventoryItemBase::ProcessData(const Json& data) {
    if (!data || data.IsNull()) return false;
    if (const Json type = data[JSON_NODE_UNLOCK_TYPE]; type.IsText())
        TovixEngine::EnumUtils::ToEnum(type.AsText(), _unlockType);
    SetRemoteNumber("_hardCurrencyCost", _hardCurrencyCost, data[JSON_NODE_HARD_CURRENCY_COST], RemoteRanges::AMOUNT);
    return true;
}
