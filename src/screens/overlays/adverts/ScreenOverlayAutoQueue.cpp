/*
 * Offers to run the auto queue of the current café for a while in return for a video. PayForVideo
 * starts a timed event under an id made from the café, and GetEventId gives other code the same id
 * to look it up by. ShowPanel swaps the offer for the collect panel after the advert.
 */
#include "screens/overlays/adverts/ScreenOverlayAutoQueue.h"

#include "flow/GameController.h"
#include "flow/TimedEventController.h"
#include "gamedata/CafeData.h"
#include "gamedata/GameData.h"
#include "gamedata/GlobalDefines.h"
#include "platform/object/Registration.h"
#include "platform/ui/Image.h"
#include "platform/ui/RichText.h"
#include "screens/Elements.h"
#include "screens/overlays/OverlayParts.h"
#include "services/analytics/ProjectAnalyticsFacade.h"
#include "services/lifecycle/OnApplicationPauseManager.h"

REGISTER(ScreenOverlayAutoQueue)

std::string ScreenOverlayAutoQueue::GetEventId(GameDefines::ECafe cafe) {
    // The café's text leads the id, so the countdowns of two cafés are kept apart.
    return EnumText(cafe) + GlobalDefines::AUTO_QUEUE_EVENT_ID;
}

void ScreenOverlayAutoQueue::OnShowScreen() {
    AdvertPopup::OnShowScreen();
    if (GameController::_pCurrentCafeData()) OverlayParts::ShowCafe(_txtCafeName, _imgFlag, {});
    if (const Ref<GameData> data = GameController::_pGameData()) {
        // This is the same duration that PayForVideo puts on the timer.
        OverlayParts::SetTextAndLayOut(
            _txtTime, GlobalDefines::TimeSpanToFormattedString(TimeSpan::FromSeconds(data->_pAutoQueueDuration())));
    }
}

void ScreenOverlayAutoQueue::ShowPanel(bool isAdWatched) {
    // The two panels take opposite states, so they are not shown together.
    Elements::SetActive(_mainPanel, !isAdWatched);
    Elements::SetActive(_collectPanel, isAdWatched);
}

void ScreenOverlayAutoQueue::PayForVideo() {
    const Ref<GameData> data = GameController::_pGameData();
    if (!data) return;
    TimedEventController::AddEventTimer(GetEventId(GameController::_pCurrentCafe()), data->_pAutoQueueDuration());
    ProjectAnalyticsFacade::OnRewardAdRewarded(ProjectAnalyticsFacade::EAdPlacement::AUTO_QUEUE,
                                               ProjectAnalyticsFacade::EAdBoostType::DOUBLE, 0);
    // The save is requested after the timer is added, so that it can include it.
    OnApplicationPauseManager::RequestSave();
}
