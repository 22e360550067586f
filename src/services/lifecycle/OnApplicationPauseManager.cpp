#include "services/lifecycle/OnApplicationPauseManager.h"

#include <algorithm>
#include <utility>

#include "persistence/SaveManager.h"
#include "platform/frame/Clock.h"
#include "platform/object/Registration.h"
#include "services/lifecycle/SessionFacade.h"

REGISTER(OnApplicationPauseManager)

void OnApplicationPauseManager::RequestSave() {
    _schedule->nextSaveTime = std::min(_schedule->nextSaveTime, Clock::RealTime() + SECONDS_TO_REQUESTED_SAVE);
}

bool OnApplicationPauseManager::SaveNow() {
    if (_schedule->isAway) {
        // The pause has written everything. New time stamps would swallow the time away before it is counted.
        RequestSave();
        return false;
    }
    // Asked from inside a save callback: the file must not be written with half of the game in it.
    if (std::exchange(_schedule->isSaving, true)) return false;
    _saveCallbacks->Run();
    _schedule->isSaving = false;
    _schedule->nextSaveTime = Clock::RealTime() + SECONDS_BETWEEN_SAVES;
    return SaveManager::SaveAll();
}

// Late, so that everything is saved as the frame has left it.
void OnApplicationPauseManager::OnLateUpdate() {
    Component::OnLateUpdate();
    if (Clock::RealTime() >= _schedule->nextSaveTime) SaveNow();
}

void OnApplicationPauseManager::OnAppPause(bool isPaused) {
    Component::OnAppPause(isPaused);
    if (isPaused) {
        _isPausingForAd = TovixEngine::SessionFacade::_pIsShowingFullScreenAd();
        _isMakingPurchase = TovixEngine::SessionFacade::_pIsMakingPurchase();
    }
    if (_isPausingForAd || _isMakingPurchase) {
        // No frame runs until the player is back, so a save that was requested just now would have to wait as long.
        if (isPaused) SaveNow();
    } else if (isPaused) {
        Pause();
    } else {
        Resume();
    }
}

void OnApplicationPauseManager::OnAppFocus(bool hasFocus) {
    Component::OnAppFocus(hasFocus);
    if (!hasFocus) SaveNow();
}

// Also under an advert or a purchase: nothing comes back after a quit.
void OnApplicationPauseManager::OnAppQuit() {
    Component::OnAppQuit();
    Pause();
}

void OnApplicationPauseManager::Pause() {
    if (_schedule->isAway) return;
    _schedule->isAway = true;
    _pauseCallbacks->Run();
}

void OnApplicationPauseManager::Resume() {
    _resumeCallbacks->Run();
    _schedule->isAway = false;
}
