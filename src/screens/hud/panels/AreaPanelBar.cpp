#include "screens/hud/panels/AreaPanelBar.h"

#include "cafe/kitchen/Bar.h"
#include "gamedata/GlobalDefines.h"
#include "platform/object/Registration.h"
#include "platform/ui/RichText.h"
#include "screens/Elements.h"

REGISTER(AreaPanelBar)

AreaPanelBar::AreaPanelBar()
    : AreaPanelService({.maxLevel = GlobalDefines::MAX_BAR_LEVEL,
                        .reason = GameDefines::EDeductCurrencyReason::BAR_UPGRADE,
                        .left = GameDefines::EAreaType::FRONT_OF_HOUSE,
                        .right = GameDefines::EAreaType::KITCHEN}) {}

void AreaPanelBar::ShowFigures() {
    if (const auto bar = _area.As<Bar>()) Elements::SetText(_txtServiceSpeed, SecondsText(bar->_pPrepSpeed()));
    Elements::SetText(_txtCurrentBaristas, StaffText());
}
