#pragma once

#include <optional>
#include <string>

#include "platform/object/Callback.h"
#include "services/ads/AdTypes.h"

namespace TovixEngine::Ads {

/// The adapter of one advert network.
///
/// onShown runs when the advert is on screen; onContinue when it is over, closed or failed; onComplete when a video has
/// been watched to the end, before or after onContinue.
class IAdSystem {
public:
    virtual ~IAdSystem() = default;

    virtual std::string _pAdSystemId() const = 0;
    /// Whether the facade is to use it at all.
    virtual bool _pWantActive() const = 0;
    /// False when onComplete will never run.
    virtual bool Initialise(Callback<> onComplete) = 0;
    virtual void SetUserAge(int age) = 0;
    virtual void SetPersonalizedAdConsent(bool hasConsent) = 0;
    virtual bool SupportsAdType(EAdType adType) const = 0;
    virtual EAdState GetAdState(EAdType adType, const Placement& placementID) = 0;
    virtual std::optional<std::string> GetAdNetwork(EAdType adType) const = 0;

    virtual bool PrepareInterstitial(const Placement& placementID) = 0;
    virtual bool PrepareBanner(const Placement& placementID) = 0;
    virtual bool PrepareRewardVideo(const Placement& placementID) = 0;
    virtual bool ShowInterstitial(const Placement& placementID, Callback<> onShown, Callback<> onClick,
                                  Callback<> onContinue) = 0;
    virtual bool ShowBanner(const Placement& placementID, Callback<> onShown, Callback<> onClick) = 0;
    virtual bool HideBanner() = 0;
    virtual bool ShowRewardVideo(const Placement& placementID, Callback<> onShown, Callback<> onClick,
                                 Callback<> onContinue, Callback<> onComplete) = 0;
    /// These end the advert in progress: its onContinue runs.
    virtual void OnInterstitialError() = 0;
    virtual void OnRewardVideoError() = 0;
};

}  // namespace TovixEngine::Ads
