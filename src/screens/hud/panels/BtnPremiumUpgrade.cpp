/*
 * Shows the icon and level of interior design on a button that opens the premium upgrade view of
 * AreaPanelTable. It holds no state of its own: Refresh reads InteriorDesignController anew
 * whenever the button is enabled or a premium upgrade is claimed.
 */
#include "screens/hud/panels/BtnPremiumUpgrade.h"

#include <string>

#include "core/helpers/ReplaceAll.h"
#include "economy/inventory/InteriorDesignController.h"
#include "economy/inventory/InventoryController.h"
#include "gamedata/InventoryItemBase.h"
#include "platform/object/Registration.h"
#include "platform/ui/Image.h"
#include "platform/ui/RichText.h"
#include "screens/Elements.h"
#include "screens/hud/panels/AreaPanelTable.h"
#include "screens/hud/panels/PanelParts.h"
#include "ui/UIData.h"

REGISTER(BtnPremiumUpgrade)

void BtnPremiumUpgrade::OnCreate() {
    Component::OnCreate();
    // The event is static and can outlast this button, so OnDestroy has to take the handler off
    // again.
    AreaPanelTable::_OnPremiumUpgradeClaimed->Add<&BtnPremiumUpgrade::Refresh>(*this);
}

void BtnPremiumUpgrade::OnEnable() {
    Component::OnEnable();
    Refresh();
}

void BtnPremiumUpgrade::OnDestroy() {
    AreaPanelTable::_OnPremiumUpgradeClaimed->RemoveAll(*this);
    Component::OnDestroy();
}

void BtnPremiumUpgrade::Refresh() {
    constexpr std::string_view LOCALISED_NODE_LEVEL_SHORT = "SHARED_LEVEL_SHORT";
    // With no next item left, the general icon of the track stands in. Otherwise the current item
    // gives the icon, and if it is not found the old sprite stays.
    if (InteriorDesignController::_pNextItem() == GameDefines::EInventoryItem::NULL_) {
        Elements::SetSprite(_image, UIData::GetUpgradeIcon(GameDefines::EAreaUpgradeType::INTERIOR_DESIGN));
    } else if (const auto table =
                   InventoryController::GetInventoryItemFromType(InteriorDesignController::_pCurrentItem())) {
        Elements::SetSprite(_image, table->_pIcon());
    }
    // Levels count from zero, so level 0 puts "1" in place of {X}.
    const std::string level = std::to_string(InteriorDesignController::_pLevel() + 1);
    Elements::SetText(_txtLevel, ReplaceAll(Elements::Localised(LOCALISED_NODE_LEVEL_SHORT), "{X}", level));
}

void BtnPremiumUpgrade::OnPressed() {
    Panels::PlayPressSound();
    AreaPanelTable::ToggleShowPremiumUpgrade(true);
}
