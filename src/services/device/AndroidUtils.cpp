/*
 * Asks the phone through the current AndroidBridge and adds the decisions around it: permission
 * checks, logging and the choice of a device identifier. The identifier falls back from telephone
 * to system setting to network address, then is hashed.
 */
#include "services/device/AndroidUtils.h"

#include <fmt/format.h>

#include <fstream>

#include "platform/base/Log.h"
#include "platform/io/Text.h"
#include "services/device/AndroidBridge.h"

bool AndroidUtils::IsPermissionGranted(const std::string& permission) {
    return AndroidBridge::Current().CheckSelfPermission(permission) == AndroidBridge::PERMISSION_GRANTED;
}

void AndroidUtils::RequestPermissions(const std::vector<std::string>& permissions, int requestId) {
    // An empty list makes no request, and the log line below needs a first element.
    if (permissions.empty()) return;
    Log::Info(std::string(LOG_TAG) +
              fmt::format("Calling requestPermissions with {0} perms ({1}, ...), and request ID {2}",
                          permissions.size(), permissions.front(), requestId));
    AndroidBridge::Current().RequestPermissions(permissions, requestId);
}

bool AndroidUtils::AreNotificationsEnabled() { return AndroidBridge::Current().AreNotificationsEnabled(); }

std::string AndroidUtils::GetDeviceUniqueIdentifier_ReadPhoneState(bool oldBehaviour) {
    const std::optional<std::string> telephoneId = AndroidBridge::Current().GetTelephonyDeviceId();
    // No telephone id differs from an empty one: none leads to ANDROID_ID only in the new
    // behaviour, empty only in the old. The other two cases give an empty id and go on to the
    // network address.
    const bool wantsSystemId = oldBehaviour ? telephoneId && telephoneId->empty() : !telephoneId;
    const std::string id =
        wantsSystemId ? AndroidBridge::Current().GetSecureSetting("ANDROID_ID") : telephoneId.value_or("");
    return GetMd5Hash(id.empty() ? ReadNetworkAddress() : id);
}

std::string AndroidUtils::ReadNetworkAddress() {
    std::string address;
    // An unreadable or empty file gives this fixed text, which is then hashed like an address.
    if (!std::getline(std::ifstream("/sys/class/net/wlan0/address"), address))
        return "00000000000000000000000000000000";
    // "a1:b2" becomes "a1b2" before hashing.
    std::erase(address, ':');
    return address;
}

std::string AndroidUtils::GetMd5Hash(std::string_view text) { return text.empty() ? std::string() : Text::Md5(text); }
