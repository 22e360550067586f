#include "screens/overlays/adverts/ScreenOverlayAutoQueue.h"

#include <fmt/format.h>

#include "flow/GameController.h"
#include "flow/TimedEventController.h"
#include "gamedata/CafeData.h"
#include "gamedata/GameData.h"
#include "gamedata/GlobalDefines.h"
#include "platform/object/Registration.h"
#include "platform/ui/Image.h"
#include "platform/ui/RichText.h"
#include "screens/overlays/OverlayParts.h"
#include "services/analytics/ProjectAnalyticsFacade.h"
#include "services/lifecycle/OnApplicationPauseManager.h"

REGISTER(ScreenOverlayAutoQueue)

void ScreenOverlayAutoQueue::OnCreate() {
    AdvertPopup::OnCreate();
    if (!_pInstance()) _instance = this;
}

void ScreenOverlayAutoQueue::OnShowScreen() {
    AdvertPopup::OnShowScreen();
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

void ScreenOverlayAutoQueue::PayForVideo() {
    const Ref<GameData> data = GameController::_pGameData();
    if (!data) return;
    TimedEventController::AddEventTimer(
        fmt::format("{}{}", EnumText(GameController::_pCurrentCafe()), GlobalDefines::AUTO_QUEUE_EVENT_ID),
        data->_pAutoQueueDuration());
    ProjectAnalyticsFacade::OnRewardAdRewarded(ProjectAnalyticsFacade::EAdPlacement::AUTO_QUEUE,
                                               ProjectAnalyticsFacade::EAdBoostType::DOUBLE, 0);
    OnApplicationPauseManager::RequestSave();
}
