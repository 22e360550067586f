/*
 * Pins down how numbers and text are written, read and encoded, mainly by comparing tables of
 * input with the expected output. Numbers are written in two ways: NumberText gives a form that
 * ignores the player's locale, and DisplayLocale gives a grouped one whose symbols last until the
 * run ends. Reading gives an empty optional for text that is not a number, so values and refusals
 * can stand side by side in one table. The rest covers UTF-16, URL escapes, MD5 and random
 * identifiers.
 */
#include "platform/io/Text.h"

#include <gmock/gmock.h>

#include <cmath>
#include <limits>

#include "platform/base/PerRun.h"
#include "platform/io/NumberText.h"

namespace {
using std::string_view;
constexpr double LARGEST = std::numeric_limits<double>::max();

TEST(NumberTextTest, WritesTheUsualForm) {
    // At most fifteen significant digits: 0.1 + 0.2 is stored as 0.30000000000000004 and comes out
    // as 0.3. Exponents begin below 0.0001 and at 1E+15, which 999999999999999.9 reaches only by
    // being rounded up.
    const std::pair<double, string_view> cases[] = {
        {0, "0"},
        {-0.0, "0"},
        {0.1 + 0.2, "0.3"},
        {1234.5, "1234.5"},
        {0.0001, "0.0001"},
        {0.00001, "1E-05"},
        {123456789012345, "123456789012345"},
        {1e15, "1E+15"},
        {-2.5e-7, "-2.5E-07"},
        {1.23456789012345678e17, "1.23456789012346E+17"},
        {999999999999999.9, "1E+15"},
        {1e100, "1E+100"},
        {NAN, "NaN"},
        {-INFINITY, "-Infinity"},
    };
    for (const auto& [value, text] : cases) EXPECT_EQ(NumberText::Of(value), text);
    EXPECT_EQ(NumberText::Of(0.1f), "0.1");
    // A float gets seven significant digits, so its exponent starts at 1E+07 already.
    EXPECT_EQ(NumberText::Of(1234567.9f), "1234568");
    EXPECT_EQ(NumberText::Of(1e7f), "1E+07");
    // The smallest long long has no literal of its own, because the minus is applied to a number
    // that would not fit; hence the - 1.
    EXPECT_EQ(NumberText::Of(-9'223'372'036'854'775'807LL - 1), "-9223372036854775808");
}

TEST(NumberTextTest, RoundTripFormKeepsEveryBit) {
    for (const double value : {0.1 + 0.2, 1.0 / 3, LARGEST, 5e-324, 123456789012345678.0, -1e15}) {
        EXPECT_EQ(NumberText::ToDouble(NumberText::RoundTrip(value)), value);
    }
    EXPECT_EQ(NumberText::ToFloat(NumberText::RoundTrip(0.1f)), 0.1f);
}

TEST(NumberTextTest, RoundsHalvesAwayFromZero) {
    struct Case {
        double value;
        int decimals;
        string_view text;
    };
    // 1.005 is stored slightly below the half, as 1.00499999999999989, so 1.01 comes out only if
    // the decimal digits are rounded and not the binary value. A result of zero loses its minus,
    // and the carry in 9.995 adds a digit in front.
    for (const Case& c : {Case{2.5, 0, "3"},
                          {-2.5, 0, "-3"},
                          {0.5, 0, "1"},
                          {0.49, 0, "0"},
                          {-0.004, 2, "0.00"},
                          {1.005, 2, "1.01"},
                          {9.995, 2, "10.00"},
                          {0.04, 1, "0.0"},
                          {0.06, 1, "0.1"},
                          {99.5, 0, "100"},
                          {1234567.891, 2, "1234567.89"},
                          {1e16, 1, "10000000000000000.0"}}) {
        EXPECT_EQ(NumberText::Fixed(c.value, c.decimals), c.text) << c.value;
    }
    EXPECT_EQ(NumberText::Fixed(0.35f, 1), "0.4");
}

TEST(NumberTextTest, PlayersReadGroupsAndTheirOwnSymbols) {
    EXPECT_EQ(DisplayLocale::Current().Number(1234567.5), "1,234,568");
    // Rounding comes before grouping: the carry makes the fourth digit that needs a separator.
    EXPECT_EQ(DisplayLocale::Current().Number(-999.995, 2), "-1,000.00");
    EXPECT_EQ(DisplayLocale::Current().Number(123.0), "123");
    // The decimal sign comes first, then the sign between groups.
    DisplayLocale::Use({",", "."});
    EXPECT_EQ(DisplayLocale::Current().Number(1234.5, 1), "1.234,5");
    EXPECT_EQ(NumberText::Of(1234.5), "1234.5");
    // The end of the run brings the default symbols back, so later tests do not inherit these.
    Run::End();
    EXPECT_EQ(DisplayLocale::Current().Number(1234.5, 1), "1,234.5");
}

TEST(NumberTextTest, ReadsNumbersLeniently) {
    // Commas may group digits, but not lead or follow the point. Values out of range are clamped
    // instead of refused: 1.79769313486232E+308 is the largest double rounded up to fifteen
    // digits, so it lies just beyond the range and comes back as LARGEST.
    const std::pair<string_view, std::optional<double>> cases[] = {
        {" 12.5\t", 12.5},
        {"+3", 3},
        {"-1,234,567.5", -1234567.5},
        {"1E+15", 1e15},
        {".5", 0.5},
        {"5.", 5},
        {"1e-5", 1e-5},
        {"1e999", LARGEST},
        {"-1E+99999999999999999999", -LARGEST},
        {"1e-999", 0},
        {"0.0000001e-320", 0},
        {"1.79769313486232E+308", LARGEST},
        {"Infinity", LARGEST},
        {"", {}},
        {" ", {}},
        {"-", {}},
        {".", {}},
        {"1e", {}},
        {"1 2", {}},
        {"1.2,3", {}},
        {",5", {}},
        {"NaN", {}},
        {"0x10", {}},
        {"--5", {}},
        {"5 coins", {}},
    };
    for (const auto& [text, value] : cases) EXPECT_EQ(NumberText::ToDouble(text), value) << text;
    // Here the size comes from the number of digits alone, without an exponent.
    EXPECT_EQ(NumberText::ToDouble(std::string(400, '9')), LARGEST);
    EXPECT_EQ(NumberText::ToDouble("0." + std::string(400, '0') + "1"), 0);
    EXPECT_EQ(NumberText::ToFloat("1e39"), std::numeric_limits<float>::max());
}

TEST(NumberTextTest, ReadsWholeNumbersOnlyWhenTheyFit) {
    EXPECT_EQ(NumberText::ToInt(" +2147483647 "), 2147483647);
    // Whole numbers are not clamped: one past the end gives nothing.
    EXPECT_EQ(NumberText::ToInt("2147483648"), std::nullopt);
    EXPECT_EQ(NumberText::ToLong("-9223372036854775808"), std::numeric_limits<long long>::min());
    EXPECT_EQ(NumberText::ToLong("9223372036854775808"), std::nullopt);
    EXPECT_EQ(NumberText::ToULong("18446744073709551615"), std::numeric_limits<unsigned long long>::max());
    for (const string_view text : {"", "+", "+-5", "5.0", "1,000", "5a"})
        EXPECT_EQ(NumberText::ToLong(text), std::nullopt) << text;
    EXPECT_EQ(NumberText::ToULong("-1"), std::nullopt);
}

TEST(TextTest, TurnsIntoUtf16AndBack) {
    const std::string text = "A\u00e9\u20ac\U0001F370";
    EXPECT_EQ(Text::ToUtf16(text), u"A\u00e9\u20ac\U0001F370");
    EXPECT_EQ(Text::FromUtf16(Text::ToUtf16(text)), text);
    // Cut off, too long, half a pair, beyond the last character, and a byte that never occurs.
    for (const string_view damaged : {"\xE2\x82", "\xC0\xAF", "\xED\xA0\x80", "\xF4\x90\x80\x80", "\xFF"}) {
        // One replacement character stands for each damaged byte, not for each sequence: the two
        // bytes of the first case give two.
        EXPECT_EQ(Text::ToUtf16(damaged), std::u16string(damaged.size(), u'\uFFFD'));
    }
    // 0xD83C is the first half of a pair. Only that half is replaced; the x after it must survive.
    EXPECT_EQ(Text::FromUtf16(std::u16string{0xD83C, u'x'}), "\uFFFDx");
}

TEST(TextTest, EscapesForUrls) {
    EXPECT_EQ(Text::UrlEscape("a b&c=\u00e9/~1+"), "a%20b%26c%3D%C3%A9%2F~1%2B");
    EXPECT_EQ(Text::UrlUnescape(Text::UrlEscape("a b&c=\u00e9/~1+")), "a b&c=\u00e9/~1+");
    // A plus does not turn into a space, and a percent sign without two hex digits after it stays
    // as it is.
    EXPECT_EQ(Text::UrlUnescape("100%+%4"), "100%+%4");
    EXPECT_EQ(Text::UrlUnescape("%zz%2f"), "%zz/");
}

TEST(TextTest, DigestsAsTheStandardSays) {
    EXPECT_EQ(Text::Md5(""), "d41d8cd98f00b204e9800998ecf8427e");
    EXPECT_EQ(Text::Md5("abc"), "900150983cd24fb0d6963f7d28e17f72");
    // Eighty characters are more than one 64-byte block, so the digest has to carry its state from
    // block to block.
    EXPECT_EQ(Text::Md5("12345678901234567890123456789012345678901234567890123456789012345678901234567890"),
              "57edf4a22be3c955ac49da2e2107b67a");
}

TEST(TextTest, GuidsHaveTheUsualShape) {
    const std::string guid = Text::NewGuid();
    EXPECT_THAT(guid, testing::MatchesRegex("[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}"));
    EXPECT_NE(guid, Text::NewGuid());
}
}  // namespace
