/*
 * Registers the Firebase backend; its two overrides are inline.
 */
#include "services/analytics/backends/AnalyticsSystem_Firebase.h"

#include "platform/object/Registration.h"

namespace TovixEngine::Analytics {

REGISTER(AnalyticsSystem_Firebase)

}  // namespace TovixEngine::Analytics
