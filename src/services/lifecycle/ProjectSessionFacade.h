#pragma once

#include "core/startup/InstantJob.h"
#include "platform/base/PerRun.h"
#include "platform/io/DateTime.h"
#include "platform/object/Component.h"

/// Counts the play sessions, and the days in a row on which the game ran.
class ProjectSessionFacade final : public Component, public InstantJob {
public:
    static constexpr char SK_TIME_STAMP[] = "PSFTS";
    static constexpr char SK_NUM_DAYS[] = "PSFND";

    static int _pNumSessions() { return _numSessions; }
    void InitConsecutiveDaysPlayedTimeStamp();

    void OnUpdate() override;

private:
    void RunStartUpJob() override { Init(); }
    void Init();
    void OnSessionBegin();
    void Load();
    void Save();
    void OnDeleteSave();

    static inline PerRun<int> _numSessions;

    /// When the last change of day was counted.
    DateTime _consecutiveDaysPlayedTimeStamp;
    /// 0 on the first day.
    int _totalNumConsecutiveDaysPlayed = 0;

    FIELDS(Component)
};
