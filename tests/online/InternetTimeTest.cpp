/*
 * Checks a clock that takes its time from the Date header of a server's answer and then goes on by
 * the device's clock. Make starts a new run with a controlled device clock and an InternetTime
 * copied from a template, and the tests move deviceShift to let device time pass. The server
 * object outlives these runs, so its replies and its request count carry over from one Make to the
 * next.
 */
#include "online/InternetTime.h"

#include "OnlineTest.h"
#include "platform/scene/Resources.h"

using testing::HasSubstr;
using TovixEngine::InternetTime;

namespace {

/// The device's clock is an hour behind the server's, until a test changes it.
class InternetTimeTest : public OnlineTest {
protected:
    // The fields are put in right after the address, so they have to begin with a comma.
    InternetTime& Make(std::string_view fields = "") {
        Restart();
        // Reads deviceShift at each call, so a test can move the time after the clock has been
        // made.
        DateTime::UseClock([this] { return device0 + deviceShift; });
        Resources::AddFolder(device / "game");
        Files::Write(
            device / "game/templates/clock.json",
            fmt::format(R"({{"InternetTime": {{"_timePageUrl": "{}" {}}}}})", server->Address("/page"), fields));
        return *SceneObject::Copy(*Resources::Template("clock")).Get<InternetTime>();
    }
    void AnswerWithDate(const std::string& date, int times = HttpServer::ALWAYS) {
        server->Answer("/page", {.body = "", .headers = {{"Date", date}}}, times);
    }
    // Takes the hour as UTC and answers in local time, the form the clock's readings are compared
    // in.
    static DateTime Hours(int hour, int minute = 0) { return DateTime::Of(2026, 3, 1, hour, minute).ToLocal(); }

    const DateTime device0 = DateTime::Of(2026, 3, 1, 10);
    TimeSpan deviceShift;
};

TEST_F(InternetTimeTest, FollowsTheServerAndGoesOnByTheDevice) {
    LogCapture problems;
    // No instance exists yet, so the device's time serves and a problem is logged. Dates are
    // compared because time passes between the two calls.
    EXPECT_EQ(InternetTime::_pFallbackNow().Date(), DateTime::Now().Date());
    EXPECT_THAT(problems.Problems(), HasSubstr("No InternetTime instance"));
    server->Answer("/page", [this](const HttpServer::Request&) -> HttpServer::Reply {
        deviceShift += TimeSpan::FromSeconds(2);  // the way there and back
        return {.body = "", .headers = {{"Date", "Sun, 01 Mar 2026 11:00:00 GMT"}}};
    });
    Make();
    EXPECT_EQ(InternetTime::_pFallbackNow(), Hours(10));
    EXPECT_FALSE(InternetTime::_pHasInternetTime());
    EXPECT_TRUE(RunUntil(&InternetTime::_pHasInternetTime));
    // The request took two device seconds, and half of them is added to the server's 11:00:00. The
    // device shows 10:00:02 at that moment.
    EXPECT_EQ(InternetTime::_pInternetNow(), Hours(11) + TimeSpan::FromSeconds(1));
    deviceShift += TimeSpan::FromMinutes(5);
    EXPECT_EQ(InternetTime::_pFallbackNow(), Hours(11, 5) + TimeSpan::FromSeconds(1));
    EXPECT_EQ(InternetTime::_pFallbackToday(), Hours(11).Date());
}

TEST_F(InternetTimeTest, AsksAgainFromTimeToTimeAndAfterAPause) {
    const auto asked = [this] { return server->Requests().size(); };
    AnswerWithDate("Sun, 01 Mar 2026 11:00:00 GMT");
    Make();
    app->RunFor(0.5, 0.002);
    EXPECT_EQ(asked(), 1u);
    app->SetPaused(true);
    app->SetPaused(false);
    app->RunFor(0.1, 0.002);
    EXPECT_EQ(asked(), 2u);
    // The server still counts the two earlier requests, so five means at least three in this run:
    // the first and two repeats. A period of 0.2 seconds leaves room for that in 0.7.
    Make(R"(, "_serverTimeSyncPeriodSecs": 0.2)");
    app->RunFor(0.7, 0.002);
    EXPECT_GE(asked(), 5u);
}

TEST_F(InternetTimeTest, KeepsTheLastGoodAnswer) {
    // The three replies are used up in this order: a good date, an unreadable one and an error
    // status.
    AnswerWithDate("Sun, 01 Mar 2026 11:00:00 GMT", 1);
    AnswerWithDate("1 March", 1);
    server->Answer("/page", {.status = 503}, 1);
    InternetTime& clock = Make();
    for (const char* problem : {"", "no date", "503"}) {
        log.Clear();
        bool isDone = false;
        // The empty text stands for the request the clock makes by itself. The other two rounds
        // ask explicitly, and the callback has to come even though the answer is of no use.
        if (*problem) clock.GetInternetTime(Callback<>(clock, [&] { isDone = true; }));
        RunUntil([&] { return *problem ? isDone : InternetTime::_pHasInternetTime(); });
        EXPECT_THAT(log.Problems(), HasSubstr(problem));
        // The device clock stands still here, so a failed answer that changed anything would show
        // as a time other than 11:00.
        EXPECT_EQ(InternetTime::_pFallbackNow(), Hours(11));
    }
}

TEST_F(InternetTimeTest, HoldsStartUpForALimitedTime) {
    // The silent reply is for the first run; the second run gets the date.
    server->Answer("/page", {.raw = "", .stallAfter = 0}, 1);
    AnswerWithDate("Sun, 01 Mar 2026 11:00:00 GMT");
    const auto start = [&](std::string_view fields) {
        InternetTime& clock = Make(fields);
        clock.OnStartInitialising();
        // Steps the initialisation by hand, once for each check of the condition, for at most two
        // seconds.
        RunUntil([&] { return clock.OnUpdateInitialising() == InitialisationState::FINISHED; }, 2);
        return clock.OnUpdateInitialising();
    };
    EXPECT_EQ(start(R"(, "_initType": "INIT_FACADE", "_initWaitTimeout": 0.2)"), InitialisationState::FINISHED);
    EXPECT_EQ(log.Count(Log::Level::WARNING, "Initialization timed out after 0.2 seconds"), 1);
    EXPECT_FALSE(InternetTime::_pHasInternetTime());
    EXPECT_EQ(start(R"(, "_initType": "INIT_FACADE")"), InitialisationState::FINISHED);
    EXPECT_TRUE(InternetTime::_pHasInternetTime());
    // Device time counts as internet time here and needs no request, so the server's count stays
    // at the two from the runs before.
    EXPECT_EQ(start(R"(, "_initType": "MANUAL", "_useDeviceTime": true)"), InitialisationState::FINISHED);
    EXPECT_TRUE(InternetTime::_pHasInternetTime());
    EXPECT_EQ(InternetTime::_pInternetNow(), InternetTime::_pDeviceNow());
    EXPECT_EQ(server->Requests().size(), 2u);
}

}  // namespace
