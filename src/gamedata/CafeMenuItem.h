#pragma once

#include "gamedata/GameDefines.h"
#include "gamedata/InventoryItemBase.h"

class SceneObject;

/// A dish or a drink, and what owning it improves.
class CafeMenuItem final : public InventoryItemBase {
public:
    GameDefines::EMenuItemType _pMenuType() const { return _itemType; }
    /// The template of what is put on the table.
    Ref<SceneObject> _pFoodPrefab() const { return _foodPrefab; }
    GameDefines::EMenuItemBuffType _pBuffType() const { return _buffType; }
    /// A fraction: 0.05 is 5%.
    double _pBuffAmount() const { return _buffAmount; }

private:
    GameDefines::EMenuItemType _itemType = GameDefines::EMenuItemType::FOOD;
    Ref<SceneObject> _foodPrefab;
    GameDefines::EMenuItemBuffType _buffType = GameDefines::EMenuItemBuffType::CAFE_INCOME;
    double _buffAmount = 0;

    FIELDS(InventoryItemBase, _itemType, _foodPrefab, _buffType, _buffAmount)
};
