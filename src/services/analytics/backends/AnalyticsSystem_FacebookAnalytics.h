#pragma once

#include <string>
#include <string_view>

#include "services/analytics/backends/AnalyticsSystemBase.h"

namespace TovixEngine::Analytics {

/// Sends events through the social network. It waits for the FacebookFacade to initialise that, however long it takes.
class AnalyticsSystem_FacebookAnalytics final : public AnalyticsSystemBase {
public:
    std::string_view _pSystemID() const override { return "Facebook"; }
    bool Initialise(Callback<> onComplete) override;
    bool CustomEvent(const std::string& eventId, const EventData* eventData) override;

private:
    static Routine WaitForNetwork(Callback<> onComplete);

    FIELDS(AnalyticsSystemBase)
};

}  // namespace TovixEngine::Analytics
