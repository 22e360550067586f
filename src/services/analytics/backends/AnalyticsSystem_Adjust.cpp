/*
 * Registers the Adjust backend; its few methods are all inline.
 */
#include "services/analytics/backends/AnalyticsSystem_Adjust.h"

#include "platform/object/Registration.h"

namespace TovixEngine::Analytics {

REGISTER(AnalyticsSystem_Adjust)

}  // namespace TovixEngine::Analytics
