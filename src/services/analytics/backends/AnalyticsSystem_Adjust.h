/*
 * Keeps settings for a backend that overrides only its id, so start-up and events take the base's
 * answer of false and the completion callback is never called.
 */
#pragma once

#include <string>
#include <string_view>

#include "platform/base/Enum.h"
#include "services/analytics/backends/AnalyticsSystemBase.h"

namespace TovixEngine::Analytics {

/// Not in use: sends nothing.
class AnalyticsSystem_Adjust final : public AnalyticsSystemBase {
public:
    std::string_view _pSystemID() const override { return "Adjust"; }
    // Drops the token: neither this argument nor the stored ones reach a service.
    void InitAdjust(const std::string& /*adjustAppToken*/) {}

    MEMBER_ENUM(EAdjustEnvironment, SANDBOX, PRODUCTION)

private:
    std::string _appToken_Android;
    std::string _appToken_iOS;
    EAdjustEnvironment _envInternal = EAdjustEnvironment::SANDBOX;
    EAdjustEnvironment _envSubmission = EAdjustEnvironment::PRODUCTION;

    FIELDS(AnalyticsSystemBase, _appToken_Android, _appToken_iOS, _envInternal, _envSubmission)
};

}  // namespace TovixEngine::Analytics
