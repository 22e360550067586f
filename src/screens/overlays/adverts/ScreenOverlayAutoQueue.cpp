#include "screens/overlays/adverts/ScreenOverlayAutoQueue.h"

#include <fmt/format.h>

#include "flow/GameController.h"
#include "flow/TimedEventController.h"
#include "flow/camera/CameraController.h"
#include "gamedata/CafeData.h"
#include "gamedata/GameData.h"
#include "gamedata/GlobalDefines.h"
#include "platform/object/Registration.h"
#include "platform/ui/Image.h"
#include "platform/ui/RichText.h"
#include "screens/overlays/OverlayParts.h"
#include "services/ads/AdFacade.h"
#include "services/analytics/ProjectAnalyticsFacade.h"
#include "services/lifecycle/OnApplicationPauseManager.h"
#include "ui/widgets/AdButton.h"

REGISTER(ScreenOverlayAutoQueue)

void ScreenOverlayAutoQueue::OnCreate() {
    PopupScreen::OnCreate();
    if (!_pInstance()) _instance = this;
    if (_adButton) _adButton->_OnPressed.Add<&ScreenOverlayAutoQueue::OnAdButton>(*this);
}

void ScreenOverlayAutoQueue::OnDestroy() {
    if (_adButton) _adButton->_OnPressed.Remove<&ScreenOverlayAutoQueue::OnAdButton>(*this);
    PopupScreen::OnDestroy();
}

void ScreenOverlayAutoQueue::OnShowScreen() {
    PopupScreen::OnShowScreen();
    _isAdShowing = false;
    ShowPanel(false);
    if (GameController::_pCurrentCafeData()) OverlayParts::ShowCafe(_txtCafeName, _imgFlag, {});
    if (const Ref<GameData> data = GameController::_pGameData()) {
        OverlayParts::SetTextAndLayOut(
            _txtTime, GlobalDefines::TimeSpanToFormattedString(TimeSpan::FromSeconds(data->_pAutoQueueDuration())));
    }
}

void ScreenOverlayAutoQueue::ShowPanel(bool isAdWatched) {
    OverlayParts::SetActive(_mainPanel, !isAdWatched);
    OverlayParts::SetActive(_collectPanel, isAdWatched);
}

void ScreenOverlayAutoQueue::OnUpdate() {
    PopupScreen::OnUpdate();
    if (const auto adverts = TovixEngine::Ads::AdFacade::_pInstance()) {
        OverlayParts::SetActive(_buttonShine, adverts->_pRewardVideoReady());
    }
}

void ScreenOverlayAutoQueue::OnAdButton() {
    if (_isAdShowing || _isComplete) return;
    CameraController::OnUIButtonPressed();
    _isAdShowing = true;
    OverlayParts::WatchVideo("AutoQueue", "[ScreenOverlayAutoQueue] OnAdButton: Failed to show ad",
                             Callback<bool>(*this, [this](bool isRewarded) { OnAdOver(isRewarded); }));
}

void ScreenOverlayAutoQueue::OnAdOver(bool isRewarded) {
    if (!_isAdShowing) {
        // The popup has closed meanwhile, and has no button to collect with.
        if (isRewarded) StartAutoQueue();
        return;
    }
    _isAdShowing = false;
    if (isRewarded) {
        ShowPanel(true);
    } else {
        CloseScreen();
    }
}

void ScreenOverlayAutoQueue::OnBtnCollectReward() {
    if (_isComplete) return;
    StartAutoQueue();
    CloseScreen();
}

void ScreenOverlayAutoQueue::StartAutoQueue() {
    const Ref<GameData> data = GameController::_pGameData();
    if (!data) return;
    TimedEventController::AddEventTimer(
        fmt::format("{}{}", EnumText(GameController::_pCurrentCafe()), GlobalDefines::AUTO_QUEUE_EVENT_ID),
        data->_pAutoQueueDuration());
    ProjectAnalyticsFacade::OnRewardAdRewarded(ProjectAnalyticsFacade::EAdPlacement::AUTO_QUEUE,
                                               ProjectAnalyticsFacade::EAdBoostType::DOUBLE, 0);
    OnApplicationPauseManager::RequestSave();
}

void ScreenOverlayAutoQueue::CloseScreen() {
    _isAdShowing = false;
    PopupScreen::CloseScreen();
}
