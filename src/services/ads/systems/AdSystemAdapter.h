/*
 * Joins the advert interface to the controllers of AdSystemBase. Prepare, show and hide calls go
 * straight to the base method of the same name, so an adapter only has to set the hooks and pass
 * on notices. What depends on the network, such as starting it and the types it supports, is
 * answered here with a refusal until an adapter overrides it.
 */
#pragma once

#include <optional>
#include <string>

#include "services/ads/systems/AdSystemBase.h"
#include "services/ads/systems/IAdSystem.h"

namespace TovixEngine::Ads {

/// What adapters share: the interface is passed on to the controllers. One that overrides nothing more serves no
/// adverts, and the facade switches it off.
class AdSystemAdapter : public AdSystemBase, public IAdSystem {
public:
    bool _pWantActive() const override { return false; }
    // The callback is dropped without being run, so a caller has to go by the false.
    bool Initialise(Callback<>) override { return false; }
    void SetUserAge(int) override {}
    void SetPersonalizedAdConsent(bool) override {}
    bool SupportsAdType(EAdType) const override { return false; }
    std::optional<std::string> GetAdNetwork(EAdType) const override { return std::nullopt; }

    // The placement is ignored, because the state is kept for each type of advert: two placements
    // of one type share it.
    EAdState GetAdState(EAdType adType, const Placement&) override { return AdSystemBase::GetAdState(adType); }
    // The base class must be named: a bare call would find this override and recurse without end.
    bool PrepareInterstitial(const Placement& id) override { return AdSystemBase::PrepareInterstitial(id); }
    bool PrepareBanner(const Placement& id) override { return AdSystemBase::PrepareBanner(id); }
    bool PrepareRewardVideo(const Placement& id) override { return AdSystemBase::PrepareRewardVideo(id); }
    bool ShowInterstitial(const Placement& id, Callback<> onShown, Callback<> onClick, Callback<> onContinue) override {
        return AdSystemBase::ShowInterstitial(id, onShown, onClick, onContinue);
    }
    bool ShowBanner(const Placement& id, Callback<> onShown, Callback<> onClick) override {
        return AdSystemBase::ShowBanner(id, onShown, onClick);
    }
    bool HideBanner() override { return AdSystemBase::HideBanner(); }
    bool ShowRewardVideo(const Placement& id, Callback<> onShown, Callback<> onClick, Callback<> onContinue,
                         Callback<> onComplete) override {
        return AdSystemBase::ShowRewardVideo(id, onShown, onClick, onContinue, onComplete);
    }
    void OnInterstitialError() override { OnInterstitialAdError(); }
    void OnRewardVideoError() override { OnRewardVideoAdError(); }

    FIELDS(AdSystemBase)
};

}  // namespace TovixEngine::Ads
