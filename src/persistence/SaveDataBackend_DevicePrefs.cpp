#include "persistence/SaveDataBackend_DevicePrefs.h"

#include "persistence/DevicePrefsUtils.h"
#include "platform/io/Preferences.h"

namespace TovixEngine::SaveData {

using Backend = SaveDataBackend_DevicePrefs;

bool Backend::HasKey(std::string_view key) const { return Preferences::HasKey(key); }

bool Backend::GetBool(std::string_view key, bool defaultValue) const {
    return DevicePrefsUtils::GetBool(key, defaultValue);
}
int Backend::GetInt(std::string_view key, int defaultValue) const { return Preferences::GetInt(key, defaultValue); }
long long Backend::GetLong(std::string_view key, long long defaultValue) const {
    return DevicePrefsUtils::GetLong(key, defaultValue);
}
float Backend::GetFloat(std::string_view key, float defaultValue) const {
    return Preferences::GetFloat(key, defaultValue);
}
double Backend::GetDouble(std::string_view key, double defaultValue) const {
    return DevicePrefsUtils::GetDouble(key, defaultValue);
}
std::string Backend::GetString(std::string_view key, std::string_view defaultValue) const {
    return Preferences::GetText(key, defaultValue);
}

void Backend::SetBool(std::string_view key, bool value) { DevicePrefsUtils::SetBool(key, value); }
void Backend::SetInt(std::string_view key, int value) { Preferences::SetInt(key, value); }
void Backend::SetLong(std::string_view key, long long value) { DevicePrefsUtils::SetLong(key, value); }
void Backend::SetFloat(std::string_view key, float value) { Preferences::SetFloat(key, value); }
void Backend::SetDouble(std::string_view key, double value) { DevicePrefsUtils::SetDouble(key, value); }
void Backend::SetString(std::string_view key, std::string_view value) { Preferences::SetText(key, value); }

void Backend::DeleteKey(std::string_view key) { Preferences::DeleteKey(key); }
bool Backend::Save() { return Preferences::Flush(); }

}  // namespace TovixEngine::SaveData
