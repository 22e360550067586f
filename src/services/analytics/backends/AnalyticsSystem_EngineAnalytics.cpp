/*
 * Initialise adds one record, then calls onComplete before it returns, so a caller must be ready
 * for that by then.
 */
#include "services/analytics/backends/AnalyticsSystem_EngineAnalytics.h"

#include "platform/object/Registration.h"
#include "platform/services/EventRecord.h"

namespace TovixEngine::Analytics {

REGISTER(AnalyticsSystem_EngineAnalytics)

bool AnalyticsSystem_EngineAnalytics::Initialise(Callback<> onComplete) {
    EventRecord::Add("platform", "enabled");
    onComplete();
    return true;
}

}  // namespace TovixEngine::Analytics
