/*
 * Registers the backend that does nothing; it holds no other code.
 */
#include "services/analytics/backends/AnalyticsSystemBase.h"

#include "platform/object/Registration.h"

namespace TovixEngine::Analytics {

REGISTER(AnalyticsSystemBase)

}  // namespace TovixEngine::Analytics
