#pragma once

#include <string>
#include <string_view>
#include <vector>

/// Permissions and identifiers of a phone. The game needs none of them.
class AndroidUtils {
public:
    static bool IsPermissionGranted(const std::string& permission);
    static void RequestPermissions(const std::vector<std::string>& permissions, int requestId);
    static bool AreNotificationsEnabled();
    /// A digest of the first identifier that the device gives away. The old behaviour tries the system's own one when
    /// the telephone has none, the new one when the telephone may not be asked.
    static std::string GetDeviceUniqueIdentifier_ReadPhoneState(bool oldBehaviour);
    /// Empty for an empty text.
    static std::string GetMd5Hash(std::string_view text);

private:
    static constexpr std::string_view LOG_TAG = "[AndroidUtils] ";

    static std::string ReadNetworkAddress();
};
