/*
 * Holds a controller each for interstitials, banners and rewarded videos, and connects it both
 * ways. Calls come in through the prepare and show methods, pass the controller's state checks and
 * leave through the hooks. The network's answers come back through the notices, which move the
 * state and run the waiting callbacks. Hooks have to be set before the first call, because a
 * controller without them takes an advert to be ready and shown at once.
 */
#pragma once

#include <functional>
#include <map>
#include <utility>

#include "platform/object/Component.h"
#include "services/ads/controllers/AdsInterstitialAdController.h"
#include "services/ads/controllers/BannerAdController.h"
#include "services/ads/controllers/RewardVideoAdController.h"

namespace TovixEngine::Ads {

/// One controller for each type of advert. An adapter gives them its network's operations as hooks, and passes on the
/// network's reports as notices.
class AdSystemBase : public Component {
public:
    EAdState GetAdState(EAdType adType);
    // No callbacks are passed on, so the outcome has to be read from GetAdState.
    bool PrepareAd(EAdType adType, const Placement& placementID);
    bool PrepareInterstitial(const Placement& placementID) { return PrepareAd(EAdType::INTERSTITIAL, placementID); }
    bool PrepareBanner(const Placement& placementID) { return PrepareAd(EAdType::BANNER, placementID); }
    bool PrepareRewardVideo(const Placement& placementID) { return PrepareAd(EAdType::REWARD_VIDEO, placementID); }
    bool ShowInterstitial(const Placement& placementID, Callback<> onShown, Callback<> onClick, Callback<> onContinue);
    bool ShowBanner(const Placement& placementID, Callback<> onShown, Callback<> onClick);
    bool HideBanner() { return _bannerAdController.HideBanner(); }
    bool ShowRewardVideo(const Placement& placementID, Callback<> onShown, Callback<> onClick, Callback<> onContinue,
                         Callback<> onComplete);

    // Notices
    void OnInterstitialAdReady() { _interstitialAdController.OnReady(); }
    // The show hook alone leaves the state at SHOW_REQUESTED; this report is what moves it to
    // SHOWING.
    void OnInterstitialAdShown() { _interstitialAdController.OnShown(); }
    void OnInterstitialAdClicked() { _interstitialAdController.OnClicked(); }
    // Needed after each show: until a close or an error arrives, the state stays at SHOWING and
    // PrepareAd refuses.
    void OnInterstitialAdClosed() { _interstitialAdController.OnClosed(); }
    void OnInterstitialAdError() { _interstitialAdController.OnError(); }
    void OnBannerAdReady() { _bannerAdController.OnReady(); }
    // A banner has no close notice: HideBanner or an error ends the showing.
    void OnBannerAdShown() { _bannerAdController.OnShown(); }
    void OnBannerAdClicked() { _bannerAdController.OnClicked(); }
    void OnBannerAdError() { _bannerAdController.OnError(); }
    void OnRewardVideoAdReady() { _rewardVideoAdController.OnReady(); }
    void OnRewardVideoAdShown() { _rewardVideoAdController.OnShown(); }
    void OnRewardVideoAdClicked() { _rewardVideoAdController.OnClicked(); }
    void OnRewardVideoAdClosed() { _rewardVideoAdController.OnClosed(); }
    void OnRewardVideoAdError() { _rewardVideoAdController.OnError(); }
    // After a close it reaches the callbacks that OnClosed set aside, until the next show clears
    // them.
    void OnRewardVideoAdCompleted() { _rewardVideoAdController.OnCompleted(); }

protected:
    using ReadyHook = AdControllerBase::ReadyHook;
    using PlacementHook = AdControllerBase::PlacementHook;

    // Hooks
    void _pInterstitialAdReady(ReadyHook hook) { _interstitialAdController._pAdReady = std::move(hook); }
    // Has to lead to a ready or error notice, or the type stays in PREPARING and later shows only
    // join the wait.
    void _pPrepareInterstitialAd(PlacementHook hook) { _interstitialAdController._pPrepareAd = std::move(hook); }
    // The hook may report inside the call, because the callbacks are registered before it runs.
    void _pShowInterstitialAd(PlacementHook hook) { _interstitialAdController._pShowAd = std::move(hook); }
    void _pBannerAdReady(ReadyHook hook) { _bannerAdController._pAdReady = std::move(hook); }
    void _pPrepareBannerAd(PlacementHook hook) { _bannerAdController._pPrepareAd = std::move(hook); }
    void _pShowBannerAd(PlacementHook hook) { _bannerAdController._pShowAd = std::move(hook); }
    void _pHideBannerAd(std::function<void()> hook) { _bannerAdController._pHideBanner = std::move(hook); }
    void _pRewardVideoAdReady(ReadyHook hook) { _rewardVideoAdController._pAdReady = std::move(hook); }
    void _pPrepareRewardVideoAd(PlacementHook hook) { _rewardVideoAdController._pPrepareAd = std::move(hook); }
    void _pShowRewardVideoAd(PlacementHook hook) { _rewardVideoAdController._pShowAd = std::move(hook); }

private:
    InterstitialAdController _interstitialAdController;
    BannerAdController _bannerAdController;
    RewardVideoAdController _rewardVideoAdController;
    // Holds plain pointers into this object, so a copy would point at the wrong controllers. The
    // controllers' deleted copy constructor rules that out.
    const std::map<EAdType, AdControllerBase*> _adControllers{{EAdType::INTERSTITIAL, &_interstitialAdController},
                                                              {EAdType::BANNER, &_bannerAdController},
                                                              {EAdType::REWARD_VIDEO, &_rewardVideoAdController}};

    FIELDS(Component)
};

}  // namespace TovixEngine::Ads
