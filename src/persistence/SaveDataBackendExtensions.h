#pragma once

#include <string_view>

#include "persistence/ISaveDataBackend.h"
#include "platform/io/DateTime.h"

namespace TovixEngine {

/// Moments in any backend, as texts to the second.
class SaveDataBackendExtensions {
public:
    static DateTime GetDateTime(const ISaveDataBackend& backend, std::string_view key, DateTime defaultValue);
    static void SetDateTime(ISaveDataBackend& backend, std::string_view key, DateTime value);
    /// The day alone; it reads back as its midnight.
    static void SetDate(ISaveDataBackend& backend, std::string_view key, DateTime value);
};

}  // namespace TovixEngine
