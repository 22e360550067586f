#pragma once

#include <string>
#include <string_view>

#include "cafe/ITimedEvent.h"
#include "core/singletons/WithInstance.h"
#include "core/startup/InstantJob.h"
#include "platform/base/PerRun.h"
#include "platform/object/Component.h"
#include "platform/object/Event.h"

/// The speed gauge: taps charge it with seconds, and the seconds left give the staff a speed level from 0 to 4.
/// Rush hour holds it at the top and leaves it full.
class CafeSpeedController final : public WithInstance<CafeSpeedController>, public InstantJob, public ITimedEvent {
public:
    static constexpr std::string_view EVENT_NAME = "CAFE_SPEED";
    static constexpr float MAX_CAFE_SPEED_TIME = 20;
    static constexpr float CAFE_SPEED_SEGMENT = 5;
    /// Seconds of the gauge gained in a second of rush hour.
    static constexpr float GAUGE_MOVE_TO_MAX_SPEED = 30;
    static constexpr std::string_view LOCALISED_NODE_REMAINING = "SHARED_REMAINING";

    /// Rush hour has started (true) or ended.
    static inline PerRun<Event<bool>> _OnRushHourModifier;
    /// With the new level.
    static inline PerRun<Event<int>> _OnCafeSpeedChange;

    int _pCafeSpeedLevel() const { return _cafeSpeedLevel; }
    bool _pIsRushHourModifierActive() const { return _isRushHourModifierActive; }
    /// False, with an empty text, when the gauge is empty.
    bool TryGetTimeRemainingFormatted(std::string& text) const;
    /// Adds so many seconds.
    void OnBoostCafeSpeed(float speedBoostAmount);

    float _pEventTimeNormalised() const override { return _remainingTime / MAX_CAFE_SPEED_TIME; }
    float _pBoostedTimeNormalised() const override { return 0; }
    void BoostEventTime() override {}

    void OnUpdate() override;

private:
    void RunStartUpJob() override;
    /// Answers whether rush hour is running.
    bool UpdateRushHour();
    void UpdateSegment();

    std::string _eventId;
    std::string _rushHourEventId;
    int _cafeSpeedLevel = 0;
    float _remainingTime = 0;
    bool _isRushHourModifierActive = false;

    FIELDS(Component)
};
