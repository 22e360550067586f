/*
 * Decides whether an interstitial may show now and keeps the saved counts and the earliest next
 * time behind that decision. CheckShowInterstitial either goes on to ShowInterstitial or lets the
 * caller continue at once. Session starts, finished interstitials and purchases push the earliest
 * time back, and remote config can change the delays and limits. BeginPacing must run before
 * session starts and purchases are noticed.
 */
#include <limits>

#include "online/InternetTime.h"
#include "online/RemoteConfigFacade.h"
#include "platform/io/Json.h"
#include "services/ads/AdFacade.h"
#include "services/lifecycle/SessionFacade.h"
#include "services/purchasing/PurchaseFacade.h"

namespace TovixEngine::Ads {

namespace {
// A negative max means no limit, while 0 blocks from the start. With a max of 3, counts 0 to 2
// pass and 3 is blocked.
bool HasReached(int count, int max) { return max >= 0 && count >= max; }

void CountOneMore(DevicePrefsValue<int>& count) {
    if (count._pValue() < std::numeric_limits<int>::max()) count._pValue(count._pValue() + 1);
}
}  // namespace

bool AdFacade::_pIsMakingPurchase() const {
    const auto purchases = Purchasing::PurchaseFacade::_pInstance();
    return purchases && purchases->_pIsMakingPurchase();
}

// The first match wins, so a purchase under way is reported even while the delay is still running.
AdFacade::EInterstitialBlockedReason AdFacade::_pInterstitialBlockedReason() const {
    using enum EInterstitialBlockedReason;
    if (_isShowingFullScreenAd) return FULL_SCREEN_AD;
    if (_pIsMakingPurchase()) return MAKING_PURCHASE;
    if (HasReached(_interstitialPerDayCount._pValue(), _interstitialParams._perDayMax)) return PER_DAY_COUNT;
    if (HasReached(_interstitialPerSessionCount._pValue(), _interstitialParams._perSessionMax))
        return PER_SESSION_COUNT;
    if (InternetTime::_pFallbackNow() < _nextInterstitialTime._pValue()) return DELAY;
    return NULL_;
}

bool AdFacade::CheckShowInterstitial(const Placement& placementID, Callback<> onShown, Callback<> onContinue) {
    if (!_isInitialized) LogError("CheckShowInterstitial: Not initialized");
    if (!_isInitialized || _pIsInterstitialAdBlocked()) {
        // A refused request still runs onContinue, so a caller that waits for it can move on.
        onContinue();
        return false;
    }
    return ShowInterstitial(placementID, onShown, Callback<>(), onContinue);
}

void AdFacade::DelayNextInterstitial(double seconds) {
    DelayNextInterstitial(InternetTime::_pFallbackNow() + TimeSpan::FromSeconds(seconds));
}

void AdFacade::DelayNextInterstitial(DateTime time) {
    // The time only moves later: with 12:05 stored, a request for 12:03 changes nothing, so a
    // short delay cannot cut a longer one.
    if (time > _nextInterstitialTime._pValue()) _nextInterstitialTime._pValue(time);
}

void AdFacade::BeginPacing() {
    // Catches up on a session that began before the subscription below, whose event would
    // otherwise be missed.
    if (SessionFacade::_pHasAlreadyBegunNewSession()) OnBeginSession();
    SessionFacade::_OnBeginSession->Add<&AdFacade::OnBeginSession>(*this);
    Purchasing::PurchaseFacade::_pOnPurchaseSuccess->Add<&AdFacade::OnPurchaseSuccess>(*this);
}

void AdFacade::OnBeginSession() {
    DelayNextInterstitial(_interstitialParams._delayAfterSessionStart);
    _interstitialPerSessionCount._pValue(0);
    CheckNewDay();
}

void AdFacade::CheckNewDay() {
    const DateTime today = InternetTime::_pFallbackToday();
    // Compares dates, so going from 23:50 to 00:10 counts as a new day. A clock set back gives a
    // negative difference and keeps the count.
    if ((today - _dayStartTime._pValue().Date()).Days() < 1) return;
    _dayStartTime._pValue(today);
    _interstitialPerDayCount._pValue(0);
}

void AdFacade::OnInterstitialOver() {
    DelayNextInterstitial(_interstitialParams._delayAfterPreviousAd);
    CountOneMore(_interstitialPerSessionCount);
    CountOneMore(_interstitialPerDayCount);
}

void AdFacade::OnPurchaseSuccess(const std::string&) {
    DelayNextInterstitial(_interstitialParams._delayAfterMakePurchase);
}

bool AdFacade::ProcessConfigData(const Json& configData) {
    using Config = BaaS::RemoteConfigFacade;
    InterstitialParams& params = _interstitialParams;
    bool hasChanged = false;
    const auto readDelay = [&](std::string_view name, float& delay, std::string_view key) {
        // Unlike ||, the |= still calls the helper after an earlier change, so the later keys are
        // read too.
        hasChanged |= Config::SetFloatHelper(name, delay, configData, key);
    };
    readDelay("InterstitialDelayAfterSessionStart", params._delayAfterSessionStart, "ADF_IDASS");
    readDelay("InterstitialDelayAfterPreviousAd", params._delayAfterPreviousAd, "ADF_IDAPA");
    readDelay("InterstitialDelayAfterRewardVideo", params._delayAfterRewardVideo, "ADF_IDARV");
    readDelay("InterstitialDelayAfterMakePurchase", params._delayAfterMakePurchase, "ADF_IDAMP");
    hasChanged |= Config::SetIntHelper("InterstitialPerSessionMax", params._perSessionMax, configData, "ADF_IPSM");
    hasChanged |= Config::SetIntHelper("InterstitialPerDayMax", params._perDayMax, configData, "ADF_IPDM");
    return hasChanged;
}

}  // namespace TovixEngine::Ads
