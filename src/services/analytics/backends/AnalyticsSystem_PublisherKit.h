#pragma once

#include <string_view>

#include "core/singletons/WithInstance.h"
#include "services/analytics/backends/AnalyticsSystemBase.h"

namespace TovixEngine::Analytics {

/// Not in use: sends nothing.
class AnalyticsSystem_PublisherKit final : public WithInstance<AnalyticsSystem_PublisherKit, AnalyticsSystemBase> {
public:
    std::string_view _pSystemID() const override { return "PublisherKit"; }
    EGlobalDataHandling _pGlobalDataHandling() const override { return EGlobalDataHandling::REQUEST; }

    /// A global parameter replaces one of the same name, with a warning.
    static void AddGlobalDataToDict(EventData& dict);
    void LevelComplete(const EventData& /*eventParams*/) {}

    void OnCreate() override;

private:
    static constexpr std::string_view LOG_TAG = "[AnalyticsSystem_PublisherKit] ";

    FIELDS(AnalyticsSystemBase)
};

}  // namespace TovixEngine::Analytics
