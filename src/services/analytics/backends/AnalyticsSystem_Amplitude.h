/*
 * Stores two settings and reports how it wants global data, while the calls themselves stay the
 * base's.
 */
#pragma once

#include <string>
#include <string_view>

#include "services/analytics/backends/AnalyticsSystemBase.h"

namespace TovixEngine::Analytics {

/// Not in use: sends nothing.
class AnalyticsSystem_Amplitude final : public AnalyticsSystemBase {
public:
    std::string_view _pSystemID() const override { return "Amplitude"; }
    // SET_ALL only describes the handling; the inherited SetAllGlobalData still drops what it
    // gets.
    EGlobalDataHandling _pGlobalDataHandling() const override { return EGlobalDataHandling::SET_ALL; }

private:
    std::string _apiKey;
    bool _trackSessionEvents = false;

    FIELDS(AnalyticsSystemBase, _apiKey, _trackSessionEvents)
};

}  // namespace TovixEngine::Analytics
