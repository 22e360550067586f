/*
 * Registers the Flurry backend; its code and settings are inline.
 */
#include "services/analytics/backends/AnalyticsSystem_Flurry.h"

#include "platform/object/Registration.h"

namespace TovixEngine::Analytics {

REGISTER(AnalyticsSystem_Flurry)

}  // namespace TovixEngine::Analytics
