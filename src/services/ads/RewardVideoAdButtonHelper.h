#pragma once

#include <memory>
#include <optional>
#include <string>

#include "platform/base/Enum.h"
#include "platform/base/PerRun.h"
#include "platform/object/Callback.h"
#include "platform/object/Component.h"

class Button;

namespace TovixEngine::Ads {
/// Shows the rewarded video of one button, counts its presses for good, and tells analytics what the player did while
/// the button was on screen. The very first press can be free.
class RewardVideoAdButtonHelper final : public Component {
public:
    MEMBER_ENUM(EShowAdResult, NULL_ = 0, REWARDED = 1, NOT_REWARDED = 2, NOT_READY = 3, BUSY = 4, ERROR = 5)
    MEMBER_ENUM(EAnalyticsUserAction, NONE = 0, PRESS = 1, OTHER = 2)

    /// Takes the place of the advert facade.
    class IRewardVideoAdHandler {
    public:
        virtual ~IRewardVideoAdHandler() = default;
        virtual bool _pIsRewardVideoAdReady() const = 0;
        virtual bool ShowRewardVideoAd(Callback<> onShown, Callback<> onContinue, Callback<> onComplete) = 0;
    };
    class IAnalyticsEventHandler {
    public:
        virtual ~IAnalyticsEventHandler() = default;
        virtual void OnRewardVideoAdButtonShown(RewardVideoAdButtonHelper& helper) = 0;
        virtual void OnRewardVideoAdButtonGone(RewardVideoAdButtonHelper& helper, EAnalyticsUserAction userAction,
                                               const std::optional<std::string>& otherUserActionId) = 0;
        virtual void OnRewardVideoAdStarted(RewardVideoAdButtonHelper& helper) = 0;
        virtual void OnRewardVideoAdRewarded(RewardVideoAdButtonHelper& helper) = 0;
        virtual void OnRewardVideoAdComplete(RewardVideoAdButtonHelper& helper, bool wasRewarded) = 0;
    };

    static void SetRewardVideoAdHandler(std::shared_ptr<IRewardVideoAdHandler> handler);
    static void SetAnalyticsEventHandler(std::shared_ptr<IAnalyticsEventHandler> handler);
    static bool _pIsRewardVideoAdReady();

    std::string _pLogTag() const;
    const std::string& _pRewardVideoAdButtonId() const { return _rvAdButtonId; }
    const std::string& _pAnalyticsId() const { return _analyticsId; }
    Ref<Button> _pButton() const { return _button; }
    int _pPressedCount() const { return _pressedCount; }
    /// Stores it at once.
    void _pPressedCount(int count);
    /// The next press is rewarded without an advert.
    bool _pIsFTUEMode() const { return _useFTUEMode && _pressedCount == 0; }

    void Setup(const std::string& rvAdButtonId, bool useFTUEMode, const std::string& analyticsId);
    void Initialize();
    void OnButtonShown();
    void OnButtonGone();
    void OnOtherUserAction(const std::string& actionId);
    /// Answers whether an advert began. The callback is told the result once, perhaps inside the call.
    bool OnButtonPressed(Callback<EShowAdResult> onResult);
    void OnFTUEModeChanged() {}

private:
    std::string PressedCountKey() const { return "RVABC_" + _rvAdButtonId; }
    bool ShowAd();
    void OnAdShown();
    void OnAdComplete();
    void OnAdContinue();
    void ReportResult(EShowAdResult result);

    static inline PerRun<std::shared_ptr<IRewardVideoAdHandler>> _sRewardVideoAdHandler;
    static inline PerRun<std::shared_ptr<IAnalyticsEventHandler>> _sAnalyticsEventHandler;

    std::string _rvAdButtonId, _analyticsId;
    bool _useFTUEMode = false;

    Ref<Button> _button;
    int _pressedCount = 0;
    bool _isShowingButton = false, _isShowingAd = false, _giveRewardOnComplete = false;
    EAnalyticsUserAction _userAction = EAnalyticsUserAction::NONE;
    std::optional<std::string> _otherUserActionId;
    Callback<EShowAdResult> _onNextResult;

    FIELDS(Component, _rvAdButtonId, _useFTUEMode, _analyticsId)
};
}  // namespace TovixEngine::Ads
