/*
 * Keeps one state for each kind of advert and one set of full-screen fields shared by
 * interstitials and reward videos, so one full-screen advert can run at a time. Callers prepare an
 * advert, wait for onReady, then show it. The full-screen methods work in turn: the first stores
 * the text and callbacks, the update counts down, the drawing handles the click and the last
 * reports the close.
 */
#pragma once

#include <optional>
#include <string>

#include "core/singletons/WithInstance.h"
#include "platform/frame/Routine.h"
#include "platform/object/Callback.h"
#include "platform/object/Component.h"
#include "platform/ui/Gui.h"
#include "services/ads/AdTypes.h"

namespace TovixEngine::Ads {

/// Adverts for developers' trials: a button over the whole screen that closes after a countdown, and a strip for the
/// banner. Nothing ever fails, and every video counts as watched.
class FakeAds final : public WithInstance<FakeAds> {
public:
    bool _pInterstitialReady() const { return _interstitialState == EAdState::READY; }
    bool _pBannerReady() const { return _bannerState == EAdState::READY; }
    bool _pRewardVideoReady() const { return _rewardVideoState == EAdState::READY; }
    bool _pInterstitialShowing() const { return _interstitialState == EAdState::SHOWING; }
    bool _pBannerShowing() const { return _bannerState == EAdState::SHOWING; }
    bool _pRewardVideoShowing() const { return _rewardVideoState == EAdState::SHOWING; }

    // Each call starts a routine on the state field it is given, so the three kinds prepare
    // independently of each other.
    void PrepareInterstitial(Callback<> onReady) { StartRoutine(Prepare(&FakeAds::_interstitialState, onReady)); }
    void PrepareBanner(Callback<> onReady) { StartRoutine(Prepare(&FakeAds::_bannerState, onReady)); }
    void PrepareRewardVideo(Callback<> onReady) { StartRoutine(Prepare(&FakeAds::_rewardVideoState, onReady)); }
    /// Only the banner can be clicked.
    void ShowInterstitial(Callback<> onShown, Callback<> onClick, Callback<> onContinue);
    void ShowBanner(Callback<> onShown, Callback<> onClick);
    // Back to READY, so the banner can be shown again without preparing.
    void HideBanner() { _bannerState = EAdState::READY; }
    void ShowRewardVideo(Callback<> onShown, Callback<> onClick, Callback<> onContinue, Callback<> onComplete);

    /// onOpened runs when the button is first drawn.
    void BeginFullScreenAdGUI(std::string text, Callback<> onOpened, Callback<> onClosed);
    void EndFullScreenAdGUI();
    void UpdateFullScreenAdGUI();
    void DrawFullScreenAdGUI();
    void CheckCreateFullScreenAdGUIButtonStyle();
    void BlockGameInput(bool wantBlocked);

    void OnCreate() override;
    void OnUpdate() override;
    void OnGui() override;
    void OnDestroy() override;

private:
    using StateField = EAdState FakeAds::*;

    Routine Prepare(StateField state, Callback<> onReady);
    void ShowFullScreenAd(StateField state, std::string text, Callback<> onShown, Callback<> onContinue,
                          Callback<> onComplete);
    // With time left, the label is the text, a colon and the countdown; after that it is the text
    // alone, which tells the player that a click now closes the advert.
    std::string FullScreenLabel() const;

    /// In seconds of game time.
    float _adPrepareTime = 0;

    EAdState _interstitialState = EAdState::NOT_READY;
    EAdState _bannerState = EAdState::NOT_READY;
    EAdState _rewardVideoState = EAdState::NOT_READY;
    // Kept when the banner is hidden, which does no harm: the strip that calls it is drawn only
    // while the banner is showing.
    Callback<> _onBannerClick;

    bool _isShowingFullScreenAdGUI = false;
    std::string _fullScreenAdGUIText;
    float _fullScreenAdGUITimer = 0;
    Callback<> _onFullScreenAdGUIOpened;
    Callback<> _onFullScreenAdGUIClosed;
    // Empty until a full-screen advert is first drawn, then kept for later ones.
    std::optional<GuiStyle> _fullScreenAdGUIButtonStyle;

    FIELDS(Component, _adPrepareTime)
};

}  // namespace TovixEngine::Ads
