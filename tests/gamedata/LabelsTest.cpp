#include <gtest/gtest.h>

#include <limits>

#include "gamedata/GlobalDefines.h"
#include "platform/frame/App.h"
#include "platform/io/SystemLanguage.h"

namespace {

std::string Suffix(const std::string& letters) { return "<#F3D069FF>" + letters + "</color>"; }

TEST(LabelsTest, AmountsTakeASuffixFromAMillionOn) {
    App app;
    const struct {
        double value;
        std::string expected;
        bool isShort = false;
        bool hasDecimals = false;
        int places = 2;
    } cases[] = {
        {999'999, "999,999"},
        {12.5, "13"},
        {12.5, "12.50", false, true},
        {1000, "1,000", false, true},
        {-5e9, "-5,000,000,000"},
        {1e6, "1.00" + Suffix("M")},
        {1.5e6, "2" + Suffix("M"), true},
        {999'999'999, "1,000.00" + Suffix("M")},
        {1e9, "1.00" + Suffix("B")},
        {1e18, "1.00" + Suffix("AA")},
        {2.5e21, "2.5" + Suffix("AB"), false, false, 1},
        {1e84, "1.00" + Suffix("AX")},
        {std::numeric_limits<double>::max(), "179.77" + Suffix("DV")},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(GlobalDefines::DoubleToFormattedString(c.value, GlobalDefines::NUMBERSUFFIXCOLOR, c.isShort,
                                                         c.hasDecimals, c.places),
                  c.expected);
    }
}

TEST(LabelsTest, DurationsShowTheirLargestUnits) {
    App app;
    UseSystemLanguage(SystemLanguage::English);
    const struct {
        double seconds;
        std::string full;
        std::string stripped;
    } cases[] = {
        {5, "05s", ""},
        {309, "5m 09s", "5m"},
        {7200, "2h 00m 00s", "2h"},
        {7509, "2h 05m 09s", "2h 05m"},
        {86400 + 330, "1d 0h 05m ", "5m"},
        {-3725, "-05s", ""},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(GlobalDefines::TimeSpanToFormattedString(TimeSpan::FromSeconds(c.seconds)), c.full);
        EXPECT_EQ(GlobalDefines::TimeSpanToFormattedStringStripped(TimeSpan::FromSeconds(c.seconds)), c.stripped);
    }
}

}  // namespace
