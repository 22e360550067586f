#pragma once

#include <compare>
#include <functional>
#include <limits>
#include <optional>
#include <string>
#include <string_view>

/// A length of time in steps of 100 nanoseconds; it may be negative. Sums that do not fit stop at the largest length.
class TimeSpan {
public:
    static constexpr long long TICKS_PER_MILLISECOND = 10'000;
    static constexpr long long TICKS_PER_SECOND = 1000 * TICKS_PER_MILLISECOND;
    static constexpr long long TICKS_PER_MINUTE = 60 * TICKS_PER_SECOND;
    static constexpr long long TICKS_PER_HOUR = 60 * TICKS_PER_MINUTE;
    static constexpr long long TICKS_PER_DAY = 24 * TICKS_PER_HOUR;

    constexpr TimeSpan() = default;
    constexpr explicit TimeSpan(long long ticks) : _ticks(ticks) {}
    /// To the nearest millisecond, as are the others.
    static TimeSpan FromSeconds(double seconds);
    static TimeSpan FromMinutes(double minutes) { return FromSeconds(minutes * 60); }
    static TimeSpan FromHours(double hours) { return FromSeconds(hours * 3600); }
    static TimeSpan FromDays(double days) { return FromSeconds(days * 86400); }

    constexpr long long Ticks() const { return _ticks; }
    /// The span as days, hours (0 to 23), minutes, seconds (0 to 59) and milliseconds; all negative for a negative one.
    constexpr int Days() const { return static_cast<int>(_ticks / TICKS_PER_DAY); }
    constexpr int Hours() const { return static_cast<int>(_ticks / TICKS_PER_HOUR % 24); }
    constexpr int Minutes() const { return static_cast<int>(_ticks / TICKS_PER_MINUTE % 60); }
    constexpr int Seconds() const { return static_cast<int>(_ticks / TICKS_PER_SECOND % 60); }
    constexpr int Milliseconds() const { return static_cast<int>(_ticks / TICKS_PER_MILLISECOND % 1000); }
    /// The whole span in one unit.
    constexpr double TotalDays() const { return static_cast<double>(_ticks) / TICKS_PER_DAY; }
    constexpr double TotalMinutes() const { return static_cast<double>(_ticks) / TICKS_PER_MINUTE; }
    constexpr double TotalSeconds() const { return static_cast<double>(_ticks) / TICKS_PER_SECOND; }

    constexpr auto operator<=>(const TimeSpan&) const = default;
    constexpr TimeSpan operator+(TimeSpan other) const {
        long long sum = 0;
        if (!__builtin_add_overflow(_ticks, other._ticks, &sum)) return TimeSpan(sum);
        return TimeSpan(_ticks > 0 ? std::numeric_limits<long long>::max() : std::numeric_limits<long long>::min());
    }
    constexpr TimeSpan operator-() const {
        return TimeSpan(_ticks == std::numeric_limits<long long>::min() ? std::numeric_limits<long long>::max()
                                                                        : -_ticks);
    }
    constexpr TimeSpan operator-(TimeSpan other) const { return *this + -other; }
    TimeSpan& operator+=(TimeSpan other) { return *this = *this + other; }
    TimeSpan& operator-=(TimeSpan other) { return *this = *this - other; }

private:
    long long _ticks = 0;
};

/// A moment on the calendar, in steps of 100 nanoseconds since the year 1. It does not know whether it is local or
/// universal time; whoever holds it does. The smallest one stands for "none". Sums stay between the years 1 and 9999.
class DateTime {
public:
    constexpr DateTime() = default;
    /// Ticks outside the calendar become its first or last moment.
    constexpr explicit DateTime(long long ticks) : _ticks(ticks < 0 ? 0 : ticks > LAST_TICKS ? LAST_TICKS : ticks) {}
    /// None when there is no such day or time.
    static DateTime Of(int year, int month, int day, int hour = 0, int minute = 0, int second = 0, int millisecond = 0);

    /// The device's clock. Tests put another one in its place, and the game's loop one that does not see the machine
    /// sleep.
    static DateTime UtcNow();
    static DateTime Now() { return UtcNow().ToLocal(); }
    /// An empty function brings back the device's clock, as does the end of the run.
    /// Answers the clock that was in use.
    static std::function<DateTime()> UseClock(std::function<DateTime()> utcNow);

    constexpr bool IsNone() const { return _ticks == 0; }
    constexpr long long Ticks() const { return _ticks; }
    int Year() const;
    int Month() const;
    int Day() const;
    int Hour() const { return TimeOfDay().Hours(); }
    int Minute() const { return TimeOfDay().Minutes(); }
    int Second() const { return TimeOfDay().Seconds(); }
    int Millisecond() const { return TimeOfDay().Milliseconds(); }
    /// 0 is Sunday.
    int DayOfWeek() const { return static_cast<int>((_ticks / TimeSpan::TICKS_PER_DAY + 1) % 7); }
    /// Midnight at the beginning of the day.
    constexpr DateTime Date() const { return DateTime(_ticks - _ticks % TimeSpan::TICKS_PER_DAY); }
    constexpr TimeSpan TimeOfDay() const { return TimeSpan(_ticks % TimeSpan::TICKS_PER_DAY); }

    /// By the device's time zone, as it was or will be then. None stays none.
    DateTime ToLocal() const;
    DateTime ToUtc() const;

    constexpr auto operator<=>(const DateTime&) const = default;
    constexpr DateTime operator+(TimeSpan span) const { return DateTime((TimeSpan(_ticks) + span).Ticks()); }
    constexpr DateTime operator-(TimeSpan span) const { return *this + -span; }
    constexpr TimeSpan operator-(DateTime other) const { return TimeSpan(_ticks - other._ticks); }
    DateTime& operator+=(TimeSpan span) { return *this = *this + span; }
    DateTime& operator-=(TimeSpan span) { return *this = *this - span; }

    /// "12/18/2026 14:05:09", to the second: the form for everything that is stored.
    std::string ToText() const;
    /// "12/18/2026" and "14:05".
    std::string ToDateText() const;
    std::string ToTimeText() const;
    /// "2026-12-18T14:05:09Z", for a universal time.
    std::string ToIso() const;
    /// "Tue, 15 Nov 1994 08:12:31 GMT", for a universal time.
    std::string ToHttp() const;

    /// Reads what a person or another program may have written: month/day/year or year-month-day, day and month by
    /// name, with or without a time (also with AM and PM). A text that names its zone is turned into local time.
    static std::optional<DateTime> Parse(std::string_view text);
    /// The same as universal time, which a text without a zone is taken to be.
    static std::optional<DateTime> ParseUtc(std::string_view text);
    /// Reads exactly the form of ToHttp, and gives universal time.
    static std::optional<DateTime> ParseHttp(std::string_view text);

private:
    static constexpr long long LAST_TICKS = 3'155'378'975'999'999'999;  // a tick before the year 10000

    long long _ticks = 0;
};
