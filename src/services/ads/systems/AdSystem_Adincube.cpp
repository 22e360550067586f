/*
 * Registers the adapter, whose own methods are in its header.
 */
#include "services/ads/systems/AdSystem_Adincube.h"

#include "platform/object/Registration.h"

namespace TovixEngine::Ads {

REGISTER(AdSystem_Adincube)

}  // namespace TovixEngine::Ads
