/*
 * Checks in which form values reach the device's preferences and how DevicePrefsValue caches one
 * of them. Values are written through the backend or the utilities and then often read straight
 * from Preferences, to pin down the stored text. Backend and utilities must agree on these forms,
 * since each reads what the other wrote. The holder is checked by counting the calls it makes to
 * its getter, setter and default.
 */
#include <cmath>
#include <limits>

#include "StoreTest.h"
#include "persistence/DevicePrefsUtils.h"
#include "persistence/DevicePrefsValue.h"
#include "persistence/SaveDataBackendExtensions.h"
#include "persistence/SaveDataBackend_DevicePrefs.h"

namespace {
using namespace TovixEngine;
using SaveData::SaveDataBackend_DevicePrefs;

class DevicePrefsTest : public StoreTest {
protected:
    SaveDataBackend_DevicePrefs _backend;
};

TEST_F(DevicePrefsTest, StoresEachKindInItsForm) {
    _backend.SetBool("bool", true);
    // A bool is stored as the number 1, and in turn a stored number such as 7 reads as true.
    EXPECT_EQ(_backend.GetInt("bool", 5), 1);
    _backend.SetInt("int", 7);
    EXPECT_TRUE(_backend.GetBool("int", false));
    _backend.SetLong("long", -42);
    EXPECT_EQ(Preferences::GetText("long"), "-42");

    // Fifteen significant digits are kept: 0.1 + 0.2 is slightly more than 0.3 but is stored as
    // "0.3". Very large and very small values take an exponent of at least two digits.
    const std::pair<double, const char*> doubles[] = {
        {0.1 + 0.2, "0.3"},
        {1234.5, "1234.5"},
        {1e15, "1E+15"},
        {0.00001, "1E-05"},
        {1.23456789012345678e17, "1.23456789012346E+17"},
    };
    for (const auto& [value, text] : doubles) {
        _backend.SetDouble("double", value);
        EXPECT_EQ(Preferences::GetText("double"), text);
        // Compared with the stored text rather than the value, because rounding has already
        // dropped digits.
        EXPECT_EQ(_backend.GetDouble("double", 7), std::stod(text));
    }
    const DateTime moment = DateTime::Of(2026, 12, 18, 14, 5, 9, 250);
    SaveDataBackendExtensions::SetDateTime(_backend, "moment", moment);
    EXPECT_EQ(Preferences::GetText("moment"), "12/18/2026 14:05:09");
    // The text ends at whole seconds, so the 250 milliseconds are lost on the way.
    EXPECT_EQ(DevicePrefsUtils::GetDateTime("moment", {}), DateTime::Of(2026, 12, 18, 14, 5, 9));
    DevicePrefsUtils::SetDate("moment", moment);
    EXPECT_EQ(SaveDataBackendExtensions::GetDateTime(_backend, "moment", {}), moment.Date());
}

TEST_F(DevicePrefsTest, ReadsWhatItCannotReadAsTheDefault) {
    const DateTime day = DateTime::Of(2000, 1, 1);
    // Half a number is no number: "12x" gives the default and not 12. Month 13 and day 45 are out
    // of range.
    for (const char* text : {"", "abc", "12x", "13/45/2026", "--5"}) {
        _backend.SetString("K", text);
        EXPECT_EQ(_backend.GetLong("K", 9), 9) << text;
        EXPECT_EQ(_backend.GetDouble("K", 9), 9) << text;
        EXPECT_EQ(SaveDataBackendExtensions::GetDateTime(_backend, "K", day), day) << text;
        EXPECT_EQ(_backend.GetInt("K", 9), 9) << text;
    }
    EXPECT_EQ(_backend.GetLong("missing", 9), 9);
    // Falling back to the default is normal and leaves nothing in the log.
    EXPECT_EQ(_log.Problems(), "");
}

TEST_F(DevicePrefsTest, HolderReadsOnceAndWritesChangesOnly) {
    int reads = 0, writes = 0, defaults = 0;
    const auto get = [&](std::string_view key, int otherwise) { return ++reads, Preferences::GetInt(key, otherwise); };
    const auto set = [&](std::string_view key, int value) { ++writes, Preferences::SetInt(key, value); };
    const auto computed = [&] { return ++defaults, 5; };
    DevicePrefsValue<int> holder("K", get, set, computed);

    // The key is absent, so the getter is not called at all. The default is computed once and kept
    // for the second use: 5 + 5.
    EXPECT_EQ(holder._pValue() + holder._pValue(), 10);
    // Equals the current value, so nothing is written and the key stays absent.
    holder._pValue(5);
    EXPECT_FALSE(Preferences::HasKey("K"));
    holder._pValue(6);
    holder._pValue(6);
    EXPECT_EQ(Preferences::GetInt("K"), 6);
    EXPECT_EQ(std::tuple(reads, writes, defaults), std::tuple(0, 1, 1));

    holder.Delete();
    EXPECT_FALSE(Preferences::HasKey("K"));
    // Changes the store behind the holder's back. The holder sees the 8 only because Delete made
    // it forget its value.
    Preferences::SetInt("K", 8);
    EXPECT_EQ(holder._pValue(), 8);
    // One read after the deletion, no further write, and the default computed a second time.
    EXPECT_EQ(std::tuple(reads, writes, defaults), std::tuple(1, 1, 2));
}

TEST_F(DevicePrefsTest, HolderTakesEveryKindOfValue) {
    // The default may be a function, as here, or a plain value, as for the others.
    DevicePrefsValue<bool> flag("FLAG", DevicePrefsUtils::GetBool, DevicePrefsUtils::SetBool, [] { return true; });
    DevicePrefsValue<std::string> text("TEXT", Preferences::GetText, Preferences::SetText, "en");
    DevicePrefsValue<DateTime> moment("MOMENT", DevicePrefsUtils::GetDateTime, DevicePrefsUtils::SetDateTime,
                                      DateTime());
    // The leading 2.5 is the value to begin with and goes before the default of 1. It is held in
    // memory and not written.
    DevicePrefsValue<float> begun(2.5f, "BEGUN", Preferences::GetFloat, Preferences::SetFloat, 1.0f);
    EXPECT_TRUE(flag._pValue());
    EXPECT_EQ(text._pValue(), "en");
    EXPECT_TRUE(moment._pValue().IsNone());
    EXPECT_EQ(begun._pValue(), 2.5f);
    EXPECT_FALSE(Preferences::HasKey("BEGUN"));
    text._pValue("de");
    EXPECT_EQ(Preferences::GetText("TEXT"), "de");
}
}  // namespace
