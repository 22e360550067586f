/*
 * Keeps a key, banner settings and a list of advert units, each tied to a platform and an advert
 * type, which FindAdUnitId searches.
 */
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "platform/base/Colour.h"
#include "services/ads/systems/AdSystemAdapter.h"

namespace TovixEngine::Ads {

ENUM(ETargetPlatform, NULL_, STANDALONE, ANDROID, IOS, WEBPLAYER, WEBGL, WSA, TVOS, SWITCH)

/// Holds the settings for a network that is not connected.
class AdSystem_AppLovin final : public AdSystemAdapter {
public:
    struct AdUnit {
        ETargetPlatform _platform = ETargetPlatform::NULL_;
        EAdType _adType = EAdType::NULL_;
        std::string _adUnitId;
        RECORD(_platform, _adType, _adUnitId)
    };

    std::string _pAdSystemId() const override { return "AppLovin"; }
    // Returns false without running onComplete, so a caller must not wait for it.
    bool Init(Callback<> /*onComplete*/) { return false; }
    // Empty when no Android unit has this type.
    std::optional<std::string> FindAdUnitId(EAdType adType) const;

private:
    std::string _sdkKey;
    std::vector<AdUnit> _adUnits;
    int _bannerPos = 0;
    Colour _bannerColour{};

    FIELDS(AdSystemAdapter, _sdkKey, _adUnits, _bannerPos, _bannerColour)
};

}  // namespace TovixEngine::Ads
