#pragma once

#include <string_view>

#include "platform/base/PerRun.h"
#include "services/analytics/backends/AnalyticsSystemBase.h"

namespace TovixEngine::Analytics {

/// Not in use: sends nothing.
class AnalyticsSystem_PublisherKit final : public AnalyticsSystemBase {
public:
    std::string_view _pSystemID() const override { return "PublisherKit"; }
    EGlobalDataHandling _pGlobalDataHandling() const override { return EGlobalDataHandling::REQUEST; }

    static Ref<AnalyticsSystem_PublisherKit> _pInstance() { return _instance; }
    /// A global parameter replaces one of the same name, with a warning.
    static void AddGlobalDataToDict(EventData& dict);
    void LevelComplete(const EventData& /*eventParams*/) {}

    void OnCreate() override;
    void OnDestroy() override;

private:
    static constexpr std::string_view LOG_TAG = "[AnalyticsSystem_PublisherKit] ";

    static inline PerRun<Ref<AnalyticsSystem_PublisherKit>> _instance;

    FIELDS(AnalyticsSystemBase)
};

}  // namespace TovixEngine::Analytics
