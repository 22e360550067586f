/*
 * Follows one reward video button from appearing to disappearing, and reports to analytics what
 * the player did meanwhile. OnButtonPressed stores the caller's callback and starts an advert
 * through the custom handler if one is set, or else through AdFacade. OnAdComplete notes that the
 * reward is earned, and OnAdContinue ends the advert and delivers the result. OnButtonShown must
 * come before a press, or the press is answered with an error.
 */
#include "services/ads/RewardVideoAdButtonHelper.h"

#include <fmt/format.h>
#include <utility>

#include "platform/base/Log.h"
#include "platform/io/Preferences.h"
#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"
#include "platform/ui/Button.h"
#include "services/ads/AdFacade.h"

using TovixEngine::Ads::RewardVideoAdButtonHelper;

REGISTER(RewardVideoAdButtonHelper)

namespace TovixEngine::Ads {
void RewardVideoAdButtonHelper::SetRewardVideoAdHandler(std::shared_ptr<IRewardVideoAdHandler> handler) {
    *_sRewardVideoAdHandler = std::move(handler);
}

void RewardVideoAdButtonHelper::SetAnalyticsEventHandler(std::shared_ptr<IAnalyticsEventHandler> handler) {
    *_sAnalyticsEventHandler = std::move(handler);
}

bool RewardVideoAdButtonHelper::_pIsRewardVideoAdReady() {
    // A custom handler replaces AdFacade entirely: when it is not ready, AdFacade is not asked
    // instead.
    if (const auto handler = *_sRewardVideoAdHandler) return handler->_pIsRewardVideoAdReady();
    const Ref<AdFacade> facade = AdFacade::_pInstance();
    return facade && facade->_pRewardVideoReady();
}

std::string RewardVideoAdButtonHelper::_pLogTag() const {
    return fmt::format("[RewardVideoAdButtonHelper ({})] ", _rvAdButtonId);
}

void RewardVideoAdButtonHelper::_pPressedCount(int count) {
    if (count == _pressedCount) return;
    _pressedCount = count;
    Preferences::SetInt(PressedCountKey(), count);
}

void RewardVideoAdButtonHelper::Setup(const std::string& rvAdButtonId, bool useFTUEMode,
                                      const std::string& analyticsId) {
    _rvAdButtonId = rvAdButtonId;
    _useFTUEMode = useFTUEMode;
    _analyticsId = analyticsId;
}

void RewardVideoAdButtonHelper::Initialize() {
    _button = Get<Button>();
    // The current count serves as the default, so it stays when nothing is stored yet.
    _pressedCount = Preferences::GetInt(PressedCountKey(), _pressedCount);
}

// ---- while the button is on screen

void RewardVideoAdButtonHelper::OnButtonShown() {
    if (_isShowingButton) Log::Warning(fmt::format("{}OnButtonShown: Button already marked as shown", _pLogTag()));
    _isShowingButton = true;
    if (const auto analytics = *_sAnalyticsEventHandler) analytics->OnRewardVideoAdButtonShown(*this);
    // Starts each showing without an action, so OnButtonGone does not report one from an earlier
    // showing.
    _userAction = EAnalyticsUserAction::NONE;
    _otherUserActionId.reset();
}

void RewardVideoAdButtonHelper::OnButtonGone() {
    // Clears the flag and tests its old value in one step, so a second call in a row reports
    // nothing.
    if (!std::exchange(_isShowingButton, false)) return;
    if (const auto analytics = *_sAnalyticsEventHandler) {
        analytics->OnRewardVideoAdButtonGone(*this, _userAction, _otherUserActionId);
    }
}

void RewardVideoAdButtonHelper::OnOtherUserAction(const std::string& actionId) {
    if (!_isShowingButton) return;
    _userAction = EAnalyticsUserAction::OTHER;
    _otherUserActionId = actionId;
}

// Answers whether an advert began, not whether a reward is due. In FTUE mode the result is
// REWARDED although the answer is false, so callers must go by onResult.
bool RewardVideoAdButtonHelper::OnButtonPressed(Callback<EShowAdResult> onResult) {
    if (!_isShowingButton) {
        Log::Warning(fmt::format("{}OnButtonPressed: Button not marked as shown", _pLogTag()));
        onResult(EShowAdResult::ERROR);
        return false;
    }
    if (_isShowingAd) {
        // Answers the new callback directly, because _onNextResult still belongs to the advert
        // that is running.
        onResult(EShowAdResult::BUSY);
        return false;
    }
    _onNextResult = std::move(onResult);
    _userAction = EAnalyticsUserAction::PRESS;
    bool hasBegun = false;
    if (_pIsFTUEMode()) {
        ReportResult(EShowAdResult::REWARDED);
    } else {
        hasBegun = ShowAd();
    }
    // Counts presses that led to no advert as well, but not those turned away above. In FTUE mode
    // with a count of 4, onResult still sees 4, and 5 is stored afterwards.
    _pPressedCount(_pressedCount + 1);
    return hasBegun;
}

// ---- the advert

bool RewardVideoAdButtonHelper::ShowAd() {
    // This copy keeps the handler alive during the call, even if another one is set meanwhile.
    const auto handler = *_sRewardVideoAdHandler;
    const Ref<AdFacade> facade = AdFacade::_pInstance();
    if (!_pIsRewardVideoAdReady()) {
        // NOT_READY means that there is a source without a video, ERROR that there is no source at
        // all.
        ReportResult(handler || facade ? EShowAdResult::NOT_READY : EShowAdResult::ERROR);
        return false;
    }
    // Both flags are set before the request, so a callback that runs during it finds them in
    // place.
    _giveRewardOnComplete = false;
    _isShowingAd = true;
    const auto onShown = Callback<>::To<&RewardVideoAdButtonHelper::OnAdShown>(*this);
    const auto onContinue = Callback<>::To<&RewardVideoAdButtonHelper::OnAdContinue>(*this);
    const auto onComplete = Callback<>::To<&RewardVideoAdButtonHelper::OnAdComplete>(*this);
    // Without a handler, facade cannot be empty here, since the readiness check above would have
    // failed.
    const bool hasBegun = handler ? handler->ShowRewardVideoAd(onShown, onContinue, onComplete)
                                  : facade->ShowRewardVideo(onShown, Callback<>(), onContinue, onComplete);
    if (!hasBegun) {
        _isShowingAd = false;
        ReportResult(EShowAdResult::ERROR);
    }
    return hasBegun;
}

void RewardVideoAdButtonHelper::OnAdShown() {
    if (const auto analytics = *_sAnalyticsEventHandler) analytics->OnRewardVideoAdStarted(*this);
}

void RewardVideoAdButtonHelper::OnAdComplete() {
    _giveRewardOnComplete = true;
    if (const auto analytics = *_sAnalyticsEventHandler) analytics->OnRewardVideoAdRewarded(*this);
}

void RewardVideoAdButtonHelper::OnAdContinue() {
    // Cleared before the result goes out, so a callback that presses the button again is not told
    // BUSY.
    _isShowingAd = false;
    if (const auto analytics = *_sAnalyticsEventHandler)
        analytics->OnRewardVideoAdComplete(*this, _giveRewardOnComplete);
    ReportResult(_giveRewardOnComplete ? EShowAdResult::REWARDED : EShowAdResult::NOT_REWARDED);
}

// Empties the member before calling, so a callback that presses again can store its own successor
// without having it wiped afterwards.
void RewardVideoAdButtonHelper::ReportResult(EShowAdResult result) { std::exchange(_onNextResult, {})(result); }
}  // namespace TovixEngine::Ads
