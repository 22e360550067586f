#pragma once

#include <string>

#include "gamedata/GameDefines.h"
#include "platform/object/DataAsset.h"
#include "platform/ui/Sprite.h"

class Json;

/// Something to collect: a dish, a table style, a floor, a carpet or a wallpaper.
class InventoryItemBase : public DataAsset {
public:
    static constexpr char JSON_NODE_UNLOCK_TYPE[] = "Type";
    static constexpr char JSON_NODE_HARD_CURRENCY_COST[] = "Gold_Cost";

    GameDefines::EInventoryItem _pItemType() const { return _item; }
    GameDefines::EInventoryType _pInventoryType() const { return _inventoryType; }
    GameDefines::EUnlockType _pUnlockType() const { return _unlockType; }
    double _pHardCurrencyCost() const { return _hardCurrencyCost; }
    Sprite _pIcon() const { return _icon; }
    bool _pIsStartUnlocked() const { return _isStartUnlocked; }

    /// For developers. Players read the localised ones.
    const std::string& _pName() const { return _name; }
    const std::string& _pDescription() const { return _description; }
    std::string GetLocalisedMenuItemName() const;
    std::string GetLocalisedMenuItemDesc() const;

    /// Takes the way of unlocking and the price from remote data. False when there is none.
    bool ProcessData(const Json& data);

private:
    GameDefines::EInventoryItem _item = GameDefines::EInventoryItem::NULL_;
    GameDefines::EInventoryType _inventoryType{};
    GameDefines::EUnlockType _unlockType = GameDefines::EUnlockType::DEFAULT;
    double _hardCurrencyCost = 0;
    Sprite _icon;
    std::string _name;
    std::string _description;
    std::string _nameNode;
    std::string _descriptionNode;
    bool _isStartUnlocked = false;

    FIELDS(DataAsset, _item, _inventoryType, _unlockType, _hardCurrencyCost, _icon, _name, _description, _nameNode,
           _descriptionNode, _isStartUnlocked)
};
