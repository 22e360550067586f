#include "persistence/DevicePrefsUtils.h"

#include "platform/io/NumberText.h"
#include "platform/io/Preferences.h"

namespace TovixEngine {

bool DevicePrefsUtils::GetBool(std::string_view saveKey, bool defaultValue) {
    return Preferences::GetInt(saveKey, defaultValue ? 1 : 0) != 0;
}
long long DevicePrefsUtils::GetLong(std::string_view saveKey, long long defaultValue) {
    return NumberText::ToLong(Preferences::GetText(saveKey)).value_or(defaultValue);
}
double DevicePrefsUtils::GetDouble(std::string_view saveKey, double defaultValue) {
    return NumberText::ToDouble(Preferences::GetText(saveKey)).value_or(defaultValue);
}
DateTime DevicePrefsUtils::GetDateTime(std::string_view key, DateTime defaultValue) {
    return DateTime::Parse(Preferences::GetText(key)).value_or(defaultValue);
}

void DevicePrefsUtils::SetBool(std::string_view saveKey, bool value) { Preferences::SetInt(saveKey, value ? 1 : 0); }
void DevicePrefsUtils::SetLong(std::string_view saveKey, long long value) {
    Preferences::SetText(saveKey, NumberText::Of(value));
}
void DevicePrefsUtils::SetDouble(std::string_view saveKey, double value) {
    Preferences::SetText(saveKey, NumberText::Of(value));
}
void DevicePrefsUtils::SetDateTime(std::string_view key, DateTime value) { Preferences::SetText(key, value.ToText()); }
void DevicePrefsUtils::SetDate(std::string_view key, DateTime value) { Preferences::SetText(key, value.ToDateText()); }

}  // namespace TovixEngine
