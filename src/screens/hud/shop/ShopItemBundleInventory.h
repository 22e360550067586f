#pragma once

#include <vector>

#include "screens/hud/shop/ShopItemBundle.h"

class BundleCustomiseItem;

/// Sells a bundle with decor, and lists all that is in it, three to a row. Leave its _bundleUiMods empty: owned
/// modifiers would be paid twice.
class ShopItemBundleInventory : public ShopItemBundle {
public:
    void Setup(bool isInitialSetup) override;

private:
    void BuildLines();
    void AddItem(GameDefines::EInventoryItem item);
    void AddModifier(EBuffModifierType modifier);
    void AddLine();
    void ShowPlusSigns();

    Ref<BundleCustomiseItem> _itemTemplate;
    Ref<UiRect> _itemRoot;
    /// Between the lines, row by row.
    std::vector<Ref<SceneObject>> _plus;

    std::vector<Ref<SceneObject>> _items;
    /// The line that was added last.
    Ref<BundleCustomiseItem> _bundleItem;

    FIELDS(ShopItemBundle, _itemTemplate, _itemRoot, _plus)
};
