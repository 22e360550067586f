#include "screens/hud/panels/AreaPanelFrontOfHouse.h"

#include "cafe/areas/FrontOfHouse.h"
#include "gamedata/GlobalDefines.h"
#include "platform/object/Registration.h"
#include "platform/ui/RichText.h"
#include "screens/Elements.h"

REGISTER(AreaPanelFrontOfHouse)

AreaPanelFrontOfHouse::AreaPanelFrontOfHouse()
    : AreaPanelService({.maxLevel = GlobalDefines::MAX_FRONTOFHOUSE_LEVEL,
                        .reason = GameDefines::EDeductCurrencyReason::FRONT_OF_HOUSE_UPGRADE,
                        .left = GameDefines::EAreaType::MANAGEMENT,
                        .right = GameDefines::EAreaType::BAR}) {}

void AreaPanelFrontOfHouse::ShowFigures() {
    if (const auto desk = _area.As<FrontOfHouse>()) Elements::SetText(_txtSeatSpeed, SecondsText(desk->_pJobTime()));
}
