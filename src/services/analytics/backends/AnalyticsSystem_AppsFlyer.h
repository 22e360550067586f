#pragma once

#include <map>
#include <string>
#include <string_view>

#include "services/analytics/backends/AnalyticsSystemBase.h"

namespace TovixEngine::Analytics {

/// Not in use: sends nothing.
class AnalyticsSystem_AppsFlyer final : public AnalyticsSystemBase {
public:
    std::string_view _pSystemID() const override { return "AppsFlyer"; }
    static std::string _pAndroidBundleId();
    static std::map<std::string, std::string> CopyEventDataFrom(const EventData& eventData) {
        return eventData.ToTexts();
    }

    void OnUpdate() override;

    /// The object on which the service looks for TovixAppsFlyerTrackerCallbacks.
    static constexpr std::string_view APPS_FLYER_TRACKER_CALLBACKS_NAME = "AppsFlyerTrackerCallbacks";

private:
    std::string _appsFlyerKey;
    std::string _appleAppId;
    float _initWaitForConversionDataSecs = 0;

    // Start-up could wait to hear which advert brought the player. Nothing begins that wait.
    bool _isInitWaitingForConversionData = false;
    bool _hasConversionData = false;
    Callback<> _onInitComplete;
    float _initWaitForConversionDataTimer = 0;

    FIELDS(AnalyticsSystemBase, _appsFlyerKey, _appleAppId, _initWaitForConversionDataSecs)
};

}  // namespace TovixEngine::Analytics
