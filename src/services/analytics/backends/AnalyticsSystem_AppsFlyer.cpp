/*
 * Counts down a wait for conversion data in OnUpdate and completes start-up when the data or the
 * end of the time comes first.
 */
#include "services/analytics/backends/AnalyticsSystem_AppsFlyer.h"

#include "online/TruskBuildInfo.h"
#include "platform/frame/Clock.h"
#include "platform/object/Registration.h"

namespace TovixEngine::Analytics {

REGISTER(AnalyticsSystem_AppsFlyer)

std::string AnalyticsSystem_AppsFlyer::_pAndroidBundleId() { return TruskBuildInfo::_pBundleId(); }

void AnalyticsSystem_AppsFlyer::OnUpdate() {
    AnalyticsSystemBase::OnUpdate();
    if (!_isInitWaitingForConversionData) return;
    _initWaitForConversionDataTimer -= Clock::Delta();
    if (_initWaitForConversionDataTimer > 0 && !_hasConversionData) return;
    // Cleared before the callback runs, so the next frame returns early.
    _isInitWaitingForConversionData = false;
    _onInitComplete.CallOnce();
}

}  // namespace TovixEngine::Analytics
