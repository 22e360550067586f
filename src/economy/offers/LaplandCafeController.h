#pragma once

#include "core/startup/InstantJob.h"
#include "gamedata/GameDefines.h"
#include "platform/base/PerRun.h"
#include "platform/object/Component.h"

class Json;

/// The seasonal event. Whenever a café opens, it turns the configured end date into the countdown that everything else
/// reads; when that has run out, it closes the seasonal café and has its money paid out.
class LaplandCafeController final : public Component, public InstantJob {
public:
    /// The configuration has the event switched on.
    bool _pIsActive() const { return _isActive; }
    /// To the end date, from the moment of the start-up job.
    double _pExpiryTimeSecs() const { return _expiryTimeSecs; }

    /// It is the seasonal café, and its countdown does not run.
    static bool IsClosed(GameDefines::ECafe cafe);

    /// The event has ended, and what was left in its café is still to be paid out.
    static bool _pShowLandAwardWhenPossible() { return _showLandAwardWhenPossible; }
    static void _pShowLandAwardWhenPossible(bool value) { _showLandAwardWhenPossible = value; }

    void OnUpdate() override;

private:
    void RunStartUpJob() override;
    bool ProcessRemoteValue(const std::string& key, const Json& value);
    void SetEndDate(const Json& value);
    static void LeaveSeasonalCafe();
    static void Save();
    static void OnDeleteSave() { _showLandAwardWhenPossible = false; }

    static inline PerRun<bool> _showLandAwardWhenPossible;

    bool _isActive = false;
    double _expiryTimeSecs = 0;
    /// The player was sent out, or offered the money: once in a scene.
    bool _hasHandledEnd = false;

    FIELDS(Component)
};
