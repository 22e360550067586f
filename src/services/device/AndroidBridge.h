#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "platform/services/Service.h"

/// The calls into a phone's system that AndroidUtils needs. This class is what a machine without one answers; a build
/// for the phone replaces it.
class AndroidBridge : public Service<AndroidBridge> {
public:
    static constexpr int PERMISSION_GRANTED = 0, PERMISSION_DENIED = -1;

    /// "checkSelfPermission" of android.support.v4.content.ContextCompat, with the current activity.
    virtual int CheckSelfPermission(const std::string& /*permission*/) { return PERMISSION_DENIED; }
    /// The activity's "requestPermissions".
    virtual void RequestPermissions(const std::vector<std::string>& /*permissions*/, int /*requestId*/) {}
    /// "areNotificationsEnabled" of android.support.v4.app.NotificationManagerCompat "from" the activity.
    virtual bool AreNotificationsEnabled() { return false; }
    /// "getDeviceId" of what "getSystemService" answers for "TELEPHONY_SERVICE". None when the call fails.
    virtual std::optional<std::string> GetTelephonyDeviceId() { return {}; }
    /// "getString" of android.provider.Settings$Secure, with the activity's "getContentResolver".
    virtual std::string GetSecureSetting(const std::string& /*name*/) { return {}; }

    static std::shared_ptr<AndroidBridge> MakeStandIn() { return std::make_shared<AndroidBridge>(); }
};
