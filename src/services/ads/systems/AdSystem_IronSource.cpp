/*
 * Drives the platform's mediation service for three advert types. OnCreate gives the adapter base
 * the functions that prepare, show and query adverts; between OnEnable and OnDisable the service's
 * events come back as notices to the base. Initialise settles age and consent before it starts the
 * service, as the key depends on the age. The state of reward videos is answered from a cache that
 * availability, close and error events renew, while the other types ask the base each time.
 */
#include "services/ads/systems/AdSystem_IronSource.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <map>

#include "platform/base/Log.h"
#include "platform/object/Registration.h"
#include "platform/services/AdvertMediation.h"
#include "services/ads/AdFacade.h"

namespace TovixEngine::Ads {

REGISTER(AdSystem_IronSource)

namespace {
const std::map<EAdType, AdvertUnit> _sAdUnitsDict{{EAdType::INTERSTITIAL, AdvertUnit::INTERSTITIAL},
                                                  {EAdType::BANNER, AdvertUnit::BANNER},
                                                  {EAdType::REWARD_VIDEO, AdvertUnit::REWARDED_VIDEO}};
// The order must follow EBannerSize, whose value is used as the index: LARGE is 1 and picks the
// second entry.
constexpr std::array _sBannerSizes{AdvertBannerSize::BANNER, AdvertBannerSize::LARGE, AdvertBannerSize::RECTANGLE,
                                   AdvertBannerSize::SMART};
const std::map<AdSystem_IronSource::EBannerPosition, AdvertBannerPosition> _sBannerPositions{
    {AdSystem_IronSource::EBannerPosition::TOP, AdvertBannerPosition::TOP},
    {AdSystem_IronSource::EBannerPosition::BOTTOM, AdvertBannerPosition::BOTTOM}};

AdvertMediation& Mediation() { return AdvertMediation::Current(); }
}  // namespace

void AdSystem_IronSource::OnCreate() {
    AdSystemAdapter::OnCreate();
    _pInterstitialAdReady([] { return Mediation().isInterstitialReady(); });
    _pPrepareInterstitialAd([](const Placement&) { Mediation().loadInterstitial(); });
    _pShowInterstitialAd([](const Placement& placementID) { Mediation().showInterstitial(placementID); });
    _pPrepareBannerAd([this](const Placement&) {
        // Size and position are read at each load, not fixed at creation. Both lookups throw for a
        // value without an entry, such as a position of 0.
        Mediation().loadBanner(_sBannerSizes.at(static_cast<int>(_bannerSize)), _sBannerPositions.at(_bannerPos));
    });
    _pShowBannerAd([](const Placement&) { Mediation().displayBanner(); });
    _pHideBannerAd([] { Mediation().hideBanner(); });
    _pRewardVideoAdReady([] { return Mediation().isRewardedVideoAvailable(); });
    // No prepare function is set for reward videos here: their readiness is learnt from the
    // availability event.
    _pShowRewardVideoAd([](const Placement& placementID) { Mediation().showRewardedVideo(placementID); });
}

// One table serves both adding and removing, so the two cannot drift apart. The template can be
// defined in this file because its calls are here too.
template <class Function>
void AdSystem_IronSource::ForEachHandler(Function function) {
    AdvertMediation& service = Mediation();
    function(service.onInterstitialAdReadyEvent, [this] { OnInterstitialAdReady(); });
    function(service.onInterstitialAdLoadFailedEvent, [this](const std::string&) { OnInterstitialAdError(); });
    function(service.onInterstitialAdShowFailedEvent, [this](const std::string&) { OnInterstitialAdError(); });
    function(service.onInterstitialAdClickedEvent, [this] { OnInterstitialAdClicked(); });
    function(service.onInterstitialAdOpenedEvent, [this] { OnInterstitialAdShown(); });
    function(service.onInterstitialAdClosedEvent, [this] { OnInterstitialAdClosed(); });

    function(service.onBannerAdLoadedEvent, [this] { OnBannerAdReady(); });
    function(service.onBannerAdLoadFailedEvent, [this](const std::string&) { OnBannerAdError(); });
    function(service.onBannerAdClickedEvent, [this] { OnBannerAdClicked(); });

    function(service.onRewardedVideoAdOpenedEvent, [this] { OnRewardVideoAdShown(); });
    function(service.onRewardedVideoAdClosedEvent, [this] { OnRewardVideoClosed(); });
    function(service.onRewardedVideoAvailabilityChangedEvent,
             [this](bool isAvailable) { OnRewardVideoAvailabilityChanged(isAvailable); });
    function(service.onRewardedVideoAdRewardedEvent, [this](const std::string&) { OnRewardVideoAdCompleted(); });
    function(service.onRewardedVideoAdShowFailedEvent, [this](const std::string&) { OnRewardVideoError(); });
}

void AdSystem_IronSource::OnEnable() {
    AdSystemAdapter::OnEnable();
    ForEachHandler([this](auto& event, auto handler) { event.Add(*this, handler); });
}

void AdSystem_IronSource::OnDisable() {
    AdSystemAdapter::OnDisable();
    // Removal goes by owner, so the handler passed along is not needed.
    ForEachHandler([this](auto& event, auto) { event.RemoveAll(*this); });
}

void AdSystem_IronSource::OnAppPause(bool isPaused) {
    AdSystemAdapter::OnAppPause(isPaused);
    Mediation().onApplicationPause(isPaused);
}

const std::string& AdSystem_IronSource::_pAppKey() const {
    // With _maxChildAge at 12, an age of 12 takes the child key and 13 the ordinary one; the unset
    // age of -1 is below 12 and takes the child key.
    return _isEnableChildAppKeys && _userAge <= _maxChildAge ? _appKeyAndroid_Child : _appKeyAndroid;
}

bool AdSystem_IronSource::Initialise(Callback<> onComplete) {
    Mediation().setAdaptersDebug(false);
    if (AdFacade::_pHasUserAge()) _userAge = AdFacade::_pUserAge();
    // Consent is passed on before init; without an answer, the service is told nothing here.
    if (AdFacade::_pHasPersonalizedAdConsentAnswer()) SetPersonalizedAdConsent(AdFacade::_pHasPersonalizedAdConsent());

    const std::string appKey = _pAppKey();
    // The service is started once for each listed type, with the same key. A type that it does not
    // know is logged and skipped, and the others still start.
    for (const EAdType adType : _adTypes) {
        if (const auto unit = _sAdUnitsDict.find(adType); unit != _sAdUnitsDict.end()) {
            Mediation().init(appKey, {unit->second});
        } else {
            Log::Error(fmt::format("{}Unexpected ad type: {}", LOG_TAG, EnumText(adType)));
        }
    }
    // Runs before Initialise returns and without waiting for any event of the service, so callers
    // must be ready for it that early.
    onComplete();
    return true;
}

void AdSystem_IronSource::SetPersonalizedAdConsent(bool hasConsent) { Mediation().setConsent(hasConsent); }

bool AdSystem_IronSource::SupportsAdType(EAdType adType) const {
    return _sAdUnitsDict.contains(adType) && std::ranges::find(_adTypes, adType) != _adTypes.end();
}

EAdState AdSystem_IronSource::GetAdState(EAdType adType, const Placement&) {
    if (adType != EAdType::REWARD_VIDEO) return AdSystemBase::GetAdState(adType);
    // The first question fills the cache; after that the stored state is returned until an event
    // renews it.
    if (!_rvAdStateCached) RefreshRewardVideoState();
    return *_rvAdStateCached;
}

void AdSystem_IronSource::RefreshRewardVideoState() {
    _rvAdStateCached = AdSystemBase::GetAdState(EAdType::REWARD_VIDEO);
}

void AdSystem_IronSource::OnRewardVideoAvailabilityChanged(bool isAvailable) {
    // Renewed before the notice, so that code set off by it reads the new state. A change to
    // unavailable renews the cache but sends no notice.
    RefreshRewardVideoState();
    if (isAvailable) OnRewardVideoAdReady();
}

// The next video may have become available while this one was on screen, and then no further change is reported: so
// both ends of a video refresh the state.
void AdSystem_IronSource::OnRewardVideoClosed() {
    // The base handles the end first, so that the cache takes the state it leaves behind.
    OnRewardVideoAdClosed();
    RefreshRewardVideoState();
}

void AdSystem_IronSource::OnRewardVideoError() {
    OnRewardVideoAdError();
    RefreshRewardVideoState();
}

}  // namespace TovixEngine::Ads
