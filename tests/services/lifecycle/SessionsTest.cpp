#include <gmock/gmock.h>

#include <utility>

#include "persistence/SaveManager.h"
#include "services/lifecycle/FirstLaunchChecker.h"
#include "services/lifecycle/ProjectSessionFacade.h"
#include "services/lifecycle/SessionFacade.h"
#include "tests/support/BareRun.h"

using TovixEngine::FirstLaunchChecker;
using TovixEngine::SessionFacade;

namespace {

class SessionsTest : public BareRun {
protected:
    /// The counters may start before or after the first session is decided.
    void StartSessions(bool areCountersFirst = false) {
        SessionFacade& session = Add<SessionFacade>();
        SessionFacade::_OnBeginSession->Add(session, [this] { _events += "begin "; });
        SessionFacade::_OnResumeSession->Add(session, [this] { _events += "resume "; });
        SessionFacade::_OnEndSession->Add(session, [this] {
            _events += "end after " + std::to_string(static_cast<int>(SessionFacade::_pEndSessionLength())) + " ";
        });
        ProjectSessionFacade& counters = Add<ProjectSessionFacade>();
        if (areCountersFirst) counters.OnStartInitialising();
        app->Frame(0.1);
        if (!areCountersFirst) counters.OnStartInitialising();
    }
    std::string TakeEvents() { return std::exchange(_events, ""); }

private:
    std::string _events;
};

TEST_F(SessionsTest, ASessionOutlastsTenMinutesAwayAndNoMore) {
    StartSessions();
    EXPECT_EQ(TakeEvents(), "begin ");
    Play(40);
    app->SetFocus(false);
    StayAway(600);
    EXPECT_EQ(TakeEvents(), "resume ");
    EXPECT_TRUE(SessionFacade::_pHasAlreadyResumedOldSession());

    Play(5);
    EXPECT_EQ(SessionFacade::_pCurrentSessionLength().TotalSeconds(), 5);
    StayAway(600.5);
    EXPECT_EQ(TakeEvents(), "end after 45 begin ");
    EXPECT_EQ(ProjectSessionFacade::_pNumSessions(), 2);

    Restart(3600);
    StartSessions(true);
    EXPECT_EQ(ProjectSessionFacade::_pNumSessions(), 3);
}

TEST_F(SessionsTest, AfterACrashTheAbsenceCountsFromTheLastSave) {
    StartSessions();
    Pass(5000);
    OnApplicationPauseManager::SaveNow();
    Crash(60);
    StartSessions();
    EXPECT_EQ(TakeEvents(), "begin resume ");
    EXPECT_EQ(ProjectSessionFacade::_pNumSessions(), 1);
}

TEST_F(SessionsTest, DaysInARowAreCalendarDays) {
    device.now = DateTime::Of(2030, 3, 4, 23).ToUtc();
    StartSessions();
    const struct {
        DateTime localTime;
        int expected;
    } steps[] = {
        {DateTime::Of(2030, 3, 5), 0},     {DateTime::Of(2030, 3, 5, 0, 0, 1), 1}, {DateTime::Of(2030, 3, 5, 23), 1},
        {DateTime::Of(2030, 3, 6, 10), 2}, {DateTime::Of(2030, 3, 8, 9), 0},       {DateTime::Of(2020, 1, 1, 9), 0},
        {DateTime::Of(2020, 1, 2, 9), 1},
    };
    for (const auto& step : steps) {
        Restart((step.localTime.ToUtc() - device.now).TotalSeconds());
        StartSessions();
        app->Frame(0.1);
        EXPECT_EQ(SaveManager::LoadField<int>("PSFND"), step.expected) << step.localTime.ToText();
    }
}

TEST_F(SessionsTest, OnlyTheFirstRunIsTheFirstLaunch) {
    Add<FirstLaunchChecker>();
    EXPECT_TRUE(FirstLaunchChecker::_pIsFirstLaunch());
    EXPECT_TRUE(FirstLaunchChecker::_pIsFirstLaunch());
    Restart();
    EXPECT_FALSE(FirstLaunchChecker::_pIsFirstLaunch());
    EXPECT_EQ(log.Count(Log::Level::ERROR, "Missing singleton instance"), 1);
}

}  // namespace
