/*
 * Turns amounts and durations into the labels that players read, and holds a few text and
 * comparison helpers. An amount's label draws on two parallel tables: the largest threshold not
 * above the value is the divisor, and the suffix one place earlier is the unit. Both tables are
 * filled during static initialisation, so static initialisers in other files must not format
 * amounts. Durations are put together from pieces that one helper pads and gives a localised unit.
 */
#include "gamedata/GlobalDefines.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <iterator>

#include "core/helpers/ColourTag.h"
#include "platform/io/NumberText.h"
#include "services/ads/InterstitialAdController.h"
#include "tutorial/FtueController.h"
#include "ui/localisation/LocalisationFacade.h"

namespace GameDefines {

namespace {
constexpr double FIRST_AMOUNT_WITH_SUFFIX = 1e6;

std::string Coloured(const std::string& text, Colour colour) { return ColourTag(colour) + text + "</color>"; }

/// The number with at least so many digits, and its localised unit.
std::string WithUnit(int number, int digits, std::string_view unitKey) {
    const Ref<LocalisationFacade> localisation = LocalisationFacade::Instance();
    // The sign is written apart because a zero-padded width would count it: -5 with two digits
    // gives "-05", not "-5".
    return fmt::format("{}{:0{}}{}", number < 0 ? "-" : "", std::abs(number), digits,
                       localisation ? localisation->GetString(unitKey) : "");
}
}  // namespace

const std::array<std::string, GlobalDefines::POWER_MAX> GlobalDefines::MONEY_SUFFIX = [] {
    std::array<std::string, POWER_MAX> suffixes{"M", "B", "T", "Q"};
    auto next = std::ranges::find(suffixes, "");
    // Four single letters and 4 x 25 pairs fill the 104 places exactly, so next stops at the end
    // of the array.
    for (const char first : std::string_view("ABCD")) {
        for (const char second : std::string_view("ABCDEFGHIJKLMNOPQRSTUVXYZ")) *next++ = {first, second};
    }
    return suffixes;
}();

const std::array<double, GlobalDefines::POWER_MAX> GlobalDefines::_moneyThresholdValues = [] {
    std::array<double, POWER_MAX> thresholds;
    // i = 0 gives 1e3. From i = 102 on, the power (1e309) overflows to infinity, which still
    // leaves the table ascending, as upper_bound needs.
    for (int i = 0; i < POWER_MAX; ++i) thresholds[i] = std::pow(10.0, 3 * (i + 1));
    return thresholds;
}();

std::string GlobalDefines::DoubleToFormattedString(double value, Colour valueColour, bool useShortFormat,
                                                   bool useDecimalUnderThousand, int decimalPlaces) {
    const DisplayLocale& locale = DisplayLocale::Current();
    // Infinity must not get past here: below it would be divided by an infinite threshold.
    // Negative amounts of any size also stay unscaled.
    if (value < FIRST_AMOUNT_WITH_SUFFIX || !std::isfinite(value))
        return locale.Number(value, useDecimalUnderThousand && value < 1000 ? 2 : 0);

    // For 2,500,000 upper_bound stops at 1e9, so reached is 1: the label takes 2.5 and suffix 0,
    // "M".
    const auto reached = std::ranges::upper_bound(_moneyThresholdValues, value) - _moneyThresholdValues.begin() - 1;
    // The first threshold, a thousand, has no suffix.
    return locale.Number(value / _moneyThresholdValues[reached], useShortFormat ? 0 : decimalPlaces) +
           Coloured(MONEY_SUFFIX[reached - 1], valueColour);
}

double GlobalDefines::RoundAsShown(double value) {
    if (value < FIRST_AMOUNT_WITH_SUFFIX || !std::isfinite(value)) return std::round(value);
    // A hundredth of the threshold matches the default two decimals: 1,234,567 is rounded in steps
    // of 10,000 to 1,230,000.
    const double lastFigure = *std::prev(std::ranges::upper_bound(_moneyThresholdValues, value)) / 100;
    return std::round(value / lastFigure) * lastFigure;
}

std::string GlobalDefines::TimeSpanToFormattedString(TimeSpan timeSpan) {
    const auto hours = [&] { return WithUnit(timeSpan.Hours(), 1, LOCALISED_NODE_HR) + " "; };
    const auto minutes = [&](int digits) { return WithUnit(timeSpan.Minutes(), digits, LOCALISED_NODE_MIN_SIN) + " "; };
    // With days the seconds are dropped, and the label ends in the space that minutes() adds.
    if (timeSpan.Days() >= 1) return WithUnit(timeSpan.Days(), 1, LOCALISED_NODE_DAY) + " " + hours() + minutes(2);

    const std::string seconds = WithUnit(timeSpan.Seconds(), 2, LOCALISED_NODE_SEC_SIN);
    if (timeSpan.Hours() >= 1) return hours() + minutes(2) + seconds;
    return timeSpan.Minutes() >= 1 ? minutes(1) + seconds : seconds;
}

std::string GlobalDefines::TimeSpanToFormattedStringStripped(TimeSpan timeSpan) {
    const std::string hours = timeSpan.Hours() >= 1 ? WithUnit(timeSpan.Hours(), 1, LOCALISED_NODE_HR) : "";
    // A span under a minute gives an empty string here.
    if (timeSpan.Minutes() < 1) return hours;
    if (hours.empty()) return WithUnit(timeSpan.Minutes(), 1, LOCALISED_NODE_MIN_SIN);
    return hours + " " + WithUnit(timeSpan.Minutes(), 2, LOCALISED_NODE_MIN_SIN);
}

std::string GlobalDefines::GetAdButtonText() {
    return InterstitialAdController::_pIsAdsRemoved() || FtueController::_pIsFtueModuleActive() ? "Free" : "Watch Ad";
}

std::string GlobalDefines::RemoveSpaces(std::string text) {
    std::erase(text, ' ');
    return text;
}

// The comparison is strict, so a tolerance of 0 rejects even equal values.
bool GlobalDefines::IsApproximately(float a, float b, float tolerance) { return std::abs(a - b) < tolerance; }

bool GlobalDefines::IsApproximately(Vec3 a, Vec3 b, float tolerance) {
    return IsApproximately(a.x, b.x, tolerance) && IsApproximately(a.y, b.y, tolerance) &&
           IsApproximately(a.z, b.z, tolerance);
}

}  // namespace GameDefines
