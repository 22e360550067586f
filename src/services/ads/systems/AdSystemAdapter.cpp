/*
 * Registers the adapter, whose methods are defined in its class body.
 */
#include "services/ads/systems/AdSystemAdapter.h"

#include "platform/object/Registration.h"

namespace TovixEngine::Ads {

REGISTER(AdSystemAdapter)

}  // namespace TovixEngine::Ads
