/*
 * Stores keys and logging choices that no method here reads; start-up, events and global data
 * behave as in the base.
 */
#pragma once

#include <map>
#include <string>
#include <string_view>

#include "services/analytics/backends/AnalyticsSystemBase.h"

namespace TovixEngine::Analytics {

/// Not in use: sends nothing.
class AnalyticsSystem_Flurry final : public AnalyticsSystemBase {
public:
    std::string_view _pSystemID() const override { return "Flurry"; }
    EGlobalDataHandling _pGlobalDataHandling() const override { return EGlobalDataHandling::SET_ONE; }
    // Needs no instance and no start-up: it only turns the given data into pairs of texts.
    static std::map<std::string, std::string> CopyEventDataFrom(const EventData& eventData) {
        return eventData.ToTexts();
    }

private:
    std::string _androidApiKey;
    std::string _iOSApiKey;
    bool _crashReporting = false;
    bool _logEnabled = false;
    int _logLevel = 0;

    FIELDS(AnalyticsSystemBase, _androidApiKey, _iOSApiKey, _crashReporting, _logEnabled, _logLevel)
};

}  // namespace TovixEngine::Analytics
