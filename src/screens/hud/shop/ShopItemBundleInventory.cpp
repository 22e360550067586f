/*
 * Lists the contents of a bundle by copying a template line for what the player does not have yet.
 * Owned items and active modifiers get no line and go into _extraGoldAmount instead, so the gold
 * line must come last, when the total is known. The inherited Setup() has to run first, because it
 * resets that amount and fetches the bundle and its modifiers. AddLine() leaves the new line in
 * _bundleItem, where its caller fills it.
 */
#include "screens/hud/shop/ShopItemBundleInventory.h"

#include <array>
#include <string>

#include "economy/buffs/BuffModifierController.h"
#include "economy/inventory/InventoryController.h"
#include "economy/offers/IAPBundleController.h"
#include "flow/GameController.h"
#include "gamedata/IAPBundle.h"
#include "gamedata/InventoryItemBase.h"
#include "platform/object/Registration.h"
#include "platform/ui/UiRect.h"
#include "screens/Elements.h"
#include "screens/hud/shop/BundleCustomiseItem.h"
#include "screens/hud/shop/BundleUIModifier.h"
#include "screens/hud/shop/ShopTexts.h"
#include "ui/UIData.h"

REGISTER(ShopItemBundleInventory)

namespace {
/// Gold alone is no bundle.
constexpr std::size_t FEWEST_BUNDLE_LINES = 2;
/// No sign follows the last line of a row. More lines than these get none.
constexpr std::array<std::size_t, 7> PLUS_SIGNS_BY_LINES{0, 0, 1, 2, 2, 3, 4};
}  // namespace

void ShopItemBundleInventory::Setup(bool isInitialSetup) {
    ShopItemBundle::Setup(isInitialSetup);
    // Building the list of a bundle that was bought could take its own contents for owned ones and
    // turn them into gold.
    if (!_isPurchased) BuildLines();
}

void ShopItemBundleInventory::BuildLines() {
    // Set-up can run more than once, and without this the list would grow by a whole set of lines
    // each time.
    for (const Ref<SceneObject>& line : _items) SceneObject::Destroy(*line);
    _items.clear();
    if (!_itemTemplate || !_bundle || !_itemRoot) return;
    if (_bundle->_pInventoryItems().empty() || !GameController::_pGameData()) return;
    // The template is only there to be copied. AddLine() switches the copies on.
    _itemTemplate->Object().SetActive(false);

    for (const GameDefines::EInventoryItem item : _bundle->_pInventoryItems()) AddItem(item);
    for (const EBuffModifierType modifier : _modifierTypes) AddModifier(modifier);
    if (const std::string gold = ShopTexts::GoldCoins(GetTotalGold()); !gold.empty()) {
        AddLine();
        _bundleItem->Setup(gold, UIData::GetCoinSprite(true));
    }

    // Take two items and some gold. With one item owned, the other item and the gold make 2 lines
    // and the entry stays. With both owned only the gold line is left, 1 < 2, and it hides.
    if (_items.size() < FEWEST_BUNDLE_LINES) return Hide();
    ShowPlusSigns();
}

void ShopItemBundleInventory::AddItem(GameDefines::EInventoryItem item) {
    if (InventoryController::IsItemInAnyInventoryByType(item)) {
        _extraGoldAmount += IAPBundleController::GetGoldForOwnedItem();
        return;
    }
    AddLine();
    if (const auto data = InventoryController::GetInventoryItemDataFromAnyCafe(item))
        _bundleItem->Setup(data->GetLocalisedMenuItemName(), data->_pIcon());
}

void ShopItemBundleInventory::AddModifier(EBuffModifierType modifier) {
    if (BuffModifierController::IsBuffModifierActive(modifier)) {
        // The answer does not matter here: a modifier that is worth no gold adds nothing, and gets
        // no line either way.
        TryConvertToExtraGold(modifier);
        return;
    }
    AddLine();
    const auto node = LOCALISED_MOD_NODES.find(modifier);
    // A title from LOCALISED_MOD_NODES goes before the general description.
    const std::string text = node == LOCALISED_MOD_NODES.end() ? BundleUIModifier::GetLongDescription(modifier)
                                                               : Elements::Localised(node->second);
    if (!text.empty()) _bundleItem->Setup(text, UIData::GetModIcon(modifier));
}

void ShopItemBundleInventory::AddLine() {
    _bundleItem = SceneObject::CopyOf(*_itemTemplate, &_itemRoot->Object());
    SceneObject& line = _bundleItem->Object();
    line.SetPosition(_itemRoot->Object().Position());
    line.SetLocalScale(Vec3(1));
    line.SetActive(true);
    _items.push_back(line);
}

void ShopItemBundleInventory::ShowPlusSigns() {
    // Five lines make a row of three and a row of two, which need 2 + 1 = 3 signs. Seven lines are
    // past the end of the table and get 0.
    std::size_t count = _items.size() < PLUS_SIGNS_BY_LINES.size() ? PLUS_SIGNS_BY_LINES[_items.size()] : 0;
    // With too few signs in the scene it shows none, rather than leaving gaps in a row.
    if (count > _plus.size()) count = 0;
    for (std::size_t i = 0; i < _plus.size(); ++i) _plus[i]->SetActive(i < count);
}
