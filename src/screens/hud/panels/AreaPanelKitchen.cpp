#include "screens/hud/panels/AreaPanelKitchen.h"

#include "cafe/kitchen/Kitchen.h"
#include "gamedata/GlobalDefines.h"
#include "platform/object/Registration.h"
#include "platform/ui/RichText.h"
#include "screens/Elements.h"

REGISTER(AreaPanelKitchen)

AreaPanelKitchen::AreaPanelKitchen()
    : AreaPanelService({.maxLevel = GlobalDefines::MAX_KITCHEN_LEVEL,
                        .reason = GameDefines::EDeductCurrencyReason::KITCHEN_UPGRADE,
                        .left = GameDefines::EAreaType::BAR,
                        .right = GameDefines::EAreaType::MANAGEMENT}) {}

void AreaPanelKitchen::ShowFigures() {
    if (const auto kitchen = _area.As<Kitchen>())
        Elements::SetText(_txtCookingSpeed, SecondsText(kitchen->_pPrepSpeed()));
    Elements::SetText(_txtCurrentChefs, StaffText());
}
