/*
 * Registers the Amplitude backend; its overrides and settings are inline.
 */
#include "services/analytics/backends/AnalyticsSystem_Amplitude.h"

#include "platform/object/Registration.h"

namespace TovixEngine::Analytics {

REGISTER(AnalyticsSystem_Amplitude)

}  // namespace TovixEngine::Analytics
