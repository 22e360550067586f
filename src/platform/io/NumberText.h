#pragma once

#include <concepts>
#include <optional>
#include <string>
#include <string_view>

/// Numbers as texts that are stored, sent or compared: a point, no groups, whatever the device speaks.
class NumberText {
public:
    /// The usual form, with 15 significant digits (7 for a float): 0.3, 1234.5, 1E+15, 1E-05.
    static std::string Of(double value);
    static std::string Of(float value);
    static std::string Of(std::integral auto value) { return std::to_string(value); }
    /// Reads back as the very same number.
    static std::string RoundTrip(double value);
    static std::string RoundTrip(float value);
    /// Exactly so many decimals. Halves go away from zero, judged by the digits of the usual form: 1.005 is a half.
    static std::string Fixed(double value, int decimals);
    static std::string Fixed(float value, int decimals);

    /// Whole numbers with an optional sign and blanks around; none when anything else is there or it does not fit.
    static std::optional<int> ToInt(std::string_view text);
    static std::optional<long long> ToLong(std::string_view text);
    static std::optional<unsigned long long> ToULong(std::string_view text);
    /// Also decimals, an exponent, and "," between the whole digits. A number beyond the range reads as the largest.
    static std::optional<double> ToDouble(std::string_view text);
    static std::optional<float> ToFloat(std::string_view text);
};

/// How numbers look that a player reads. Neutral until the game sets another one; ends with the run.
class DisplayLocale {
public:
    std::string decimalSeparator = ".";
    std::string groupSeparator = ",";
    /// "{X}" is the number, "{Y}" the currency's sign.
    std::string percentForm = "{X}%", priceForm = "{Y}{X}";

    static const DisplayLocale& Current();
    static void Use(DisplayLocale locale);

    /// Groups of three and exactly so many decimals: 1,234.50. Halves go away from zero.
    std::string Number(double value, int decimals = 0) const;
    std::string Number(float value, int decimals = 0) const;
    /// "5%", of a number that is ready to be read.
    std::string Percent(std::string_view number) const;
    /// "€4.99"
    std::string Price(double amount, std::string_view currencySign) const;
};
