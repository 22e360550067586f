/*
 * Reports an id and a way of handling global data, and takes everything else from the base.
 */
#pragma once

#include <string_view>

#include "services/analytics/backends/AnalyticsSystemBase.h"

namespace TovixEngine::Analytics {

/// Not in use: sends nothing.
class AnalyticsSystem_Firebase final : public AnalyticsSystemBase {
public:
    std::string_view _pSystemID() const override { return "Firebase"; }
    // SET_ONE stands although the inherited SetGlobalData ignores each value.
    EGlobalDataHandling _pGlobalDataHandling() const override { return EGlobalDataHandling::SET_ONE; }

    FIELDS(AnalyticsSystemBase)
};

}  // namespace TovixEngine::Analytics
