#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/singletons/WithInstance.h"
#include "core/startup/InitialisationProxy.h"
#include "persistence/DevicePrefsUtils.h"
#include "persistence/DevicePrefsValue.h"
#include "platform/base/PerRun.h"
#include "platform/io/DateTime.h"
#include "platform/io/Preferences.h"
#include "platform/object/Callback.h"
#include "platform/object/Component.h"
#include "platform/object/Event.h"
#include "services/ads/AdTypes.h"

class Json;

namespace TovixEngine::Ads {

class IAdSystem;

/// The one front of all advert networks, whose adapters sit on objects below it. It knows when an advert fills the
/// screen, and paces interstitials. Screens go through ProjectAdFacade.
class AdFacade final : public WithInstance<AdFacade>, public InitialisationProxy::ITarget {
public:
    /// Delays are seconds; a maximum of -1 is none.
    struct InterstitialParams {
        float _delayAfterSessionStart = 0;
        float _delayAfterPreviousAd = 0;
        float _delayAfterRewardVideo = 0;
        float _delayAfterMakePurchase = 0;
        int _perSessionMax = -1;
        int _perDayMax = -1;

        void Copy(const InterstitialParams& other) { *this = other; }

        RECORD(_delayAfterSessionStart, _delayAfterPreviousAd, _delayAfterRewardVideo, _delayAfterMakePurchase,
               _perSessionMax, _perDayMax)
    };
    MEMBER_ENUM(EInterstitialBlockedReason, NULL_, FULL_SCREEN_AD, MAKING_PURCHASE, PER_DAY_COUNT, PER_SESSION_COUNT,
                DELAY)

    static inline PerRun<Event<EAdType>> _OnAdTypeShown;
    static inline PerRun<Event<>> _OnBeginFullScreenAd;
    static inline PerRun<Event<>> _OnEndFullScreenAd;

    // What there is
    bool _pSupportsInterstitial() const { return Supports(EAdType::INTERSTITIAL); }
    bool _pSupportsBanner() const { return Supports(EAdType::BANNER); }
    bool _pSupportsRewardVideo() const { return Supports(EAdType::REWARD_VIDEO); }
    bool _pInterstitialReady() const { return IsInState(EAdType::INTERSTITIAL, EAdState::READY); }
    bool _pBannerReady() const { return IsInState(EAdType::BANNER, EAdState::READY); }
    bool _pRewardVideoReady() const { return IsInState(EAdType::REWARD_VIDEO, EAdState::READY); }
    bool _pInterstitialShowing() const { return IsInState(EAdType::INTERSTITIAL, EAdState::SHOWING); }
    bool _pBannerShowing() const { return IsInState(EAdType::BANNER, EAdState::SHOWING); }
    bool _pRewardVideoShowing() const { return IsInState(EAdType::REWARD_VIDEO, EAdState::SHOWING); }
    std::optional<std::string> _pInterstitialNetwork() const { return NetworkOf(EAdType::INTERSTITIAL); }
    std::optional<std::string> _pBannerNetwork() const { return NetworkOf(EAdType::BANNER); }
    std::optional<std::string> _pRewardVideoNetwork() const { return NetworkOf(EAdType::REWARD_VIDEO); }
    /// From the request of an interstitial, a video or the offerwall until its caller has heard of the end.
    bool _pIsShowingFullScreenAd() const { return _isShowingFullScreenAd; }

    // Loading and showing. A show answers whether it began; one that is refused outright calls nobody.
    void PrepareInterstitial(const Placement& placementID = {});
    void PrepareBanner(const Placement& placementID = {});
    void PrepareRewardVideo(const Placement& placementID = {});

    bool ShowInterstitial(const Placement& placementID, Callback<> onShown, Callback<> onClick, Callback<> onContinue);
    bool ShowInterstitial(Callback<> onShown, Callback<> onClick, Callback<> onContinue) {
        return ShowInterstitial(Placement(), onShown, onClick, onContinue);
    }
    bool ShowBanner(const Placement& placementID, Callback<> onShown, Callback<> onClick);
    bool ShowBanner(Callback<> onShown, Callback<> onClick) { return ShowBanner(Placement(), onShown, onClick); }
    void HideBanner();

    /// onContinue comes when the video is over, onComplete when it was watched to the end: before or after.
    bool ShowRewardVideo(const Placement& placementID, Callback<> onShown, Callback<> onClick, Callback<> onContinue,
                         Callback<> onComplete);
    bool ShowRewardVideo(Callback<> onShown, Callback<> onClick, Callback<> onContinue, Callback<> onComplete) {
        return ShowRewardVideo(Placement(), onShown, onClick, onContinue, onComplete);
    }
    bool ShowRewardVideoExtras(const Placement& placementID, Callback<> onShown, Callback<> onContinue,
                               Callback<> onComplete);
    /// onContinue hears whether the reward is due. A network that reports the reward only after the close makes it
    /// run twice: with false, and later with true.
    bool ShowRewardVideo(const Placement& placementID, Callback<> onShown, Callback<bool> onContinue);
    bool ShowRewardVideo(const Placement& placementID, Callback<bool> onContinue) {
        return ShowRewardVideo(placementID, Callback<>(), onContinue);
    }
    bool ShowRewardVideo(Callback<> onShown, Callback<bool> onContinue) {
        return ShowRewardVideo(Placement(), onShown, onContinue);
    }
    bool ShowRewardVideo(Callback<bool> onContinue) { return ShowRewardVideo(Placement(), onContinue); }

    /// Around a full-screen view that somebody else shows.
    void NotifyBeginFullScreenAd();
    void NotifyEndFullScreenAd();
    /// End the advert on screen as a failed one.
    void NotifyInterstitialError();
    void NotifyRewardVideoError();
    /// Ends an advert whose close has not been reported within the grace after the app's return.
    void CheckHandleMissingOnContinue();

    // Pacing of interstitials
    EInterstitialBlockedReason _pInterstitialBlockedReason() const;
    bool _pIsInterstitialAdBlocked() const {
        return _pInterstitialBlockedReason() != EInterstitialBlockedReason::NULL_;
    }
    bool _pIsMakingPurchase() const;
    void SetInterstitialParams(const InterstitialParams& params) { _interstitialParams.Copy(params); }
    /// Shows one if the pacing allows it; if not, onContinue runs at once.
    bool CheckShowInterstitial(const Placement& placementID, Callback<> onShown, Callback<> onContinue);
    bool CheckShowInterstitial(const Placement& placementID, Callback<> onContinue = {}) {
        return CheckShowInterstitial(placementID, Callback<>(), onContinue);
    }
    bool CheckShowInterstitial(Callback<> onShown, Callback<> onContinue) {
        return CheckShowInterstitial(Placement(), onShown, onContinue);
    }
    bool CheckShowInterstitial(Callback<> onContinue = {}) { return CheckShowInterstitial(Placement(), onContinue); }
    /// Never shortens a wait.
    void DelayNextInterstitial(double seconds);
    void DelayNextInterstitial(DateTime time);
    /// Answers whether a value changed.
    bool ProcessConfigData(const Json& configData);

    // The player's age and consent
    static bool _pHasUserAge() { return _userAge->has_value(); }
    static int _pUserAge() { return _userAge->value_or(-1); }
    static void _pUserAge(int age);
    static bool _pHasPersonalizedAdConsentAnswer() { return _hasPersonalizedAdsConsent->has_value(); }
    static bool _pHasPersonalizedAdConsent() { return _hasPersonalizedAdsConsent->value_or(false); }
    static void _pHasPersonalizedAdConsent(bool hasConsent);
    static bool _pIsPlayerAdultAge() { return _pUserAge() > CHILD_AGE_MAX_ROW; }
    static bool _pShouldAskAdPermission() { return _pIsPlayerAdultAge(); }
    /// A child's age also withdraws the consent.
    static void SetAge(int age);
    static void SetAdPermission(bool hasPermission) { _pHasPersonalizedAdConsent(hasPermission); }

    InitialisationState _pInitialisationState() const override { return _initState; }
    void _pInitialisationState(InitialisationState state) override { _initState = state; }
    void OnStartInitialising() override;
    InitialisationState OnUpdateInitialising() override { return _initState; }

    void OnCreate() override;
    void OnUpdate() override;
    void OnAppPause(bool isPaused) override;

private:
    static constexpr std::string_view LOG_TAG = "[AdFacade] ";
    static constexpr std::string_view SAVE_KEY_USER_AGE = "AF_UA";
    static constexpr std::string_view SAVE_KEY_PERSONALIZED_AD_CONSENT = "AF_PAC";
    static constexpr int CHILD_AGE_MAX_ROW = 15;

    struct AdCallbacks {
        Callback<> onShown, onClick, onContinue, onComplete;
    };
    struct RewardRequest;

    static void LogError(std::string_view text);
    static void LogUnsupported(std::string_view operation, EAdType adType);
    static void LoadAgeAndConsent();
    static void StoreOrDelete(std::string_view key, std::optional<int> value);

    void Init(Callback<> onComplete);
    void FinishInit();
    void FindActiveSystems();
    void PassOnUserAge();
    void PassOnConsent();

    Ref<IAdSystem> ChooseSystemForAdType(EAdType adType, bool clearCache = false) const;
    bool Supports(EAdType adType) const;
    bool IsInState(EAdType adType, EAdState state) const;
    std::optional<std::string> NetworkOf(EAdType adType) const;

    void PrepareAd(EAdType adType, bool (IAdSystem::*prepare)(const Placement&), const Placement& placementID);
    bool ShowAd(EAdType adType, const Placement& placementID, const AdCallbacks& callbacks);
    bool ShowFullScreenAd(IAdSystem& system, EAdType adType, const Placement& placementID, AdCallbacks callbacks);
    void ApplyRewardTimer(AdCallbacks& callbacks);
    void OnFullScreenAdOver(EAdType adType);
    void OnRewardRequestContinued(RewardRequest& request);
    void OnRewardRequestCompleted(RewardRequest& request);
    void BeginFullScreenAd();
    void EndFullScreenAd();
    void NotifyError(std::string_view operation, EAdType adType, void (IAdSystem::*report)());
    bool IsWaitingForClose() const { return _isWaitingForOnContinue || _isWaitingForInterstitialClose; }

    void BeginPacing();
    void OnBeginSession();
    void CheckNewDay();
    void OnInterstitialOver();
    void OnPurchaseSuccess(const std::string& productId);

    static inline PerRun<std::optional<int>> _userAge;
    static inline PerRun<std::optional<bool>> _hasPersonalizedAdsConsent;

    bool _prepareInterstitialOnInit = false;
    bool _prepareBannerOnInit = false;
    bool _prepareRewardVideoOnInit = false;
    /// A video counts as watched by the time that it stayed up, whatever the network says.
    bool _useRewardVideoTimer = false;
    float _rewardVideoTimeMinSeconds = 0;
    InterstitialParams _interstitialParams;

    std::vector<Ref<IAdSystem>> _activeSystems;
    mutable EAdType _cachedAdType = EAdType::NULL_;
    mutable Ref<IAdSystem> _cachedAdSystem;
    InitialisationState _initState = InitialisationState::WAITING_TO_START;
    bool _isInitialized = false;

    bool _isShowingFullScreenAd = false;
    bool _isPausingForAd = false;
    bool _isWaitingForOnContinue = false;
    bool _isWaitingForInterstitialClose = false;
    /// The answer to a video that closed without its reward waits a frame for it.
    std::optional<Callback<bool>> _delayedOnContinue;
    float _fallbackOnContinueTimeSecs = 1;
    /// Counts only while above 0.
    float _waitingForOnContinueTimer = 0;

    mutable DevicePrefsValue<DateTime> _nextInterstitialTime{"ADF_NIT", DevicePrefsUtils::GetDateTime,
                                                             DevicePrefsUtils::SetDateTime, DateTime()};
    mutable DevicePrefsValue<int> _interstitialPerSessionCount{"ADF_IPSC", Preferences::GetInt, Preferences::SetInt, 0};
    mutable DevicePrefsValue<int> _interstitialPerDayCount{"ADF_IPDC", Preferences::GetInt, Preferences::SetInt, 0};
    DevicePrefsValue<DateTime> _dayStartTime{"ADF_DST", DevicePrefsUtils::GetDateTime, DevicePrefsUtils::SetDateTime,
                                             DateTime()};

    FIELDS(Component, _prepareInterstitialOnInit, _prepareBannerOnInit, _prepareRewardVideoOnInit, _useRewardVideoTimer,
           _rewardVideoTimeMinSeconds, _interstitialParams)
};

}  // namespace TovixEngine::Ads
