#include "screens/hud/panels/BtnPremiumUpgrade.h"

#include <fmt/format.h>

#include "economy/inventory/InteriorDesignController.h"
#include "economy/inventory/InventoryController.h"
#include "gamedata/InventoryItemBase.h"
#include "platform/object/Registration.h"
#include "platform/ui/Image.h"
#include "platform/ui/RichText.h"
#include "screens/hud/panels/AreaPanelTable.h"
#include "screens/hud/panels/PanelParts.h"
#include "ui/UIData.h"

REGISTER(BtnPremiumUpgrade)

void BtnPremiumUpgrade::OnCreate() {
    Component::OnCreate();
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
    if (InteriorDesignController::_pNextItem() == GameDefines::EInventoryItem::NULL_) {
        Panels::SetSprite(_image, UIData::GetUpgradeIcon(GameDefines::EAreaUpgradeType::INTERIOR_DESIGN));
    } else if (const auto table =
                   InventoryController::GetInventoryItemFromType(InteriorDesignController::_pCurrentItem())) {
        Panels::SetSprite(_image, table->_pIcon());
    }
    Panels::SetText(_txtLevel, fmt::format("Lvl {0}", InteriorDesignController::_pLevel() + 1));
}

void BtnPremiumUpgrade::OnPressed() {
    Panels::PlayPressSound();
    AreaPanelTable::ToggleShowPremiumUpgrade(true);
}
