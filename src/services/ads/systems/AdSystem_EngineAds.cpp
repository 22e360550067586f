/*
 * Registers the adapter and ends each show request at once, without an advert.
 */
#include "services/ads/systems/AdSystem_EngineAds.h"

#include "platform/object/Registration.h"

namespace TovixEngine::Ads {

REGISTER(AdSystem_EngineAds)

bool AdSystem_EngineAds::ShowAd(const Placement&, Callback<>, Callback<> onContinue, Callback<>) {
    onContinue();
    return false;
}

}  // namespace TovixEngine::Ads
