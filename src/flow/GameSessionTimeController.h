#pragma once

#include <map>

#include "gamedata/GameDefines.h"
#include "platform/base/PerRun.h"
#include "platform/io/DateTime.h"

/// Remembers across runs when the game was last played, and when each café was last left.
/// A clock that was set back gives 0, never a negative time.
class GameSessionTimeController {
public:
    /// Happens by itself on first use. Whoever asks for the time away in a resume callback calls this before
    /// registering it, so that the clock's own callback comes first.
    static void Initialise();

    static double GetTimePassedSinceLastSessionSeconds();
    static double GetTimePassedSinceLastSessionMinutes() { return GetTimePassedSinceLastSessionSeconds() / 60; }
    static double GetTimePassedSinceLastSessionHours() { return GetTimePassedSinceLastSessionSeconds() / 3600; }
    /// In seconds; 0 for a café that was never left.
    static double GetTimePassedSinceLastCafeVisit(GameDefines::ECafe cafe);
    static void SetCafeExitTimeStamp(GameDefines::ECafe cafe);
    /// For a café that has closed: it counts as never left.
    static void RemoveCafeExitTimeStamp(GameDefines::ECafe cafe);

    static void SaveSessionTimes();
    static void SaveCafeExitTimeStamps();
    static void LoadLastSessionTimes();

private:
    static void LoadCafeExitTimeStamps();
    static void OnDeleteSave();

    static inline PerRun<bool> _isInitialised;
    /// As loaded: saving does not change it.
    static inline PerRun<DateTime> _lastSessionTime;
    static inline PerRun<std::map<GameDefines::ECafe, DateTime>> _cafeExitTimeStamps;
};
