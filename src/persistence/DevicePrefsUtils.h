#pragma once

#include <string_view>

#include "platform/io/DateTime.h"

namespace TovixEngine {

/// Preferences of the kinds that the store itself does not know: a bool is 0 or 1, the others are texts.
class DevicePrefsUtils {
public:
    static bool GetBool(std::string_view saveKey, bool defaultValue);
    static long long GetLong(std::string_view saveKey, long long defaultValue);
    /// Kept to 15 significant digits.
    static double GetDouble(std::string_view saveKey, double defaultValue);
    static DateTime GetDateTime(std::string_view key, DateTime defaultValue);

    static void SetBool(std::string_view saveKey, bool value);
    static void SetLong(std::string_view saveKey, long long value);
    static void SetDouble(std::string_view saveKey, double value);
    static void SetDateTime(std::string_view key, DateTime value);
    /// The day alone; it reads back as its midnight.
    static void SetDate(std::string_view key, DateTime value);
};

}  // namespace TovixEngine
