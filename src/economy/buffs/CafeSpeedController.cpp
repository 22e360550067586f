/*
 * Works out how fast the café runs from two countdowns in TimedEventController, one charged by
 * boosts and one for rush hour. Each frame checks rush hour first: while it runs, the level is
 * held at the top and the gauge climbs to full; otherwise both follow the boost countdown. The
 * start-up job must run first, since it builds the names under which the countdowns are found.
 */
#include "economy/buffs/CafeSpeedController.h"

#include <algorithm>

#include "cafe/CafeSound.h"
#include "economy/buffs/BuffModifierController.h"
#include "flow/GameController.h"
#include "flow/TimedEventController.h"
#include "gamedata/GlobalDefines.h"
#include "platform/frame/Clock.h"
#include "platform/io/DateTime.h"
#include "platform/object/Registration.h"
#include "tutorial/FtueController.h"
#include "ui/localisation/LocalisationFacade.h"

REGISTER(CafeSpeedController)

namespace {

constexpr int TOP_SPEED_LEVEL = 4;

// The level is 1 for anything above 0 and gains one at each full 5 seconds: 4.9 gives 1, 5 gives
// 2, 12 gives 3, and 15 or more gives 4.
int SpeedLevelFor(float secondsLeft) {
    if (secondsLeft <= 0) return 0;
    int level = 1;
    while (level < TOP_SPEED_LEVEL && secondsLeft >= level * CafeSpeedController::CAFE_SPEED_SEGMENT) ++level;
    return level;
}

}  // namespace

void CafeSpeedController::RunStartUpJob() {
    const GameDefines::ECafe cafe = GameController::_pCurrentCafe();
    _eventId = EnumText(cafe).append(EVENT_NAME);
    _rushHourEventId = BuffModifierController::GetEventId(cafe, GameDefines::EBuffModifierType::MOD_RUSH_HOUR);
}

void CafeSpeedController::OnUpdate() {
    Component::OnUpdate();
    const bool isRushHour = UpdateRushHour();
    // The flag still holds the last frame's state here, so the end of rush hour is raised once.
    if (!isRushHour && _isRushHourModifierActive) _OnRushHourModifier->Raise(false);
    _isRushHourModifierActive = isRushHour;
    if (!isRushHour) UpdateSegment();
}

bool CafeSpeedController::UpdateRushHour() {
    float secondsLeft = 0;
    if (!TimedEventController::TryGetEventTime(_rushHourEventId, secondsLeft)) return false;
    if (secondsLeft <= 0) {
        OnBoostCafeSpeed(MAX_CAFE_SPEED_TIME);
        TimedEventController::RemoveEventTimer(_rushHourEventId);
        return false;
    }

    _cafeSpeedLevel = TOP_SPEED_LEVEL;
    const float step = GAUGE_MOVE_TO_MAX_SPEED * Clock::Delta();
    // Moves towards 20 by at most one step and never past it: with a step of 3, 10 becomes 13 and
    // 19 becomes 20.
    _remainingTime = std::clamp(MAX_CAFE_SPEED_TIME, _remainingTime - step, _remainingTime + step);
    if (!_isRushHourModifierActive) {
        _OnRushHourModifier->Raise(true);
        _OnCafeSpeedChange->Raise(_cafeSpeedLevel);
    }
    return true;
}

void CafeSpeedController::UpdateSegment() {
    if (TimedEventController::TryGetEventTime(_eventId, _remainingTime) && _remainingTime <= 0)
        TimedEventController::RemoveEventTimer(_eventId);
    const int level = SpeedLevelFor(_remainingTime);
    if (level == _cafeSpeedLevel) return;
    _cafeSpeedLevel = level;
    _OnCafeSpeedChange->Raise(level);
}

void CafeSpeedController::OnBoostCafeSpeed(float speedBoostAmount) {
    if (FtueController::IsSet(&FtueModuleBase::_pBlockSpeedMeter)) return;
    if (TimedEventController::IsTimedEventActive(_eventId)) {
        TimedEventController::AddToEventTime(_eventId, speedBoostAmount, MAX_CAFE_SPEED_TIME);
    } else {
        TimedEventController::AddEventTimer(_eventId, speedBoostAmount);
    }
    // During rush hour UpdateSegment would replace the held level and the climbing gauge with the
    // values of the boost countdown.
    if (!_isRushHourModifierActive) UpdateSegment();
    PlayCafeSound(GlobalDefines::AUDIOGROUP_SFX_POP);
}

// The cap keeps a full gauge from reading 21.
bool CafeSpeedController::TryGetTimeRemainingFormatted(std::string& text) const {
    text.clear();
    if (_remainingTime <= 0) return false;
    // The label drops the fraction: one more second keeps it from reading 0 while time is left.
    const float seconds = std::min(_remainingTime + 1, MAX_CAFE_SPEED_TIME);
    text = GlobalDefines::TimeSpanToFormattedString(TimeSpan::FromSeconds(seconds)) + " " +
           LocalisationFacade::Instance()->GetString(LOCALISED_NODE_REMAINING);
    return true;
}
