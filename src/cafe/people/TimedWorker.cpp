/*
 * Runs a timed job: StartJob sets the timer, AdvanceJob runs it down in each frame, and taps on
 * the popup reach it through BoostEventTime.
 */
#include "cafe/people/TimedWorker.h"

#include <utility>

#include "economy/buffs/CafeSpeedController.h"
#include "platform/frame/Clock.h"
#include "screens/hud/ScreenCafeRoot.h"

float TimedWorker::CafeSpeedFactor() {
    const Ref<CafeSpeedController> speed = CafeSpeedController::_pInstance();
    return static_cast<float>(speed ? speed->_pCafeSpeedLevel() + 1 : 1);
}

void TimedWorker::StartJob(float seconds) {
    _jobSpeed = seconds;
    _jobWorkTimer.Start(seconds);
}

bool TimedWorker::AdvanceJob(float speedMultiplier) {
    const float factor = CafeSpeedFactor();
    // At factor 3 a 1-second job would last a third of a second. It runs at 1 * 1.5 instead and
    // takes two thirds, as do all such short jobs without buffs or taps.
    const float rate = _jobSpeed <= factor ? _jobSpeed * SHORT_JOBS_PER_SECOND : factor;
    _jobWorkTimer.RunDown(Clock::Delta() * speedMultiplier * rate);
    return _jobWorkTimer.CatchUpWithTaps(_popup);
}

void TimedWorker::BoostEventTime() {
    if (_jobWorkTimer.Tap()) OnJobBoosted();
}

Ref<Popup> TimedWorker::ShowJobPopup(Popup::EPopupType type, const std::string& text) {
    if (_popup) return {};
    _popup = ScreenCafeRoot::_pInstance()->DisplayPopup();
    if (!_popup) return {};
    _popup->Setup(this, PopupPosition(), type, Callback<>::To<&TimedWorker::BoostEventTime>(*this), text);
    _popup->Show();
    return _popup;
}

void TimedWorker::MovePopupOverhead() {
    if (_popup) _popup->UpdatePopupWorldPosition(PopupPosition());
}

void TimedWorker::RemovePopup() {
    // The member is emptied first, so a new popup can be shown while this one is still going away.
    if (const Ref<Popup> popup = std::exchange(_popup, {})) popup->Remove(POPUP_REMOVAL_SECONDS);
}
