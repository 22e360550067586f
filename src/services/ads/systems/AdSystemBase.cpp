/*
 * Finds the controller for a type of advert and hands it the call. The show methods first put the
 * caller's close and completion callbacks into the controller's lists, then start the show.
 */
#include "services/ads/systems/AdSystemBase.h"

#include "platform/object/Registration.h"

namespace TovixEngine::Ads {

REGISTER(AdSystemBase)

EAdState AdSystemBase::GetAdState(EAdType adType) {
    const auto found = _adControllers.find(adType);
    return found == _adControllers.end() ? EAdState::NOT_READY : found->second->_pState();
}

bool AdSystemBase::PrepareAd(EAdType adType, const Placement& placementID) {
    const auto found = _adControllers.find(adType);
    return found != _adControllers.end() && found->second->PrepareAd(placementID);
}

bool AdSystemBase::ShowInterstitial(const Placement& placementID, Callback<> onShown, Callback<> onClick,
                                    Callback<> onContinue) {
    // onContinue stands in two lists, for the close and for an error. Whichever comes first runs
    // its own list and then clears both, so the caller goes on once.
    _interstitialAdController._pOnNextClosed.Add(onContinue);
    return _interstitialAdController.ShowAd(placementID, onShown, onClick, onContinue);
}

bool AdSystemBase::ShowBanner(const Placement& placementID, Callback<> onShown, Callback<> onClick) {
    return _bannerAdController.ShowAd(placementID, onShown, onClick, {});
}

bool AdSystemBase::ShowRewardVideo(const Placement& placementID, Callback<> onShown, Callback<> onClick,
                                   Callback<> onContinue, Callback<> onComplete) {
    _rewardVideoAdController._pOnNextClosed.Add(onContinue);
    // An error drops this callback without running it; a completion report is what calls it.
    _rewardVideoAdController._pOnNextCompleted.Add(onComplete);
    return _rewardVideoAdController.ShowAd(placementID, onShown, onClick, onContinue);
}

}  // namespace TovixEngine::Ads
