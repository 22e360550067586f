#pragma once

#include <string_view>

#include "services/analytics/backends/AnalyticsSystemBase.h"

namespace TovixEngine::Analytics {

/// Switches the platform's own statistics on. It refuses every event, so do not list it as a main event system.
class AnalyticsSystem_EngineAnalytics final : public AnalyticsSystemBase {
public:
    std::string_view _pSystemID() const override { return "Engine"; }
    bool Initialise(Callback<> onComplete) override;

    FIELDS(AnalyticsSystemBase)
};

}  // namespace TovixEngine::Analytics
