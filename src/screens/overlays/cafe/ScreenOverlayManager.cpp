/*
 * Shows a line of the manager's text in a panel that fades in, can be tapped away after a minimum
 * time, and fades out again. Closing only sets _isFadingOut; OnUpdate then lowers the alpha frame
 * by frame and ends the flow when it is low enough. Until then a new text can call the panel back.
 */
#include "screens/overlays/cafe/ScreenOverlayManager.h"

#include <algorithm>
#include <cmath>

#include "flow/camera/CameraController.h"
#include "platform/animation/ClipPlayer.h"
#include "platform/frame/Clock.h"
#include "platform/object/Registration.h"
#include "platform/ui/Button.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/RichText.h"
#include "screens/Elements.h"
#include "tutorial/ScreenOverlayFtue.h"

REGISTER(ScreenOverlayManager)

namespace {
// The fade slows down as it nears zero, so it is cut off here. At 60 frames a second each frame
// keeps about 87% of the alpha, which falls below 0.1 after 17 frames.
constexpr float FADED_OUT_ALPHA = 0.1f;
}  // namespace

void ScreenOverlayManager::SetManagerTextAndShowScreen(const std::string& text) {
    Elements::SetText(_managerText, text);
    _isFadingOut = false;
    // A panel that is already up gets neither the sound nor a new start of the minimum time, which
    // still counts from its first showing.
    if (_pIsShowing()) return;
    PlaySound("ADVISOR");
    ShowPopupOverlay(this);
}

void ScreenOverlayManager::RefreshText(const std::string& text) {
    Elements::Play(_textAnimation);
    Elements::SetText(_managerText, text);
}

void ScreenOverlayManager::OnShowScreen() {
    ScreenBaseProject::OnShowScreen();
    Elements::SetActive(_continue, false);
    Elements::SetActive(_outside, false);
    _shownTime = Clock::RealTime();
}

void ScreenOverlayManager::OnUpdate() {
    ScreenBaseProject::OnUpdate();
    UpdateFade();
    if (_continue && Clock::RealTime() > _shownTime + MIN_TIME_ON_SCREEN) _continue->SetActive(true);
    // A lesson may point at something while the manager speaks.
    const Ref<ScreenOverlayFtue> hand = ScreenOverlayFtue::_pInstance();
    // Decided anew each frame, because the pointing hand can come and go while the panel is up.
    Elements::SetActive(_outside, CanBeDismissed() && !(hand && hand->IsPointing()));
}

bool ScreenOverlayManager::CanBeDismissed() const {
    return !_isFadingOut && Clock::RealTime() >= _shownTime + MIN_TIME_ON_SCREEN;
}

void ScreenOverlayManager::UpdateFade() {
    if (!_canvasGroup) return;
    // Capped at 1 so that a long frame does not overshoot: 0.2 seconds would give a step of 1.6.
    const float step = std::min(Clock::Delta() * FADE_SPEED, 1.0f);
    _canvasGroup->SetAlpha(std::lerp(_canvasGroup->Alpha(), _isFadingOut ? 0.0f : 1.0f, step));
    if (_isFadingOut && _canvasGroup->Alpha() < FADED_OUT_ALPHA) EndFlow();
}

void ScreenOverlayManager::BtnOnClose() {
    if (!CanBeDismissed()) return;
    _OnCloseScreen->Raise();
    CameraController::OnUIButtonPressed();
    CloseScreen();
}

void ScreenOverlayManager::CloseScreen() {
    PlaySound("INTERACT");
    _isFadingOut = true;
}
