/*
 * Answers the advert interface without serving anything: no type is supported and the state stays
 * NOT_READY. Interstitials and reward videos go through ShowAd, which runs onContinue at once so
 * that the game goes on, and returns false. The onShown, onClick and onComplete callbacks are not
 * run.
 */
#pragma once

#include <optional>
#include <string>

#include "platform/object/Component.h"
#include "services/ads/systems/IAdSystem.h"

namespace TovixEngine::Ads {

/// Holds the settings for the engine's own network, which is not connected: every show ends at once, unshown.
class AdSystem_EngineAds final : public Component, public IAdSystem {
public:
    static bool IsAdReady(const Placement&) { return false; }
    // Takes no click callback, so the order differs from the interface's: onContinue comes third.
    static bool ShowAd(const Placement& placementID, Callback<> onShown, Callback<> onContinue, Callback<> onComplete);

    std::string _pAdSystemId() const override { return "EngineAds"; }
    bool _pWantActive() const override { return false; }
    // False tells the caller that the callback will not run.
    bool Initialise(Callback<>) override { return false; }
    void SetUserAge(int) override {}
    void SetPersonalizedAdConsent(bool) override {}
    bool SupportsAdType(EAdType) const override { return false; }
    EAdState GetAdState(EAdType, const Placement&) override { return EAdState::NOT_READY; }
    std::optional<std::string> GetAdNetwork(EAdType) const override { return std::nullopt; }
    // Reports success, but GetAdState still answers NOT_READY afterwards.
    bool PrepareInterstitial(const Placement&) override { return true; }
    bool PrepareBanner(const Placement&) override { return true; }
    bool PrepareRewardVideo(const Placement&) override { return true; }
    bool ShowInterstitial(const Placement& id, Callback<> onShown, Callback<>, Callback<> onContinue) override {
        // An interstitial has no onComplete, so an empty callback fills its place.
        return ShowAd(id, onShown, onContinue, {});
    }
    // No callback runs here, as a banner has no onContinue.
    bool ShowBanner(const Placement&, Callback<>, Callback<>) override { return false; }
    bool HideBanner() override { return false; }
    bool ShowRewardVideo(const Placement& id, Callback<> onShown, Callback<>, Callback<> onContinue,
                         Callback<> onComplete) override {
        return ShowAd(id, onShown, onContinue, onComplete);
    }
    void OnInterstitialError() override {}
    void OnRewardVideoError() override {}

private:
    std::string _androidGameId;
    std::string _iOSGameId;
    bool _testMode = false;

    FIELDS(Component, _androidGameId, _iOSGameId, _testMode)
};

}  // namespace TovixEngine::Ads
