/*
 * Fills the office's page. The constructor hands AreaPanelService the level cap, the payment
 * reason and both neighbours, and the base's Setup calls ShowFigures to write the manager's speed
 * and the number of waiters.
 */
#include "screens/hud/panels/AreaPanelManagement.h"

#include "cafe/areas/Management.h"
#include "gamedata/GlobalDefines.h"
#include "platform/object/Registration.h"
#include "platform/ui/RichText.h"
#include "screens/Elements.h"
#include "ui/UIData.h"

REGISTER(AreaPanelManagement)

AreaPanelManagement::AreaPanelManagement()
    : AreaPanelService({.maxLevel = GlobalDefines::MAX_MANAGEMENT_LEVEL,
                        .reason = GameDefines::EDeductCurrencyReason::MANAGEMENT_UPGRADE,
                        .left = GameDefines::EAreaType::KITCHEN,
                        .right = GameDefines::EAreaType::FRONT_OF_HOUSE}) {}

void AreaPanelManagement::ShowFigures() {
    // An area that is no Management leaves the speed text as it was; the staff count needs no
    // cast.
    if (const auto office = _area.As<Management>()) {
        const std::string speed =
            GlobalDefines::DoubleToFormattedString(office->_pManagerMoveSpeed(), Colour(), false, true);
        Elements::SetText(_txtManagerMoveSpeed, speed + " " + ColourFormatted(UIData::_pAreaSpeedPrefix()) + "mph");
    }
    Elements::SetText(_txtCurrentWaiters, StaffText());
}
