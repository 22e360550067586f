/*
 * Follows countdowns and time stamps through frames, pauses, restarts, crashes and changes of the
 * clock. Running countdowns go down with each frame, and the time spent away is taken off once,
 * when the game comes back or is started again. Both rest on the saved stamp of the last session,
 * which must move together with the saved countdowns, or time is lost or counted twice. Exit times
 * of the cafés are kept the same way.
 */
#include <gmock/gmock.h>

#include "flow/GameSessionTimeController.h"
#include "flow/TimedEventController.h"
#include "persistence/SaveManager.h"
#include "tests/support/BareRun.h"
#include "tests/support/DeviceZone.h"

using GameDefines::ECafe;
using testing::HasSubstr;

namespace {

using Timers = TimedEventController;
using SessionClock = GameSessionTimeController;

class CountdownsTest : public BareRun {
protected:
    // Restart and Crash end this controller too, so a test that reads countdowns after one of them
    // adds a new one first.
    CountdownsTest() { Add<Timers>(); }

    static float Left(std::string_view id) {
        float seconds = 0;
        // A missing countdown would otherwise look like one that stands at exactly 0.
        EXPECT_TRUE(Timers::TryGetEventTime(id, seconds)) << id;
        return seconds;
    }
};

TEST_F(CountdownsTest, RunDownExactlyOnceAFrameAndStayWhenExpired) {
    // This is a second controller beside the one from the constructor. If both took time off, 0.3
    // would be used up after two frames of 0.1 instead of having 0.1 left.
    Add<Timers>();
    Timers::AddEventTimer("egg", 0.3f);
    for (int frame = 0; frame < 2; ++frame) app->Frame(0.1);
    EXPECT_TRUE(Timers::IsTimedEventActive("egg"));
    app->Frame(0.1);
    EXPECT_EQ(Left("egg"), 0);
    EXPECT_TRUE(Timers::IsTimedEventExpired("egg"));
    app->Frame(0.1);
    // An expired countdown is not removed at once. It stops at exactly 0 in the frame where it
    // runs out and then goes on below zero.
    EXPECT_FLOAT_EQ(Left("egg"), -0.1f);
}

TEST_F(CountdownsTest, AddingAndReducingKeepToTheirBounds) {
    Timers::AddToEventTime("boost", 15, 10);
    EXPECT_EQ(Left("boost"), 15) << "a new one ignores the maximum";
    Timers::AddToEventTime("boost", 10, 20);
    // 15 and 10 make 25, cut to the maximum of 20. Divided by 10 that is 2, so the result is not
    // held to 1, and a divisor of 0 gives 0.
    EXPECT_EQ(Timers::GetTimedEventNormalised("boost", 10), 2);
    EXPECT_EQ(Timers::GetTimedEventNormalised("boost", 0), 0);
    Timers::ReduceEventTime("boost", 300, 0);
    EXPECT_EQ(Left("boost"), 0);
    // The countdown stands at 0, so it is treated as a new one and the maximum of 20 does not
    // hold.
    Timers::AddToEventTime("boost", 1e30f, 20);
    EXPECT_GT(Left("boost"), 1e9);
}

TEST_F(CountdownsTest, TimeAwayCountsOnce) {
    Timers::AddEventTimer("long", 250.5f);
    Timers::AddEventTimer("short", 30);
    StayAway(100);
    EXPECT_EQ(Left("long"), 150.5f);
    // It ran out 70 seconds ago and is still there to be noticed. The next stay away clears it.
    EXPECT_EQ(Left("short"), -70);

    StayAway(10);
    EXPECT_EQ(Left("long"), 140.5f);
    EXPECT_FALSE(Timers::HasEventId("short"));

    // Neither a save nor a quit in the background swallows the time so far.
    app->SetPaused(true);
    Pass(20);
    OnApplicationPauseManager::SaveNow();
    Restart(20);
    Add<Timers>();
    // 140.5 less 20 before the save and 20 after it. A save that only moved the stamp would leave
    // 120.5.
    EXPECT_EQ(Left("long"), 100.5f);
}

TEST_F(CountdownsTest, AResearchThatRanOutInAnotherCafeWaitsThroughPausesAndCrashes) {
    Timers::AddEventTimer("MEXICANRESEARCH", 5);
    Play(6);
    // An ordinary expired countdown is dropped at this point. A café's research has to stay,
    // because its result is still to be fetched there.
    StayAway(1);
    Crash(1);
    Add<Timers>();
    EXPECT_LE(Left("MEXICANRESEARCH"), 0);
}

TEST_F(CountdownsTest, SurviveACrashAtAnyMoment) {
    Timers::AddEventTimer("research", 480);
    Play(45);
    Crash(100);
    Add<Timers>();
    // 480 less 45 played and 100 away. The tolerance is the one second of progress that a crash
    // may cost.
    EXPECT_NEAR(Left("research"), 335, 1);

    Crash(5);
    Add<Timers>();
    EXPECT_NEAR(Left("research"), 330, 1) << "right after loading";
}

TEST_F(CountdownsTest, TheHourThatComesTwiceInAutumnCountsTwice) {
    const DeviceZone berlin("CET-1CEST,M3.5.0,M10.5.0/3");
    // Read as UTC, this is 2:30 summer time in Berlin, and an hour later the clocks there show
    // 2:30 again. A difference of local times would be 0 instead of 3600.
    device.now = DateTime::Of(2030, 10, 27, 0, 30);
    Timers::AddEventTimer("boost", 9000);
    StayAway(3600);
    EXPECT_EQ(Left("boost"), 5400);
    Restart(3600);
    EXPECT_EQ(SessionClock::GetTimePassedSinceLastSessionSeconds(), 3600);
}

TEST_F(CountdownsTest, AClockSetBackAddsNoTime) {
    Timers::AddEventTimer("boost", 60);
    SessionClock::SetCafeExitTimeStamp(ECafe::MEXICAN);
    StayAway(-86400);
    EXPECT_EQ(Left("boost"), 60);
    EXPECT_EQ(SessionClock::GetTimePassedSinceLastCafeVisit(ECafe::MEXICAN), 0);
    EXPECT_THAT(log.Problems(), HasSubstr("The clock has jumped"));

    // About 95 billion seconds, more than 32 bits can hold. The countdown has to expire and not
    // wrap round.
    StayAway(86400.0 * 365 * 3000);
    EXPECT_TRUE(Timers::IsTimedEventExpired("boost"));
}

TEST_F(CountdownsTest, UnreadableSavedValuesArePassedOver) {
    app->SetPaused(true);
    // Written during the pause, so that coming back reads these values. Four are refused: b has no
    // time, soon is no number, NaN is not finite and 1e300 is too large for a float.
    SaveManager::SaveField("EVENT_TIMERS_", "a|12.5~b~c|soon~d|NaN~e|1e300");
    SaveManager::SaveField("LAST_SESSION_TIME", "yesterday");
    SaveManager::SaveField("CAFE_EXIT_TIMES_", "MOON|2030-03-04T11:00:00Z~LAPLAND|never~MEXICAN|2030-03-04T11:00:00Z");
    app->SetPaused(false);

    // The session stamp is unreadable as well, so no time away is taken off.
    EXPECT_EQ(Left("a"), 12.5f);
    EXPECT_EQ(log.Count(Log::Level::WARNING, "A saved countdown cannot be read"), 4);
    EXPECT_EQ(SessionClock::GetTimePassedSinceLastCafeVisit(ECafe::LAPLAND), 0);
    EXPECT_EQ(SessionClock::GetTimePassedSinceLastCafeVisit(ECafe::MEXICAN), 3600);
}

TEST_F(CountdownsTest, CafesRememberTheirLastExitUntilTheSaveIsDeleted) {
    SessionClock::SetCafeExitTimeStamp(ECafe::MEXICAN);
    SessionClock::SetCafeExitTimeStamp(ECafe::LAPLAND);
    Pass(50);
    SessionClock::SetCafeExitTimeStamp(ECafe::LAPLAND);
    Restart(60);
    EXPECT_EQ(SessionClock::GetTimePassedSinceLastSessionSeconds(), 60);
    EXPECT_EQ(SessionClock::GetTimePassedSinceLastCafeVisit(ECafe::MEXICAN), 110);
    // The second exit replaced the first, so only the 60 seconds of the restart count here,
    // against 50 and 60 for MEXICAN.
    EXPECT_EQ(SessionClock::GetTimePassedSinceLastCafeVisit(ECafe::LAPLAND), 60);

    Timers::AddEventTimer("boost", 60);
    SaveManager::DeleteAllData();
    // Deleting must also empty what is held in memory, or this save would write it all back.
    OnApplicationPauseManager::SaveNow();
    EXPECT_FALSE(SaveManager::HasKey("CAFE_EXIT_TIMES_"));
    EXPECT_FALSE(SaveManager::HasKey("EVENT_TIMERS_"));
}

}  // namespace
