#pragma once

#include <string>
#include <string_view>

#include "platform/object/Component.h"
#include "services/analytics/IAnalyticsSystem.h"

namespace TovixEngine::Analytics {

/// A backend that accepts every call and sends nothing. Those of services that the game does not use stay like this,
/// and only keep their settings.
class AnalyticsSystemBase : public Component, public IAnalyticsSystem {
public:
    EGlobalDataHandling _pGlobalDataHandling() const override { return EGlobalDataHandling::NONE; }
    bool Initialise(Callback<>) override { return false; }
    void SetGlobalData(const std::string&, const EventValue&) override {}
    void SetAllGlobalData(const EventData&) override {}
    bool CustomEvent(const std::string&, const EventData*) override { return false; }

    FIELDS(Component)
};

}  // namespace TovixEngine::Analytics
