/*
 * Keeps settings for the network and turns its notices into the plain notices of the base classes,
 * dropping the error codes.
 */
#pragma once

#include <string>

#include "services/ads/systems/AdSystemAdapter.h"

namespace TovixEngine::Ads {

/// Holds the settings for a network that is not connected.
class AdSystem_Adincube final : public AdSystemAdapter {
public:
    std::string _pAdSystemId() const override { return "AdinCube"; }

    void CheckAskUserConsent() {}
    // Accepting and declining set the same flag: it records that an answer came, not which one.
    void OnUserConsentAccepted() { _hasAskedUserConsent = true; }
    void OnUserConsentDeclined() { _hasAskedUserConsent = true; }
    void OnUserConsentError(const std::string& /*code*/) {}

    using AdSystemAdapter::OnRewardVideoError;
    // The base must be named, as this overload hides the inherited one without parameters.
    void OnInterstitialAdError(const std::string& /*code*/) { AdSystemBase::OnInterstitialAdError(); }
    void OnBannerAdError(const std::string& /*code*/) { AdSystemBase::OnBannerAdError(); }
    void OnRewardVideoFetchError(const std::string& /*code*/) { OnRewardVideoAdError(); }
    // Without the using-declaration above, this would hide the overload that takes no code.
    void OnRewardVideoError(const std::string& /*code*/) { OnRewardVideoAdError(); }

private:
    std::string _androidAppKey;
    std::string _iosAppKey;
    int _bannerSize = 0;
    int _bannerPos = 0;
    bool _hasAskedUserConsent = false;

    FIELDS(AdSystemAdapter, _androidAppKey, _iosAppKey, _bannerSize, _bannerPos)
};

}  // namespace TovixEngine::Ads
