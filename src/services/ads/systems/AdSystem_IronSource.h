#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "services/ads/systems/AdSystemAdapter.h"

namespace TovixEngine::Ads {

/// Serves all adverts of the game, through the platform's mediation service.
class AdSystem_IronSource final : public AdSystemAdapter {
public:
    MEMBER_ENUM(EBannerSize, BANNER, LARGE, RECTANGLE, SMART)
    MEMBER_ENUM(EBannerPosition, TOP = 1, BOTTOM)

    /// Where children have a key of their own, a player of unknown age counts as one.
    const std::string& _pAppKey() const;

    std::string _pAdSystemId() const override { return "IronSource"; }
    bool _pWantActive() const override { return true; }
    bool Initialise(Callback<> onComplete) override;
    void SetUserAge(int age) override { _userAge = age; }
    void SetPersonalizedAdConsent(bool hasConsent) override;
    bool SupportsAdType(EAdType adType) const override;
    EAdState GetAdState(EAdType adType, const Placement& placementID) override;
    void OnRewardVideoError() override;

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnAppPause(bool isPaused) override;

private:
    static constexpr std::string_view LOG_TAG = "[AdSystem_IronSource] ";

    /// Calls the function with each event of the service and its handler.
    template <class Function>
    void ForEachHandler(Function function);
    void RefreshRewardVideoState();
    void OnRewardVideoAvailabilityChanged(bool isAvailable);
    void OnRewardVideoClosed();

    std::string _appKeyAndroid;
    std::string _appKey_iOS;
    bool _isEnableChildAppKeys = false;
    std::string _appKeyAndroid_Child;
    std::string _appKey_iOS_Child;
    int _maxChildAge = 0;
    std::vector<EAdType> _adTypes;
    EBannerSize _bannerSize = EBannerSize::BANNER;
    EBannerPosition _bannerPos = EBannerPosition::BOTTOM;

    int _userAge = -1;
    /// Buttons ask in every frame, and the service is not to be bothered with that.
    std::optional<EAdState> _rvAdStateCached;

    FIELDS(AdSystemAdapter, _appKeyAndroid, _appKey_iOS, _isEnableChildAppKeys, _appKeyAndroid_Child, _appKey_iOS_Child,
           _maxChildAge, _adTypes, _bannerSize, _bannerPos)
};

}  // namespace TovixEngine::Ads
