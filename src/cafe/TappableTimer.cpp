#include "cafe/TappableTimer.h"

#include <algorithm>

#include "cafe/CafeController.h"
#include "cafe/bubbles/Popup.h"
#include "flow/GameController.h"
#include "gamedata/GameData.h"
#include "platform/frame/Clock.h"
#include "screens/hud/ScreenCafeRoot.h"
#include "tutorial/FtueController.h"

namespace {
void PlayFinalPopEffect(const Popup& popup) {
    constexpr Vec3 OFFSET{0, 0.02f, 0};
    if (const Ref<ScreenCafeRoot> screen = ScreenCafeRoot::_pInstance())
        screen->PlayTapAnywhereAnimation(popup._pTapPosition() + OFFSET);
}
}  // namespace

void TappableTimer::RunDown(float seconds) {
    if (!FtueController::_pBlockPopupFill()) _eventTimer -= seconds;
}

bool TappableTimer::CatchUpWithTaps(const Ref<Popup>& popup) {
    const float seconds = Clock::Delta();
    if (_eventTimer > _boostedEventTimer)
        _eventTimer = std::max(_boostedEventTimer, _eventTimer - seconds * PROGRESS_TIMER_CATCH_UP_SPEED);
    _boostedEventTimer = std::min(_boostedEventTimer, _eventTimer);
    _lastPopupTapTime -= seconds;
    if (_eventTimer > 0) return false;
    if (_lastPopupTapTime > 0 && popup) PlayFinalPopEffect(*popup);
    return true;
}

bool TappableTimer::Tap() {
    const Ref<GameData> data = GameController::_pGameData();
    if (!data || !CafeController::_pExists()) return false;
    _lastPopupTapTime = PLAY_FINAL_POP_EFFECT_THRESHOLD;
    _boostedEventTimer -= _jobTime * data->_pPopupTapPercentage() / 100;
    return true;
}
