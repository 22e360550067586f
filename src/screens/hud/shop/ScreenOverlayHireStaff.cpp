/*
 * Shows the current café's cap on offline earnings in hours, rebuilding the text when the offer is
 * shown and after each applied modifier, whichever it was, so that a raised cap appears without
 * reopening the popup.
 */
#include "screens/hud/shop/ScreenOverlayHireStaff.h"

#include <string>

#include "core/helpers/ReplaceAll.h"
#include "economy/buffs/BuffModifierController.h"
#include "economy/currency/OfflineEarningsController.h"
#include "platform/io/DateTime.h"
#include "platform/object/Registration.h"
#include "platform/ui/RichText.h"
#include "screens/Elements.h"

REGISTER(ScreenOverlayHireStaff)

void ScreenOverlayHireStaff::OnCreate() {
    WithInstance::OnCreate();
    BuffModifierController::_OnApplyBuffModifier->Add<&ScreenOverlayHireStaff::OnApplyBuffModifier>(*this);
}

void ScreenOverlayHireStaff::SetCurrentLimitText() {
    const Ref<OfflineEarningsController> offline = OfflineEarningsController::_pInstance();
    if (!_txtCurrentLimit || !offline) return;
    const int hours = TimeSpan::FromSeconds(offline->GetCurrentCafeOfflineEarningsCap()).Hours();
    // A cap of 10800 seconds gives 3, and the localised hour text is added before the whole
    // replaces "{X}".
    const std::string limit = std::to_string(hours) + Elements::Localised(LOCALISED_NODE_HR);
    _txtCurrentLimit->SetText(ReplaceAll(Elements::Localised(LOCALISED_NODE_CUR_LIMIT), "{X}", limit));
}
