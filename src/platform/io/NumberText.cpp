/*
 * Turns floating-point numbers into text, and text into whole or decimal numbers. On the way out a
 * value becomes decimal digits with an exponent, is rounded as text where a number of decimals is
 * asked for, and is then laid out. On the way in, the text is trimmed and its sign, commas and
 * exponent are brought into the form std::from_chars takes. Malformed text gives an empty
 * optional; a decimal number out of range becomes the largest value or zero, while a whole one is
 * refused.
 */
#include "platform/io/NumberText.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>

#include "platform/base/PerRun.h"
#include "platform/io/Placeholder.h"
#include "platform/io/Text.h"

namespace {
template <class T>
constexpr int USUAL_DIGITS = std::same_as<T, float> ? 7 : 15;
// Passed as the digit count, asks for as few digits as still read back as the same value.
constexpr int SHORTEST = 0;

/// A number as its significant digits, the first of which stands before the point, times ten to the exponent.
struct Digits {
    bool isNegative = false;
    std::string digits;
    // 1234.5 is "12345" with exponent 3, and 0.05 is "5" with exponent -2.
    int exponent = 0;

    bool IsZero() const { return digits == "0"; }
};

// Needs a finite value: "inf" and "nan" have no exponent to find, so the callers ask Symbol first.
template <class T>
Digits DigitsOf(T value, int count) {
    char buffer[64];
    const T size = std::abs(value);
    const auto [end, error] =
        count == SHORTEST ? std::to_chars(buffer, std::end(buffer), size, std::chars_format::scientific)
                          : std::to_chars(buffer, std::end(buffer), size, std::chars_format::scientific, count - 1);
    const std::string_view text(buffer, end);
    const std::size_t e = text.find('e');

    Digits result;
    for (const char c : text.substr(0, e)) {
        if (c != '.') result.digits += c;
    }
    // Trailing zeros go but one digit stays, so that zero is exactly "0", as IsZero expects. For
    // zeros alone npos + 1 wraps to 0.
    result.digits.resize(std::max<std::size_t>(result.digits.find_last_not_of('0') + 1, 1), '0');
    const char* exponent = buffer + e + 1;
    // to_chars writes a plus sign before the exponent, which from_chars would refuse.
    std::from_chars(*exponent == '+' ? exponent + 1 : exponent, end, result.exponent);
    result.isNegative = std::signbit(value) && !result.IsZero();
    return result;
}

// Rounds halves away from zero, judging by the decimal digits: 2.675 to two decimals gives 2.68,
// although the double lies slightly below 2.675.
void RoundTo(Digits& number, int decimals) {
    const int kept = number.exponent + 1 + decimals;
    if (kept >= static_cast<int>(number.digits.size())) return;
    // With kept at 0 the first digit still decides: 0.05 to one decimal becomes 0.1. Below 0 the
    // number is too small to round up.
    const bool isUp = kept >= 0 && number.digits[static_cast<std::size_t>(kept)] >= '5';
    number.digits.resize(static_cast<std::size_t>(std::max(kept, 0)));
    if (isUp) {
        std::size_t i = number.digits.size();
        while (i > 0 && number.digits[i - 1] == '9') number.digits[--i] = '0';
        if (i > 0) {
            ++number.digits[i - 1];
        } else {
            // All kept digits were nines, or none were kept: 9.996 to two decimals goes from "999"
            // to "000" to "1000", with exponent 1.
            number.digits.insert(number.digits.begin(), '1');
            ++number.exponent;
        }
    }
    // Also drops the sign, so that -0.004 to two decimals reads 0.00.
    if (number.digits.find_first_not_of('0') == std::string::npos) number = {false, "0", 0};
}

// Expects a number already rounded to the decimals, as further digits are simply not written.
// Places without a stored digit become zeros.
std::string Plain(const Digits& number, int decimals, std::string_view point, std::string_view group) {
    const auto digit = [&](int place) {  // 0 is the ones, 1 the tens, -1 the tenths
        const int at = number.exponent - place;
        return at >= 0 && at < static_cast<int>(number.digits.size()) ? number.digits[static_cast<std::size_t>(at)]
                                                                      : '0';
    };
    std::string text = number.isNegative ? "-" : "";
    for (int place = std::max(number.exponent, 0); place >= 0; --place) {
        text += digit(place);
        if (place > 0 && place % 3 == 0) text += group;
    }
    if (decimals > 0) text += point;
    for (int place = 1; place <= decimals; ++place) text += digit(-place);
    return text;
}

/// The symbol of a value that has no digits.
template <class T>
const char* Symbol(T value) {
    if (std::isnan(value)) return "NaN";
    if (std::isinf(value)) return value > 0 ? "Infinity" : "-Infinity";
    return nullptr;
}

template <class T>
std::string General(T value, int count) {
    if (const char* symbol = Symbol(value)) return symbol;
    const Digits number = DigitsOf(value, count);
    const int size = static_cast<int>(number.digits.size());
    // From here on the exponent form takes over: 0.0001 stays plain, 0.00001 becomes 1E-05, and a
    // double of 1e15 becomes 1E+15.
    if (number.exponent >= -4 && number.exponent < USUAL_DIGITS<T>) {
        return Plain(number, std::max(size - 1 - number.exponent, 0), ".", "");
    }
    return fmt::format("{}{}{}{}E{}{:02}", number.isNegative ? "-" : "", number.digits[0], size > 1 ? "." : "",
                       std::string_view(number.digits).substr(1), number.exponent < 0 ? '-' : '+',
                       std::abs(number.exponent));
}

template <class T>
std::string WithDecimals(T value, int decimals, std::string_view point, std::string_view group) {
    if (const char* symbol = Symbol(value)) return symbol;
    // Digits beyond the usual count are lost before rounding: the float 16777216 comes out as
    // 16777220.
    Digits number = DigitsOf(value, USUAL_DIGITS<T>);
    RoundTo(number, std::max(decimals, 0));
    return Plain(number, decimals, point, group);
}

template <class T>
std::optional<T> Whole(std::string_view text) {
    text = Text::Trim(text);
    if (text.starts_with('+')) {
        text.remove_prefix(1);
        // Without this, "+-5" would pass as -5, since from_chars takes a minus itself.
        if (text.starts_with('-')) return {};
    }
    // An unsigned type knows no sign, but minus nothing is nothing.
    if (std::is_unsigned_v<T> && text.starts_with('-') && text.find_first_not_of('0', 1) == std::string_view::npos) {
        text.remove_prefix(1);
    }
    T value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    return error == std::errc() && end == text.data() + text.size() ? std::optional(value) : std::nullopt;
}

/// Whether a number that its type cannot hold is too large, not too small. The text holds digits, a point, an exponent.
bool IsHuge(std::string_view text) {
    const std::size_t e = std::min(text.find('e'), text.size());
    const std::size_t point = std::min(text.find('.'), e);
    const std::size_t first = text.find_first_of("123456789");
    if (first >= e) return false;
    long long exponent = 0;
    if (e < text.size()) {
        const std::string_view written = text.substr(e + 1);
        const auto [end, error] = std::from_chars(written.data(), written.data() + written.size(), exponent);
        if (error != std::errc()) return !written.starts_with('-');
    }
    // Compares the exponent with the place of the first nonzero digit: 0.001e400 is huge as 400 >
    // 4 - 1, 1000e-400 is not as -400 < 0 - 4.
    return exponent > static_cast<long long>(first) - static_cast<long long>(point);
}

template <class T>
std::optional<T> Decimal(std::string_view text) {
    text = Text::Trim(text);
    const bool isNegative = text.starts_with('-');
    if (isNegative || text.starts_with('+')) text.remove_prefix(1);
    const T sign = isNegative ? -1 : 1;
    if (text == "Infinity") return sign * std::numeric_limits<T>::max();

    std::string plain;  // what from_chars reads: no groups, no "+"
    std::size_t at = 0;
    const auto takeDigits = [&](bool hasGroups) {
        const std::size_t start = plain.size();
        for (; at < text.size(); ++at) {
            if (text[at] >= '0' && text[at] <= '9') {
                // Commas are skipped wherever they follow a digit, without checking groups of
                // three: "1,2,3" reads as 123.
                plain += text[at];
            } else if (!hasGroups || text[at] != ',' || plain.size() == start) {
                break;
            }
        }
        return plain.size() > start;
    };
    bool hasDigits = takeDigits(true);
    if (at < text.size() && text[at] == '.') {
        ++at;
        if (!hasDigits) plain += '0';
        plain += '.';
        // The call must come first, or a digit before the point would leave the decimals unread.
        hasDigits = takeDigits(false) || hasDigits;
    }
    if (!hasDigits) return {};
    if (at < text.size() && (text[at] == 'e' || text[at] == 'E')) {
        ++at;
        plain += 'e';
        if (at < text.size() && (text[at] == '+' || text[at] == '-')) {
            if (text[at] == '-') plain += '-';
            ++at;
        }
        // from_chars would read "1e" as 1 and stop early, and its end is not checked below.
        if (!takeDigits(false)) return {};
    }
    if (at != text.size()) return {};

    T value = 0;
    const auto [end, error] = std::from_chars(plain.data(), plain.data() + plain.size(), value);
    if (error == std::errc::result_out_of_range || std::isinf(value)) {
        // from_chars leaves the value untouched when out of range, so the text has to tell which
        // way: 1e400 gives the largest double, 1e-400 gives zero.
        value = IsHuge(plain) ? std::numeric_limits<T>::max() : 0;
    } else if (error != std::errc()) {
        return {};
    }
    return sign * value;
}

// Concerns Current and Use alone; the formatting methods read the separators and forms of their
// own object.
PerRun<DisplayLocale> current;
}  // namespace

std::string NumberText::Of(double value) { return General(value, USUAL_DIGITS<double>); }
std::string NumberText::Of(float value) { return General(value, USUAL_DIGITS<float>); }
// Where Of gives 0.3 for 0.1 + 0.2, this gives 0.30000000000000004.
std::string NumberText::RoundTrip(double value) { return General(value, SHORTEST); }
std::string NumberText::RoundTrip(float value) { return General(value, SHORTEST); }
std::string NumberText::Fixed(double value, int decimals) { return WithDecimals(value, decimals, ".", ""); }
std::string NumberText::Fixed(float value, int decimals) { return WithDecimals(value, decimals, ".", ""); }

std::optional<int> NumberText::ToInt(std::string_view text) { return Whole<int>(text); }
std::optional<long long> NumberText::ToLong(std::string_view text) { return Whole<long long>(text); }
std::optional<unsigned long long> NumberText::ToULong(std::string_view text) { return Whole<unsigned long long>(text); }
std::optional<double> NumberText::ToDouble(std::string_view text) { return Decimal<double>(text); }
std::optional<float> NumberText::ToFloat(std::string_view text) { return Decimal<float>(text); }

const DisplayLocale& DisplayLocale::Current() { return current; }
void DisplayLocale::Use(DisplayLocale locale) { current = std::move(locale); }

std::string DisplayLocale::Number(double value, int decimals) const {
    return WithDecimals(value, decimals, decimalSeparator, groupSeparator);
}
std::string DisplayLocale::Number(float value, int decimals) const {
    return WithDecimals(value, decimals, decimalSeparator, groupSeparator);
}

// The number comes as finished text; nothing is multiplied by 100 here.
std::string DisplayLocale::Percent(std::string_view number) const { return FillIn(percentForm, "{X}", number); }
std::string DisplayLocale::Price(double amount, std::string_view currencySign) const {
    // The sign goes in before the amount, which has two decimals whatever the currency.
    return FillIn(FillIn(priceForm, "{Y}", currencySign), "{X}", Number(amount, 2));
}
