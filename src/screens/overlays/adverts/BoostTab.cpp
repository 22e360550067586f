/*
 * Keeps one tab's kind and the moment it was last shown, and asks the timed events whether its
 * boost already runs.
 */
#include "screens/overlays/adverts/BoostTab.h"

#include "economy/buffs/BuffModifierController.h"
#include "flow/TimedEventController.h"
#include "platform/frame/Clock.h"

void BoostTab::MarkShown() {
    _timeTabShown = Clock::RealTime();
    _isShowingTab = true;
}

bool BoostTab::IsBlocked(GameDefines::ECafe cafe) const {
    using enum GameDefines::EBuffModifierType;
    const auto isRunning = [cafe](GameDefines::EBuffModifierType modifier) {
        return TimedEventController::IsTimedEventActive(BuffModifierController::GetEventId(cafe, modifier));
    };
    if (_type == GameDefines::EBoostType::SPEED_BOOST) return isRunning(MOD_MOVEMENT_SPEED_BOOST);
    // Money and gold have no event to look up, so both come out as not blocked.
    return _type == GameDefines::EBoostType::FOOD_FRENZY && isRunning(MOD_FEEDING_FRENZY);
}
