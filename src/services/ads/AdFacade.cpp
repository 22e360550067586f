// The pacing of interstitials is in AdFacadePacing.cpp.
#include "services/ads/AdFacade.h"

#include <fmt/format.h>

#include <memory>
#include <utility>

#include "core/jobs/JobCounter.h"
#include "platform/base/Log.h"
#include "platform/frame/Clock.h"
#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"
#include "services/ads/systems/IAdSystem.h"

namespace TovixEngine::Ads {

REGISTER(AdFacade)

/// Joins the two reports of one video, which come in either order, into one answer.
struct AdFacade::RewardRequest {
    Callback<bool> onContinue;
    // Set when the completion comes first; the continue report then answers true at once.
    bool giveRewardOnContinue = false;
    // Set when the continue report comes first; the completion then answers true itself.
    bool isDelayingOnContinue = false;
};

void AdFacade::OnCreate() {
    WithInstance::OnCreate();
    if (!IsInstance()) {
        LogError("Instance already exists");
        // A second facade removes its whole object, not just this component.
        return SceneObject::Destroy(Object());
    }
}

void AdFacade::LogError(std::string_view text) { Log::Error(fmt::format("{}{}", LOG_TAG, text)); }

void AdFacade::LogUnsupported(std::string_view operation, EAdType adType) {
    LogError(fmt::format("{}Ad type '{}' is not supported", operation, EnumText(adType)));
}

// Start-up

void AdFacade::OnStartInitialising() {
    _initState = InitialisationState::INITIALISING;
    // Runs after FinishInit, so FINISHED also means that the pacing has begun and the first
    // adverts have been asked for.
    Init(Callback<>(*this, [this] { _initState = InitialisationState::FINISHED; }));
}

void AdFacade::Init(Callback<> onComplete) {
    // The order matters: the two PassOn calls need both the loaded answers and the list of
    // systems, and they come before Initialise so that each adapter knows age and consent when it
    // starts.
    LoadAgeAndConsent();
    FindActiveSystems();
    PassOnUserAge();
    PassOnConsent();

    const auto jobs = std::make_shared<JobCounter>(Callback<>(*this, [this, onComplete] {
        FinishInit();
        onComplete();
    }));
    // This extra job is held open while the loop runs. Without it, an adapter that finishes inside
    // its own Initialise could complete the count before the next one has begun. It also lets
    // start-up finish when there are no adapters.
    jobs->BeginJob();
    for (const Ref<IAdSystem> system : _activeSystems) {
        jobs->BeginJob();
        // False means that the adapter will not report, so its job is ended here. An adapter that
        // returned false and also ran the callback would end two jobs for one begun.
        if (!system->Initialise(Callback<>(*this, [jobs] { jobs->EndJob(); }))) jobs->EndJob();
    }
    jobs->EndJob();
}

void AdFacade::FinishInit() {
    BeginPacing();
    // ShowRewardVideoExtras refuses until this is set, and so does the ShowRewardVideo with one
    // answer, which goes through it.
    _isInitialized = true;
    if (_prepareInterstitialOnInit) PrepareInterstitial();
    if (_prepareBannerOnInit) PrepareBanner();
    if (_prepareRewardVideoOnInit) PrepareRewardVideo();
}

void AdFacade::FindActiveSystems() {
    for (const Ref<IAdSystem> system : Object().GetAllBelow<IAdSystem>()) {
        if (system->_pWantActive()) {
            // The order of this list is the order of preference: ChooseSystemForAdType takes the
            // first system that supports a type.
            _activeSystems.push_back(system);
        } else {
            // Switched off and kept out of the list, so the loops over _activeSystems never reach
            // it.
            system.As<Component>()->Object().SetActive(false);
        }
    }
}

// Asking the adapters

Ref<IAdSystem> AdFacade::ChooseSystemForAdType(EAdType adType, bool clearCache) const {
    // The cache remembers one type only: asking for banner, interstitial and banner again searches
    // three times. A type that no system supports is searched for on each call, as an empty result
    // does not count as cached.
    if (!clearCache && adType == _cachedAdType && _cachedAdSystem) return _cachedAdSystem;
    _cachedAdType = adType;
    _cachedAdSystem = nullptr;
    for (const Ref<IAdSystem> system : _activeSystems) {
        if (system && system->SupportsAdType(adType)) return _cachedAdSystem = system;
    }
    return nullptr;
}

bool AdFacade::Supports(EAdType adType) const { return static_cast<bool>(ChooseSystemForAdType(adType)); }

bool AdFacade::IsInState(EAdType adType, EAdState state) const {
    const Ref<IAdSystem> system = ChooseSystemForAdType(adType);
    // Without a system each state reads as false, so such a type is neither ready nor showing.
    return system && system->GetAdState(adType, {}) == state;
}

std::optional<std::string> AdFacade::NetworkOf(EAdType adType) const {
    const Ref<IAdSystem> system = ChooseSystemForAdType(adType);
    return system ? system->GetAdNetwork(adType) : std::nullopt;
}

// Preparing

void AdFacade::PrepareInterstitial(const Placement& placementID) {
    PrepareAd(EAdType::INTERSTITIAL, &IAdSystem::PrepareInterstitial, placementID);
}

void AdFacade::PrepareBanner(const Placement& placementID) {
    PrepareAd(EAdType::BANNER, &IAdSystem::PrepareBanner, placementID);
}

void AdFacade::PrepareRewardVideo(const Placement& placementID) {
    PrepareAd(EAdType::REWARD_VIDEO, &IAdSystem::PrepareRewardVideo, placementID);
}

void AdFacade::PrepareAd(EAdType adType, bool (IAdSystem::*prepare)(const Placement&), const Placement& placementID) {
    const Ref<IAdSystem> system = ChooseSystemForAdType(adType);
    if (!system) return LogUnsupported("PrepareAd: ", adType);
    // A failure is only logged; the callers of the Prepare methods get no answer.
    if (!(*system.*prepare)(placementID))
        LogError(fmt::format("There was a problem preparing ad of type '{}'", EnumText(adType)));
}

// Showing

bool AdFacade::ShowInterstitial(const Placement& placementID, Callback<> onShown, Callback<> onClick,
                                Callback<> onContinue) {
    if (_isShowingFullScreenAd) {
        LogError("ShowInterstitial: Cannot show interstitial ad while showing another full-screen ad");
        return false;
    }
    return ShowAd(EAdType::INTERSTITIAL, placementID, {onShown, onClick, onContinue, {}});
}

bool AdFacade::ShowBanner(const Placement& placementID, Callback<> onShown, Callback<> onClick) {
    // A banner is no full-screen advert, so the flag is neither checked nor raised for it.
    return ShowAd(EAdType::BANNER, placementID, {onShown, onClick, {}, {}});
}

void AdFacade::HideBanner() {
    const Ref<IAdSystem> system = ChooseSystemForAdType(EAdType::BANNER);
    if (!system) return LogUnsupported("HideBanner : ", EAdType::BANNER);
    system->HideBanner();
}

bool AdFacade::ShowRewardVideo(const Placement& placementID, Callback<> onShown, Callback<> onClick,
                               Callback<> onContinue, Callback<> onComplete) {
    if (_isShowingFullScreenAd) {
        LogError("ShowRewardVideo: Cannot show reward video ad while showing another full-screen ad");
        return false;
    }
    return ShowAd(EAdType::REWARD_VIDEO, placementID, {onShown, onClick, onContinue, onComplete});
}

bool AdFacade::ShowRewardVideoExtras(const Placement& placementID, Callback<> onShown, Callback<> onContinue,
                                     Callback<> onComplete) {
    if (!_isInitialized) {
        LogError("ShowRewardVideo: Not initialized");
        // This refusal does run onContinue, so a caller that waits for it can go on. For the
        // ShowRewardVideo with one answer this parks the answer, and false follows at the next
        // OnUpdate.
        onContinue();
        return false;
    }
    return ShowRewardVideo(placementID, onShown, Callback<>(), onContinue, onComplete);
}

bool AdFacade::ShowAd(EAdType adType, const Placement& placementID, const AdCallbacks& callbacks) {
    const Ref<IAdSystem> system = ChooseSystemForAdType(adType);
    if (!system) {
        LogUnsupported("ShowAd: ", adType);
        return false;
    }
    const bool hasBegun = adType == EAdType::BANNER
                              ? system->ShowBanner(placementID, callbacks.onShown, callbacks.onClick)
                              : ShowFullScreenAd(*system, adType, placementID, callbacks);
    if (!hasBegun) LogError(fmt::format("There was a problem showing ad of type '{}'", EnumText(adType)));
    return hasBegun;
}

bool AdFacade::ShowFullScreenAd(IAdSystem& system, EAdType adType, const Placement& placementID,
                                AdCallbacks callbacks) {
    const bool isVideo = adType == EAdType::REWARD_VIDEO;
    // Has to happen before the wrappers below copy the callbacks; otherwise they would keep the
    // caller's own onContinue and the timer would have no effect.
    if (isVideo && _useRewardVideoTimer) ApplyRewardTimer(callbacks);
    // These are the facade's own: the flag comes down also when the caller has gone, or throws.
    const Callback<> onShown(*this, [adType, callers = callbacks.onShown] {
        callers.CallGuarded();
        _OnAdTypeShown->Raise(adType);
    });
    const Callback<> onContinue(*this, [this, adType, callers = callbacks.onContinue] {
        // The caller runs while the flag is still up, so a full-screen advert that it requests
        // from inside onContinue is refused.
        callers.CallGuarded();
        OnFullScreenAdOver(adType);
    });

    // The wait for a video has a flag of its own, which the ShowRewardVideo with one answer sets.
    _isWaitingForInterstitialClose = !isVideo;
    _waitingForOnContinueTimer = 0;  // what is left of the last advert's grace is not this one's
    // Comes before the adapter is called, which may report the end from inside that call; raised
    // afterwards, the flag would stay up for an advert that is already over. If the show fails,
    // listeners hear the end as well as the beginning.
    BeginFullScreenAd();
    const bool hasBegun =
        isVideo ? system.ShowRewardVideo(placementID, onShown, callbacks.onClick, onContinue, callbacks.onComplete)
                : system.ShowInterstitial(placementID, onShown, callbacks.onClick, onContinue);
    if (!hasBegun) EndFullScreenAd();
    return hasBegun;
}

void AdFacade::ApplyRewardTimer(AdCallbacks& callbacks) {
    // Time runs from the request, not from onShown. With a minimum of 20 seconds and a request at
    // 100, a close at 119 brings only onContinue, and one at 120 brings onComplete first.
    const double watchedFrom = Clock::RealTime() + _rewardVideoTimeMinSeconds;
    callbacks.onContinue = Callback<>(*this, [watchedFrom, wrapped = callbacks] {
        if (Clock::RealTime() >= watchedFrom) wrapped.onComplete.CallGuarded();
        wrapped.onContinue();
    });
    // Cleared after the lambda has taken its copy. The adapter thus has no onComplete to run, and
    // the reward depends on the time alone.
    callbacks.onComplete = {};
}

void AdFacade::OnFullScreenAdOver(EAdType adType) {
    EndFullScreenAd();
    if (adType == EAdType::INTERSTITIAL) {
        OnInterstitialOver();
    } else {
        // Applies to each video that ends, whether or not it was watched to the end.
        DelayNextInterstitial(_interstitialParams._delayAfterRewardVideo);
    }
}

// A video with one answer

bool AdFacade::ShowRewardVideo(const Placement& placementID, Callback<> onShown, Callback<bool> onContinue) {
    // One request at a time: the last video is either not over yet, or its answer is parked for
    // the next OnUpdate. The new caller hears false at once, and the earlier request is left
    // untouched.
    if (_isWaitingForOnContinue || _delayedOnContinue) {
        LogError(_isWaitingForOnContinue
                     ? "ShowRewardVideo: The previous reward ad is still being processed (fallback)"
                     : "ShowRewardVideo: The previous reward ad is still being processed (delayed)");
        onContinue(false);
        return false;
    }
    // Shared by both callbacks, which outlive this call, so that the second report finds the flag
    // that the first one set.
    const auto request = std::make_shared<RewardRequest>(RewardRequest{onContinue});
    // Set before the show, because onContinue can run inside it and clears the flag.
    _isWaitingForOnContinue = true;
    const bool hasBegun = ShowRewardVideoExtras(
        placementID, onShown, Callback<>(*this, [this, request] { OnRewardRequestContinued(*request); }),
        Callback<>(*this, [this, request] { OnRewardRequestCompleted(*request); }));
    // Nothing will close, so a flag left up would make the check above refuse the next request.
    if (!hasBegun) _isWaitingForOnContinue = false;
    return hasBegun;
}

void AdFacade::OnRewardRequestContinued(RewardRequest& request) {
    _isWaitingForOnContinue = false;
    if (request.giveRewardOnContinue) return request.onContinue(true);
    // The reward may still be on its way, so the answer is parked instead of given.
    _delayedOnContinue = request.onContinue;
    request.isDelayingOnContinue = true;
}

void AdFacade::OnRewardRequestCompleted(RewardRequest& request) {
    if (request.isDelayingOnContinue) {
        // Drops the parked false if OnUpdate has not sent it yet. If it has, there is nothing to
        // drop, and the true below is the second answer.
        _delayedOnContinue.reset();
        request.onContinue(true);
    } else {
        request.giveRewardOnContinue = true;
    }
}

void AdFacade::OnUpdate() {
    Component::OnUpdate();
    // The timer stands at 0 until OnAppPause starts it. From 1 second, with frames of 0.25, the
    // fourth frame brings it to 0 and the wait is ended.
    if (IsWaitingForClose() && _waitingForOnContinueTimer > 0) {
        _waitingForOnContinueTimer -= Clock::Delta();
        CheckHandleMissingOnContinue();
    }
    // Emptied before the call, so the callback can request another video at once, and an answer
    // parked meanwhile is kept for the next update.
    if (const auto delayed = std::exchange(_delayedOnContinue, std::nullopt)) (*delayed)(false);
}

// An advert whose close is never reported

void AdFacade::OnAppPause(bool isPaused) {
    Component::OnAppPause(isPaused);
    if (isPaused) {
        // Remembered for the return: only a pause that began under a full-screen advert starts the
        // grace.
        _isPausingForAd = _isShowingFullScreenAd;
        if (_isPausingForAd) _waitingForOnContinueTimer = 0;
    } else if (std::exchange(_isPausingForAd, false) && IsWaitingForClose()) {
        // The close may still be reported after the return, hence the delay. A grace of 0 ends the
        // wait in the call below.
        _waitingForOnContinueTimer = _fallbackOnContinueTimeSecs;
        CheckHandleMissingOnContinue();
    }
}

void AdFacade::CheckHandleMissingOnContinue() {
    if (_waitingForOnContinueTimer > 0) return;
    // Each flag is cleared before its error goes out, so a report that leads back here does not
    // send it again.
    if (std::exchange(_isWaitingForOnContinue, false)) NotifyRewardVideoError();
    if (std::exchange(_isWaitingForInterstitialClose, false)) NotifyInterstitialError();
}

void AdFacade::NotifyInterstitialError() {
    NotifyError("NotifyInterstitialError", EAdType::INTERSTITIAL, &IAdSystem::OnInterstitialError);
}

void AdFacade::NotifyRewardVideoError() {
    NotifyError("NotifyRewardVideoError", EAdType::REWARD_VIDEO, &IAdSystem::OnRewardVideoError);
}

void AdFacade::NotifyError(std::string_view operation, EAdType adType, void (IAdSystem::*report)()) {
    // This method only tells the adapter; it does not lower the full-screen flag itself.
    if (!_isShowingFullScreenAd) return LogError(fmt::format("{}: Not showing full-screen ad", operation));
    const Ref<IAdSystem> system = ChooseSystemForAdType(adType);
    if (!system) return LogUnsupported("", adType);
    (*system.*report)();
}

// The full-screen flag

void AdFacade::NotifyBeginFullScreenAd() {
    // The flag is no counter, so begins do not nest: a second one is refused, and a single end
    // closes the view.
    if (_isShowingFullScreenAd) return LogError("NotifyBeginFullScreenAd: Already showing full-screen ad");
    BeginFullScreenAd();
}

void AdFacade::NotifyEndFullScreenAd() {
    if (!_isShowingFullScreenAd) return LogError("NotifyEndFullScreenAd: Not showing full-screen ad");
    EndFullScreenAd();
}

void AdFacade::BeginFullScreenAd() {
    // Changed before the event, so a listener that asks sees the new state; EndFullScreenAd keeps
    // the same order.
    _isShowingFullScreenAd = true;
    _OnBeginFullScreenAd->Raise();
}

void AdFacade::EndFullScreenAd() {
    _isShowingFullScreenAd = false;
    // A close that was reported must leave nothing for the fallback to end.
    _isWaitingForInterstitialClose = false;
    _OnEndFullScreenAd->Raise();
}

// Age and consent

void AdFacade::_pUserAge(int age) {
    _userAge = age;
    StoreOrDelete(SAVE_KEY_USER_AGE, *_userAge);
    // Without a facade the age is only kept; Init later loads it from the preferences and passes
    // it on.
    if (_pInstance()) _pInstance()->PassOnUserAge();
}

void AdFacade::_pHasPersonalizedAdConsent(bool hasConsent) {
    _hasPersonalizedAdsConsent = hasConsent;
    StoreOrDelete(SAVE_KEY_PERSONALIZED_AD_CONSENT, *_hasPersonalizedAdsConsent);
    if (_pInstance()) _pInstance()->PassOnConsent();
}

void AdFacade::SetAge(int age) {
    _pUserAge(age);
    // An age of 15 stores a refusal, while 16 leaves an earlier answer as it is.
    if (!_pIsPlayerAdultAge()) _pHasPersonalizedAdConsent(false);
}

void AdFacade::LoadAgeAndConsent() {
    // Emptied first, so that a missing key reads as no answer and not as a value from earlier in
    // this run.
    _userAge->reset();
    _hasPersonalizedAdsConsent->reset();
    if (Preferences::HasKey(SAVE_KEY_USER_AGE)) _userAge = Preferences::GetInt(SAVE_KEY_USER_AGE);
    if (Preferences::HasKey(SAVE_KEY_PERSONALIZED_AD_CONSENT))
        _hasPersonalizedAdsConsent = Preferences::GetInt(SAVE_KEY_PERSONALIZED_AD_CONSENT) != 0;
}

// Deleting the key keeps no answer apart from a stored 0, which for the consent is a refusal.
void AdFacade::StoreOrDelete(std::string_view key, std::optional<int> value) {
    if (value) {
        Preferences::SetInt(key, *value);
    } else {
        Preferences::DeleteKey(key);
    }
    Preferences::Flush();
}

void AdFacade::PassOnUserAge() {
    // Without this check the adapters would be given -1 as an age.
    if (!_pHasUserAge()) return;
    for (const Ref<IAdSystem> system : _activeSystems) {
        if (system) system->SetUserAge(_pUserAge());
    }
}

void AdFacade::PassOnConsent() {
    // A missing answer reads as false, and must not reach the adapters as a refusal.
    if (!_pHasPersonalizedAdConsentAnswer()) return;
    for (const Ref<IAdSystem> system : _activeSystems) {
        if (system) system->SetPersonalizedAdConsent(_pHasPersonalizedAdConsent());
    }
}

}  // namespace TovixEngine::Ads
