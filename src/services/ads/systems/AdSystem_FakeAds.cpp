/*
 * Connects the adapter base to the developers' adverts. OnCreate hands the base one function for
 * each step, such as ready, prepare and show, and each looks up the FakeAds instance when it is
 * called, so that instance must exist by then. FakeAds reports back through callbacks made by
 * Notice, which call the matching notice of the base on this adapter.
 */
#include "services/ads/systems/AdSystem_FakeAds.h"

#include "platform/object/Registration.h"
#include "services/ads/systems/FakeAds.h"

namespace TovixEngine::Ads {

REGISTER(AdSystem_FakeAds)

void AdSystem_FakeAds::OnCreate() {
    AdSystemAdapter::OnCreate();
    _pInterstitialAdReady([] { return FakeAds::_pInstance()->_pInterstitialReady(); });
    _pPrepareInterstitialAd([this](const Placement&) {
        FakeAds::_pInstance()->PrepareInterstitial(Notice(&AdSystemBase::OnInterstitialAdReady));
    });
    _pShowInterstitialAd([this](const Placement&) {
        // The click notice is handed over but not called, as FakeAds ignores clicks on full-screen
        // adverts.
        FakeAds::_pInstance()->ShowInterstitial(Notice(&AdSystemBase::OnInterstitialAdShown),
                                                Notice(&AdSystemBase::OnInterstitialAdClicked),
                                                Notice(&AdSystemBase::OnInterstitialAdClosed));
    });

    _pBannerAdReady([] { return FakeAds::_pInstance()->_pBannerReady(); });
    _pPrepareBannerAd(
        [this](const Placement&) { FakeAds::_pInstance()->PrepareBanner(Notice(&AdSystemBase::OnBannerAdReady)); });
    _pShowBannerAd([this](const Placement&) {
        FakeAds::_pInstance()->ShowBanner(Notice(&AdSystemBase::OnBannerAdShown),
                                          Notice(&AdSystemBase::OnBannerAdClicked));
    });
    _pHideBannerAd([] { FakeAds::_pInstance()->HideBanner(); });

    _pRewardVideoAdReady([] { return FakeAds::_pInstance()->_pRewardVideoReady(); });
    _pPrepareRewardVideoAd([this](const Placement&) {
        FakeAds::_pInstance()->PrepareRewardVideo(Notice(&AdSystemBase::OnRewardVideoAdReady));
    });
    _pShowRewardVideoAd([this](const Placement&) {
        // FakeAds calls closed before completed, so the base hears of the completion after the end
        // of the advert.
        FakeAds::_pInstance()->ShowRewardVideo(
            Notice(&AdSystemBase::OnRewardVideoAdShown), Notice(&AdSystemBase::OnRewardVideoAdClicked),
            Notice(&AdSystemBase::OnRewardVideoAdClosed), Notice(&AdSystemBase::OnRewardVideoAdCompleted));
    });
}

// The member pointer is captured by value, so the callback stays usable after this method returns.
Callback<> AdSystem_FakeAds::Notice(void (AdSystemBase::*notice)()) {
    return Callback<>(*this, [this, notice] { (this->*notice)(); });
}

}  // namespace TovixEngine::Ads
