#pragma once

#include <string>
#include <string_view>

#include "platform/base/Enum.h"
#include "platform/object/Callback.h"
#include "services/analytics/EventData.h"

namespace TovixEngine::Analytics {

/// How a backend takes the global parameters: merged into every event, each change by its key, all of them before every
/// event, or by asking the facade itself.
ENUM(EGlobalDataHandling, NONE, SET_ONE, SET_ALL, REQUEST)

/// A component that carries events to one outside service.
class IAnalyticsSystem {
public:
    virtual ~IAnalyticsSystem() = default;
    virtual std::string_view _pSystemID() const = 0;
    virtual EGlobalDataHandling _pGlobalDataHandling() const = 0;
    /// True when it has called onComplete, or will do so once; false when it never will.
    virtual bool Initialise(Callback<> onComplete) = 0;
    /// Without a value, the key was removed.
    virtual void SetGlobalData(const std::string& key, const EventValue& value) = 0;
    virtual void SetAllGlobalData(const EventData& globalData) = 0;
    /// The parameters may be missing. Answers whether the event was processed.
    virtual bool CustomEvent(const std::string& eventId, const EventData* eventData) = 0;
};

}  // namespace TovixEngine::Analytics
