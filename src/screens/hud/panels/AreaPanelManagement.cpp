#include "screens/hud/panels/AreaPanelManagement.h"

#include "cafe/areas/Management.h"
#include "gamedata/GlobalDefines.h"
#include "platform/object/Registration.h"
#include "platform/ui/RichText.h"
#include "screens/Elements.h"

REGISTER(AreaPanelManagement)

AreaPanelManagement::AreaPanelManagement()
    : AreaPanelService({.maxLevel = GlobalDefines::MAX_MANAGEMENT_LEVEL,
                        .reason = GameDefines::EDeductCurrencyReason::MANAGEMENT_UPGRADE,
                        .left = GameDefines::EAreaType::KITCHEN,
                        .right = GameDefines::EAreaType::FRONT_OF_HOUSE}) {}

void AreaPanelManagement::ShowFigures() {
    // Without a unit: miles and kilometres would need different numbers, and this one is only there to grow.
    if (const auto office = _area.As<Management>()) {
        Elements::SetText(_txtManagerMoveSpeed,
                          GlobalDefines::DoubleToFormattedString(office->_pManagerMoveSpeed(), Colour(), false, true));
    }
    Elements::SetText(_txtCurrentWaiters, StaffText());
}
