#include "platform/io/DateTime.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <chrono>
#include <cmath>
#include <ctime>
#include <span>

#include "platform/base/Maths.h"
#include "platform/base/PerRun.h"
#include "platform/io/Text.h"

namespace {
using std::chrono::days;
using std::chrono::sys_days;

constexpr sys_days FIRST_DAY = std::chrono::year(1) / 1 / 1;
constexpr long long TICKS_AT_1970 = -FIRST_DAY.time_since_epoch().count() * TimeSpan::TICKS_PER_DAY;
constexpr std::array<std::string_view, 7> DAYS{"Sunday",   "Monday", "Tuesday", "Wednesday",
                                               "Thursday", "Friday", "Saturday"};
constexpr std::array<std::string_view, 12> MONTHS{"January",   "February", "March",    "April",
                                                  "May",       "June",     "July",     "August",
                                                  "September", "October",  "November", "December"};

PerRun<std::function<DateTime()>> clockInUse;

std::chrono::year_month_day Calendar(DateTime time) { return FIRST_DAY + days(time.Ticks() / TimeSpan::TICKS_PER_DAY); }

/// The place of a name, written in full or with three letters; -1 when it is none of them.
int FindName(std::string_view word, std::span<const std::string_view> names) {
    for (std::size_t i = 0; i < names.size(); ++i) {
        if (Text::IsSameWord(word, names[i]) || Text::IsSameWord(word, names[i].substr(0, 3)))
            return static_cast<int>(i);
    }
    return -1;
}

/// Reads a date-time from left to right.
class Scanner {
public:
    explicit Scanner(std::string_view text) : _text(Text::Trim(text)) {}

    enum class Zoned { TO_LOCAL, TO_UTC };
    std::optional<DateTime> Read(Zoned zoned) {
        if (FindName(PeekWord(), DAYS) >= 0) {
            TakeWord();
            Take(',');
        }
        if (!ReadDate()) return {};
        DateTime time = DateTime::Of(_year, _month, _day);
        if (time.IsNone() && !(_year == 1 && _month == 1 && _day == 1)) return {};
        if (Take('T') || !IsAtEnd()) {
            if (!ReadTime()) return {};
        }
        std::optional<TimeSpan> fromUtc;
        if (!ReadZone(fromUtc) || !IsAtEnd()) return {};
        time += _timeOfDay;
        if (!fromUtc) return time;
        time -= *fromUtc;
        return zoned == Zoned::TO_LOCAL ? time.ToLocal() : time;
    }

private:
    bool IsAtEnd() {
        SkipBlanks();
        return _at == _text.size();
    }
    void SkipBlanks() {
        while (_at < _text.size() && _text[_at] == ' ') ++_at;
    }
    bool Take(char c) {
        SkipBlanks();
        if (_at == _text.size() || _text[_at] != c) return false;
        ++_at;
        return true;
    }
    std::string_view PeekWord() {
        SkipBlanks();
        std::size_t end = _at;
        while (end < _text.size() && (_text[end] | 0x20) >= 'a' && (_text[end] | 0x20) <= 'z') ++end;
        return _text.substr(_at, end - _at);
    }
    std::string_view TakeWord() {
        const std::string_view word = PeekWord();
        _at += word.size();
        return word;
    }
    /// Answers how many digits there were.
    int TakeNumber(int& value, int maxDigits) {
        SkipBlanks();
        int count = 0;
        value = 0;
        for (; count < maxDigits && _at < _text.size() && _text[_at] >= '0' && _text[_at] <= '9'; ++count) {
            value = value * 10 + (_text[_at++] - '0');
        }
        return count;
    }
    bool TakeMonthName() {
        _month = FindName(PeekWord(), MONTHS) + 1;
        if (_month > 0) TakeWord();
        return _month > 0;
    }
    bool TakeYear() { return TakeNumber(_year, 4) == 4; }

    bool ReadDate() {
        if (TakeMonthName()) {  // December 18, 2026
            return TakeNumber(_day, 2) && (Take(','), TakeYear());
        }
        int first = 0;
        const int digits = TakeNumber(first, 4);
        if (digits == 0) return false;
        if (digits < 3 && TakeMonthName()) {  // 18 December 2026
            _day = first;
            return TakeYear();
        }
        const char separator = _at < _text.size() ? _text[_at] : '\0';
        if (separator != '/' && separator != '-' && separator != '.') return false;
        if (digits == 4) {
            _year = first;
            return Take(separator) && TakeNumber(_month, 2) && Take(separator) && TakeNumber(_day, 2);
        }
        _month = first;
        return digits < 3 && Take(separator) && TakeNumber(_day, 2) && Take(separator) && TakeYear();
    }

    bool ReadTime() {
        int hour = 0, minute = 0, second = 0;
        if (!TakeNumber(hour, 2) || !Take(':') || !TakeNumber(minute, 2)) return false;
        if (Take(':') && !TakeNumber(second, 2)) return false;
        long long fraction = 0;
        if (Take('.')) {
            long long worth = TimeSpan::TICKS_PER_SECOND;
            int digit = 0;
            if (!TakeNumber(digit, 1)) return false;
            do {
                worth /= 10;
                fraction += digit * worth;
            } while (_at < _text.size() && _text[_at] != ' ' && TakeNumber(digit, 1));
        }
        const std::string_view half = PeekWord();
        if (Text::IsSameWord(half, "AM") || Text::IsSameWord(half, "PM")) {
            TakeWord();
            if (hour < 1 || hour > 12) return false;
            hour = hour % 12 + (Text::IsSameWord(half, "PM") ? 12 : 0);
        }
        if (hour > 23 || minute > 59 || second > 59) return false;
        _timeOfDay = TimeSpan(((hour * 60 + minute) * 60 + second) * TimeSpan::TICKS_PER_SECOND + fraction);
        return true;
    }

    bool ReadZone(std::optional<TimeSpan>& fromUtc) {
        const std::string_view word = PeekWord();
        if (Text::IsSameWord(word, "Z") || Text::IsSameWord(word, "GMT") || Text::IsSameWord(word, "UTC")) {
            TakeWord();
            fromUtc = TimeSpan();
            return true;
        }
        const bool isWest = Take('-');
        if (!isWest && !Take('+')) return true;
        int hours = 0, minutes = 0;
        if (!TakeNumber(hours, 2)) return false;
        Take(':');
        if (!IsAtEnd() && TakeNumber(minutes, 2) != 2) return false;
        if (hours > 14 || minutes > 59) return false;
        const TimeSpan span((hours * 60 + minutes) * TimeSpan::TICKS_PER_MINUTE);
        fromUtc = isWest ? -span : span;
        return true;
    }

    std::string_view _text;
    std::size_t _at = 0;
    int _year = 0, _month = 0, _day = 0;
    TimeSpan _timeOfDay;
};
}  // namespace

TimeSpan TimeSpan::FromSeconds(double seconds) {
    const long long milliseconds = SaturatingCast<long long>(std::round(seconds * 1000));
    constexpr long long MOST = std::numeric_limits<long long>::max() / TICKS_PER_MILLISECOND;
    return TimeSpan(std::clamp(milliseconds, -MOST, MOST) * TICKS_PER_MILLISECOND);
}

DateTime DateTime::Of(int year, int month, int day, int hour, int minute, int second, int millisecond) {
    const std::chrono::year_month_day date(std::chrono::year(year), std::chrono::month(static_cast<unsigned>(month)),
                                           std::chrono::day(static_cast<unsigned>(day)));
    const auto isWithin = [](int value, int below) { return value >= 0 && value < below; };
    if (year < 1 || year > 9999 || month < 1 || month > 12 || day < 1 || !date.ok() || !isWithin(hour, 24) ||
        !isWithin(minute, 60) || !isWithin(second, 60) || !isWithin(millisecond, 1000)) {
        return {};
    }
    return DateTime((sys_days(date) - FIRST_DAY).count() * TimeSpan::TICKS_PER_DAY + hour * TimeSpan::TICKS_PER_HOUR +
                    minute * TimeSpan::TICKS_PER_MINUTE + second * TimeSpan::TICKS_PER_SECOND +
                    millisecond * TimeSpan::TICKS_PER_MILLISECOND);
}

DateTime DateTime::UtcNow() {
    if (*clockInUse) return (*clockInUse)();
    const auto since1970 = std::chrono::system_clock::now().time_since_epoch();
    return DateTime(TICKS_AT_1970 + std::chrono::duration_cast<std::chrono::nanoseconds>(since1970).count() / 100);
}

std::function<DateTime()> DateTime::UseClock(std::function<DateTime()> utcNow) {
    return std::exchange(*clockInUse, std::move(utcNow));
}

int DateTime::Year() const { return int(Calendar(*this).year()); }
int DateTime::Month() const { return static_cast<int>(unsigned(Calendar(*this).month())); }
int DateTime::Day() const { return static_cast<int>(unsigned(Calendar(*this).day())); }

DateTime DateTime::ToLocal() const {
    if (IsNone()) return {};
    const long long seconds = _ticks / TimeSpan::TICKS_PER_SECOND - TICKS_AT_1970 / TimeSpan::TICKS_PER_SECOND;
    const std::time_t time = static_cast<std::time_t>(seconds);
    std::tm parts{};
    if (!localtime_r(&time, &parts)) return *this;
    return DateTime(_ticks + parts.tm_gmtoff * TimeSpan::TICKS_PER_SECOND);
}

DateTime DateTime::ToUtc() const {
    if (IsNone()) return {};
    std::tm parts{};
    parts.tm_year = Year() - 1900;
    parts.tm_mon = Month() - 1;
    parts.tm_mday = Day();
    parts.tm_hour = Hour();
    parts.tm_min = Minute();
    parts.tm_sec = Second();
    parts.tm_isdst = -1;
    const long long seconds = std::mktime(&parts);
    return DateTime(TICKS_AT_1970 + seconds * TimeSpan::TICKS_PER_SECOND + _ticks % TimeSpan::TICKS_PER_SECOND);
}

std::string DateTime::ToText() const {
    return fmt::format("{} {:02}:{:02}:{:02}", ToDateText(), Hour(), Minute(), Second());
}
std::string DateTime::ToDateText() const { return fmt::format("{:02}/{:02}/{:04}", Month(), Day(), Year()); }
std::string DateTime::ToTimeText() const { return fmt::format("{:02}:{:02}", Hour(), Minute()); }
std::string DateTime::ToIso() const {
    return fmt::format("{:04}-{:02}-{:02}T{:02}:{:02}:{:02}Z", Year(), Month(), Day(), Hour(), Minute(), Second());
}
std::string DateTime::ToHttp() const {
    return fmt::format("{}, {:02} {} {:04} {:02}:{:02}:{:02} GMT",
                       DAYS[static_cast<std::size_t>(DayOfWeek())].substr(0, 3), Day(),
                       MONTHS[static_cast<std::size_t>(Month() - 1)].substr(0, 3), Year(), Hour(), Minute(), Second());
}

std::optional<DateTime> DateTime::Parse(std::string_view text) { return Scanner(text).Read(Scanner::Zoned::TO_LOCAL); }
std::optional<DateTime> DateTime::ParseUtc(std::string_view text) { return Scanner(text).Read(Scanner::Zoned::TO_UTC); }

std::optional<DateTime> DateTime::ParseHttp(std::string_view text) {
    constexpr std::string_view SHAPE = "aaa, 00 aaa 0000 00:00:00 GMT";
    if (text.size() != SHAPE.size()) return {};
    for (std::size_t i = 0; i < text.size(); ++i) {
        const char wanted = SHAPE[i];
        if (wanted == '0' ? text[i] < '0' || text[i] > '9' : wanted != 'a' && text[i] != wanted) return {};
    }
    const auto number = [&](std::size_t at, std::size_t count) {
        int value = 0;
        for (const char c : text.substr(at, count)) value = value * 10 + (c - '0');
        return value;
    };
    const DateTime time = Of(number(12, 4), FindName(text.substr(8, 3), MONTHS) + 1, number(5, 2), number(17, 2),
                             number(20, 2), number(23, 2));
    // The day of the week must be the right one: this also tells a real date from a damaged one.
    if (time.IsNone() || FindName(text.substr(0, 3), DAYS) != time.DayOfWeek()) return {};
    return time;
}
