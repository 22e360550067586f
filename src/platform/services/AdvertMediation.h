#pragma once

#include <optional>
#include <string>
#include <vector>

#include "platform/base/Enum.h"
#include "platform/object/Event.h"
#include "platform/services/Service.h"

ENUM(AdvertUnit, INTERSTITIAL, BANNER, REWARDED_VIDEO)
ENUM(AdvertBannerSize, BANNER, LARGE, RECTANGLE, SMART)
ENUM(AdvertBannerPosition, TOP, BOTTOM)

/// Fetches adverts from whichever network has one, and shows them. Operations and events have the names under which
/// such services offer them.
///
/// A show ends in its "closed" or its "show failed"; a video that was watched to the end reports "rewarded", usually
/// before the close. Videos are fetched without being asked for.
class AdvertMediation : public Service<AdvertMediation> {
public:
    using Placement = std::optional<std::string>;

    virtual void setAdaptersDebug(bool isOn) = 0;
    virtual void setConsent(bool hasConsent) = 0;
    /// Can be called for one unit after the other.
    virtual void init(const std::string& appKey, const std::vector<AdvertUnit>& units) = 0;
    virtual void onApplicationPause(bool isPaused) = 0;

    virtual bool isInterstitialReady() const = 0;
    virtual void loadInterstitial() = 0;
    virtual void showInterstitial(const Placement& placement = {}) = 0;
    virtual bool isRewardedVideoAvailable() const = 0;
    virtual void showRewardedVideo(const Placement& placement = {}) = 0;
    virtual void loadBanner(AdvertBannerSize size, AdvertBannerPosition position) = 0;
    virtual void displayBanner() = 0;
    virtual void hideBanner() = 0;

    Event<> onInterstitialAdReadyEvent;
    Event<const std::string&> onInterstitialAdLoadFailedEvent, onInterstitialAdShowFailedEvent;
    Event<> onInterstitialAdOpenedEvent, onInterstitialAdShowSucceededEvent, onInterstitialAdClickedEvent,
        onInterstitialAdClosedEvent;

    Event<bool> onRewardedVideoAvailabilityChangedEvent;
    Event<> onRewardedVideoAdOpenedEvent, onRewardedVideoAdStartedEvent, onRewardedVideoAdEndedEvent,
        onRewardedVideoAdClosedEvent;
    /// With the placement, which is empty when none was given.
    Event<const std::string&> onRewardedVideoAdRewardedEvent;
    Event<const std::string&> onRewardedVideoAdShowFailedEvent;

    Event<> onBannerAdLoadedEvent, onBannerAdClickedEvent;
    Event<const std::string&> onBannerAdLoadFailedEvent;

    /// Has no adverts: its pages say where a video would be, so nobody can click on one either. What nobody asks for,
    /// an interstitial, it never has.
    static std::shared_ptr<AdvertMediation> MakeStandIn();
    /// Gives the stand-in interstitials as well, for this run: to see when the game shows them.
    static void LetStandInHaveInterstitials();
};
