#pragma once

#include <chrono>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "platform/base/PerRun.h"
#include "platform/object/Component.h"

/// Every countdown of the game, by name, in seconds. They run on while the game is away.
///
/// One that has run out stays, at 0 or below, until it is removed or the game is saved and loaded; that of a research
/// outlasts the loading, too. They stand still without a component of this class.
class TimedEventController final : public Component {
public:
    /// Starts it afresh when it is there already.
    static void AddEventTimer(std::string_view eventId, float seconds);
    static void RemoveEventTimer(std::string_view eventId);
    /// One that is missing or has run out starts with these seconds, whatever the maximum.
    static void AddToEventTime(std::string_view eventId, float secondsToAdd, float maxSeconds);
    static void ReduceEventTime(std::string_view eventId, float secondsToTake, float minSeconds);

    static bool IsTimedEventActive(std::string_view eventId);
    /// Also when it is missing.
    static bool IsTimedEventExpired(std::string_view eventId) { return !IsTimedEventActive(eventId); }
    static bool HasEventId(std::string_view eventId) { return _eventTimers->contains(eventId); }
    /// The seconds become 0 when it is missing.
    static bool TryGetEventTime(std::string_view eventId, float& seconds);
    /// The seconds left as a share of the maximum, not clamped.
    static float GetTimedEventNormalised(std::string_view eventId, float maxSeconds);

    void OnCreate() override;
    void OnUpdate() override;

private:
    /// Whole numbers, so that 0.3 s less three frames of 0.1 s is exactly 0.
    using Duration = std::chrono::nanoseconds;

    static void Initialise();
    static void SaveEventTimers();
    static void LoadEventTimers();
    static void LoadEventTimer(std::string_view entry, double secondsAway);
    static void OnDeleteSave() { _eventTimers->clear(); }

    static inline PerRun<std::map<std::string, Duration, std::less<>>> _eventTimers;
    /// A frame counts once, however many components there are.
    static inline PerRun<std::optional<long long>> _lastTickedFrame;
    static inline PerRun<bool> _isInitialised;

    FIELDS(Component)
};
