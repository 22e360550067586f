#include "cafe/people/TimedWorker.h"

#include <algorithm>
#include <utility>

#include "cafe/CafeController.h"
#include "economy/buffs/CafeSpeedController.h"
#include "flow/GameController.h"
#include "gamedata/GameData.h"
#include "platform/frame/Clock.h"
#include "screens/hud/ScreenCafeRoot.h"
#include "tutorial/FtueController.h"

float TimedWorker::CafeSpeedFactor() {
    const Ref<CafeSpeedController> speed = CafeSpeedController::_pInstance();
    return static_cast<float>(speed ? speed->_pCafeSpeedLevel() + 1 : 1);
}

void TimedWorker::StartJob(float seconds) { _jobWorkTimer = _jobSpeed = _boostedJobTimer = seconds; }

bool TimedWorker::AdvanceJob(float speedMultiplier) {
    const float seconds = Clock::Delta();
    if (!FtueController::_pBlockPopupFill()) {
        const float factor = CafeSpeedFactor();
        const float rate = _jobSpeed <= factor ? _jobSpeed * SHORT_JOBS_PER_SECOND : factor;
        _jobWorkTimer -= seconds * speedMultiplier * rate;
    }
    if (_jobWorkTimer > _boostedJobTimer) {
        _jobWorkTimer = std::max(_boostedJobTimer, _jobWorkTimer - seconds * PROGRESS_TIMER_CATCH_UP_SPEED);
    }
    _boostedJobTimer = std::min(_boostedJobTimer, _jobWorkTimer);
    _lastPopupTapTime -= seconds;

    if (_jobWorkTimer > 0) return false;
    if (_lastPopupTapTime >= 0) PlayFinalTapEffect();
    return true;
}

void TimedWorker::BoostEventTime() {
    const Ref<GameData> data = GameController::_pGameData();
    if (!data || !CafeController::_pExists()) return;
    _lastPopupTapTime = PLAY_FINAL_POP_EFFECT_THRESHOLD;
    _boostedJobTimer -= _jobSpeed * data->_pPopupTapPercentage() / 100;
    OnJobBoosted();
}

void TimedWorker::PlayFinalTapEffect() const {
    const Ref<ScreenCafeRoot> root = ScreenCafeRoot::_pInstance();
    if (root && _popup) root->PlayTapAnywhereAnimation(_popup->_pTapPosition() + FINAL_TAP_EFFECT_OFFSET);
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
    if (const Ref<Popup> popup = std::exchange(_popup, {})) popup->Remove(POPUP_REMOVAL_SECONDS);
}
