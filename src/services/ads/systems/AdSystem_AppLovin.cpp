/*
 * Registers the adapter and looks up its advert unit ids.
 */
#include "services/ads/systems/AdSystem_AppLovin.h"

#include "platform/object/Registration.h"

namespace TovixEngine::Ads {

REGISTER(AdSystem_AppLovin)

std::optional<std::string> AdSystem_AppLovin::FindAdUnitId(EAdType adType) const {
    for (const AdUnit& unit : _adUnits) {
        // Units of other platforms are passed over; the first match wins.
        if (unit._platform == ETargetPlatform::ANDROID && unit._adType == adType) return unit._adUnitId;
    }
    return std::nullopt;
}

}  // namespace TovixEngine::Ads
