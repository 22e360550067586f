#include "platform/io/DateTime.h"

#include <gmock/gmock.h>

#include "platform/base/PerRun.h"
#include "tests/support/DeviceZone.h"

namespace {
class DateTimeTest : public testing::Test {
protected:
    const DeviceZone _zone{"EST5EDT,M3.2.0,M11.1.0"};
};

TEST_F(DateTimeTest, ReadsUniversalTimeWhateverTheDevicesZone) {
    EXPECT_EQ(DateTime::ParseUtc("2030-03-04T12:00:00+02:00"), DateTime::Of(2030, 3, 4, 10));
    EXPECT_EQ(DateTime::ParseUtc("2030-03-04T12:00:00"), DateTime::Of(2030, 3, 4, 12));
}

TEST_F(DateTimeTest, CountsFromTheYearOne) {
    EXPECT_TRUE(DateTime().IsNone());
    EXPECT_EQ(DateTime().ToText(), "01/01/0001 00:00:00");
    const DateTime time = DateTime::Of(2026, 12, 18, 14, 5, 9, 250);
    EXPECT_EQ(time.Ticks(), 639'331'995'092'500'000);
    EXPECT_EQ(time.DayOfWeek(), 5);
    EXPECT_EQ(time.Date(), DateTime::Of(2026, 12, 18));
    EXPECT_EQ(time.Millisecond(), 250);
    EXPECT_EQ((DateTime::Of(2024, 2, 28) + TimeSpan::FromDays(1)).Day(), 29);
    EXPECT_EQ(DateTime(std::numeric_limits<long long>::max()).ToText(), "12/31/9999 23:59:59");
    EXPECT_TRUE((DateTime::Of(1, 1, 2) - TimeSpan::FromDays(5)).IsNone());
    for (const DateTime wrong : {DateTime::Of(2026, 2, 29), DateTime::Of(0, 1, 1), DateTime::Of(2026, 13, 1),
                                 DateTime::Of(2026, 257, 1), DateTime::Of(2026, 1, 1, 24), DateTime::Of(2026, 1, -1)}) {
        EXPECT_TRUE(wrong.IsNone());
    }
}

TEST_F(DateTimeTest, SpansHaveParts) {
    const TimeSpan span = TimeSpan::FromSeconds(93784.0006);
    EXPECT_EQ(span.Ticks(), 93784'001 * TimeSpan::TICKS_PER_MILLISECOND);
    EXPECT_EQ(span.Days(), 1);
    EXPECT_EQ(span.Hours(), 2);
    EXPECT_EQ(span.Minutes(), 3);
    EXPECT_EQ(span.Seconds(), 4);
    EXPECT_EQ((-span).Seconds(), -4);
    EXPECT_GT(TimeSpan::FromSeconds(1e300), TimeSpan::FromDays(10'000'000));
    EXPECT_GT(TimeSpan::FromSeconds(1e300) + TimeSpan::FromSeconds(1e300), TimeSpan());
}

TEST_F(DateTimeTest, GoesToLocalTimeAndBack) {
    const DateTime winter = DateTime::Of(2026, 12, 18, 3), summer = DateTime::Of(2026, 7, 1, 3, 0, 0, 5);
    EXPECT_EQ(winter.ToLocal(), DateTime::Of(2026, 12, 17, 22));
    EXPECT_EQ(summer.ToLocal(), DateTime::Of(2026, 6, 30, 23, 0, 0, 5));
    EXPECT_EQ(winter.ToLocal().ToUtc(), winter);
    EXPECT_EQ(summer.ToLocal().ToUtc(), summer);
    EXPECT_EQ(DateTime::Of(1969, 12, 31, 18, 59, 59).ToUtc(), DateTime::Of(1969, 12, 31, 23, 59, 59));
    EXPECT_TRUE(DateTime().ToUtc().IsNone());
}

TEST_F(DateTimeTest, ClockCanBeReplaced) {
    DateTime now = DateTime::Of(2026, 12, 18, 12);
    DateTime::UseClock([&] { return now; });
    EXPECT_EQ(DateTime::Now(), DateTime::Of(2026, 12, 18, 7));
    now += TimeSpan::FromHours(1);
    EXPECT_EQ(DateTime::UtcNow().Hour(), 13);
    Run::End();
    EXPECT_NE(DateTime::UtcNow(), now);
    EXPECT_GT(DateTime::UtcNow().Year(), 2020);
}

TEST_F(DateTimeTest, ReadsManyForms) {
    const DateTime day = DateTime::Of(2026, 12, 18), time = DateTime::Of(2026, 12, 18, 14, 5, 9);
    const std::pair<std::string_view, DateTime> cases[] = {
        {"12/18/2026 14:05:09", time},
        {" 12/18/2026 ", day},
        {"12/18/2026 02:05:09 PM", time},
        {"12/18/2026 12:00 am", day},
        {"2026-12-18", day},
        {"2026-12-18T14:05:09", time},
        {"2026-12-18T14:05:09.2500000", time + TimeSpan::FromSeconds(0.25)},
        {"2026-12-18T19:05:09Z", time},
        {"2026-12-18T20:05:09+01:00", time},
        {"2026-12-18 11:35:09 -0730", time},
        {"Fri, 18 Dec 2026 19:05:09 GMT", time},
        {"December 18, 2026", day},
        {"01/01/0001 00:00:00", DateTime()},
    };
    for (const auto& [text, expected] : cases) EXPECT_EQ(DateTime::Parse(text), expected) << text;
    for (const std::string_view text :
         {"", " ", "18", "14:05", "13/18/2026", "2026-02-30", "12/18/26", "12/18/2026 25:00", "12/18/2026 14:05:09 x",
          "12/18/2026 13:00 PM", "2026-12-18T", "soon", "-12/18/2026", "2026-12-18T10:00:00.", "2026-12-18T10:00+"}) {
        EXPECT_EQ(DateTime::Parse(text), std::nullopt) << text;
    }
}

TEST_F(DateTimeTest, ReadsHttpDatesStrictly) {
    const DateTime time = DateTime::Of(1994, 11, 15, 8, 12, 31);
    EXPECT_EQ(DateTime::ParseHttp("Tue, 15 Nov 1994 08:12:31 GMT"), time);
    EXPECT_EQ(time.ToHttp(), "Tue, 15 Nov 1994 08:12:31 GMT");
    EXPECT_EQ(time.ToIso(), "1994-11-15T08:12:31Z");
    for (const std::string_view text :
         {"", "Wed, 15 Nov 1994 08:12:31 GMT", "Tue, 15 Nov 1994 08:12:31 UTC", "Tue, 15 Nov 1994 8:12:31 GMT",
          " Tue, 15 Nov 1994 08:12:31 GMT", "Tue, 15 Nov 1994 08:12:61 GMT", "Tue, 15 Nox 1994 08:12:31 GMT"}) {
        EXPECT_EQ(DateTime::ParseHttp(text), std::nullopt) << text;
    }
}
}  // namespace
