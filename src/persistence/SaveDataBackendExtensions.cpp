#include "persistence/SaveDataBackendExtensions.h"

namespace TovixEngine {

DateTime SaveDataBackendExtensions::GetDateTime(const ISaveDataBackend& backend, std::string_view key,
                                                DateTime defaultValue) {
    return DateTime::Parse(backend.GetString(key, "")).value_or(defaultValue);
}

void SaveDataBackendExtensions::SetDateTime(ISaveDataBackend& backend, std::string_view key, DateTime value) {
    backend.SetString(key, value.ToText());
}

void SaveDataBackendExtensions::SetDate(ISaveDataBackend& backend, std::string_view key, DateTime value) {
    backend.SetString(key, value.ToDateText());
}

}  // namespace TovixEngine
