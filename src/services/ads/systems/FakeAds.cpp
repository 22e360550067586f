/*
 * Plays adverts without a network. Prepare takes an advert's state through PREPARING to READY
 * after a wait; a show request then takes a full-screen advert through SHOW_REQUESTED and SHOWING
 * back to READY, with game input blocked while it is open. Interstitials and reward videos share
 * one screen button: OnUpdate runs its countdown, and OnGui draws it and takes the closing click.
 * The banner has no countdown and can stay until it is hidden.
 */
#include "services/ads/systems/FakeAds.h"

#include <utility>

#include "platform/base/Log.h"
#include "platform/frame/Clock.h"
#include "platform/input/Screen.h"
#include "platform/io/NumberText.h"
#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"
#include "ui/screens/UIInputBlocker.h"

namespace TovixEngine::Ads {

REGISTER(FakeAds)

namespace {
constexpr float FAKE_AD_SECONDS = 2;
constexpr float FAKE_AD_FONT_SIZE = 30;
constexpr float FAKE_BANNER_HEIGHT = 64;
constexpr float COUNTDOWN_ROUNDING = 0.999f;

bool IsUnprepared(EAdState state) { return state == EAdState::NOT_READY || state == EAdState::PREPARING; }
}  // namespace

void FakeAds::OnCreate() {
    WithInstance::OnCreate();
    if (!IsInstance()) {
        Log::Error("[FakeAds] Instance already exists");
        return SceneObject::Destroy(Object());
    }
}

void FakeAds::OnDestroy() {
    // An advert cut off by destruction would otherwise leave the input blocked. A second instance
    // does not touch the block.
    if (IsInstance() && _isShowingFullScreenAdGUI) BlockGameInput(false);
    WithInstance::OnDestroy();
}

void FakeAds::OnUpdate() {
    Component::OnUpdate();
    UpdateFullScreenAdGUI();
}

void FakeAds::OnGui() {
    Component::OnGui();
    if (_isShowingFullScreenAdGUI) return DrawFullScreenAdGUI();
    if (!_pBannerShowing()) return;
    const Vec2 screen = Screen::Size();
    // On a screen 1080 high, the strip starts at 1016 and fills the last 64.
    if (Gui::Button({0, screen.y - FAKE_BANNER_HEIGHT, screen.x, FAKE_BANNER_HEIGHT}, "BANNER AD")) _onBannerClick();
}

Routine FakeAds::Prepare(StateField state, Callback<> onReady) {
    this->*state = EAdState::PREPARING;
    co_await WaitSeconds(_adPrepareTime);
    // Set before the callback, so that the callback can show the advert at once.
    this->*state = EAdState::READY;
    onReady();
}

void FakeAds::ShowInterstitial(Callback<> onShown, Callback<>, Callback<> onContinue) {
    ShowFullScreenAd(&FakeAds::_interstitialState, "interstitial", onShown, onContinue, {});
}

void FakeAds::ShowRewardVideo(Callback<> onShown, Callback<>, Callback<> onContinue, Callback<> onComplete) {
    ShowFullScreenAd(&FakeAds::_rewardVideoState, "rewardVideo", onShown, onContinue, onComplete);
}

void FakeAds::ShowFullScreenAd(StateField state, std::string text, Callback<> onShown, Callback<> onContinue,
                               Callback<> onComplete) {
    if (IsUnprepared(this->*state)) return Log::Error("[FakeAds] ShowInterstitial failed; not ready");
    // While the advert is already requested or on screen, the call ends here and runs none of its
    // callbacks.
    if (this->*state != EAdState::READY) return;
    this->*state = EAdState::SHOW_REQUESTED;
    const Callback<> onOpened(*this, [=, this] {
        this->*state = EAdState::SHOWING;
        BlockGameInput(true);
        onShown();
    });
    const Callback<> onClosed(*this, [=, this] {
        // READY again without a new preparation, and before the callbacks, so that onContinue may
        // ask for the next advert.
        this->*state = EAdState::READY;
        BlockGameInput(false);
        onContinue();
        onComplete();
    });
    BeginFullScreenAdGUI(std::move(text), onOpened, onClosed);
}

void FakeAds::ShowBanner(Callback<> onShown, Callback<> onClick) {
    if (IsUnprepared(_bannerState)) return Log::Error("[FakeAds] ShowBanner failed; not ready");
    // Set before the state check, so a call while the banner is showing replaces the click handler
    // without running onShown again.
    _onBannerClick = onClick;
    if (_bannerState != EAdState::READY) return;
    _bannerState = EAdState::SHOWING;
    onShown();
}

void FakeAds::BeginFullScreenAdGUI(std::string text, Callback<> onOpened, Callback<> onClosed) {
    if (_isShowingFullScreenAdGUI) return Log::Error("[FakeAds] BeginFullScreenAdGUI: Already showing full screen ad");
    _fullScreenAdGUIText = std::move(text);
    _onFullScreenAdGUIOpened = onOpened;
    _onFullScreenAdGUIClosed = onClosed;
    _fullScreenAdGUITimer = FAKE_AD_SECONDS;
    _isShowingFullScreenAdGUI = true;
}

void FakeAds::EndFullScreenAdGUI() {
    // Cleared before the callback, because BeginFullScreenAdGUI refuses while it is set.
    _isShowingFullScreenAdGUI = false;
    _onFullScreenAdGUIClosed.CallOnce();
}

void FakeAds::UpdateFullScreenAdGUI() {
    // Unscaled time lets the countdown run on while game time is slowed or stopped.
    if (_isShowingFullScreenAdGUI) _fullScreenAdGUITimer -= Clock::UnscaledDelta();
}

void FakeAds::DrawFullScreenAdGUI() {
    _onFullScreenAdGUIOpened.CallOnce();
    CheckCreateFullScreenAdGUIButtonStyle();
    const Vec2 screen = Screen::Size();
    const bool isClicked = Gui::Button({0, 0, screen.x, screen.y}, FullScreenLabel(), *_fullScreenAdGUIButtonStyle);
    // The whole screen is the button, but a click has no effect until the two seconds have run
    // out.
    if (isClicked && _fullScreenAdGUITimer <= 0) EndFullScreenAdGUI();
}

std::string FakeAds::FullScreenLabel() const {
    if (_fullScreenAdGUITimer <= 0) return _fullScreenAdGUIText;
    return _fullScreenAdGUIText + ": " + NumberText::Fixed(_fullScreenAdGUITimer + COUNTDOWN_ROUNDING, 0);
}

void FakeAds::CheckCreateFullScreenAdGUIButtonStyle() {
    if (_fullScreenAdGUIButtonStyle) return;
    // The optional holds a copy, so the changes below leave Gui::BUTTON as it is.
    _fullScreenAdGUIButtonStyle = Gui::BUTTON;
    _fullScreenAdGUIButtonStyle->textColour = {1, 1, 1, 1};
    _fullScreenAdGUIButtonStyle->fontSize = FAKE_AD_FONT_SIZE;
}

void FakeAds::BlockGameInput(bool wantBlocked) { UIInputBlocker::RequestInputBlocked(wantBlocked, *this, 0); }

}  // namespace TovixEngine::Ads
