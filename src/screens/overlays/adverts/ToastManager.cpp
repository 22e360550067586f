#include "screens/overlays/adverts/ToastManager.h"

#include "cafe/CafeController.h"
#include "core/collections/CollectionExtensions.h"
#include "flow/GameController.h"
#include "gamedata/GameData.h"
#include "platform/frame/Clock.h"
#include "platform/object/Registration.h"
#include "platform/ui/UiRect.h"
#include "screens/overlays/adverts/MrToast.h"
#include "screens/overlays/adverts/ScreenOverlayAdPlacementBase.h"
#include "services/analytics/ProjectAnalyticsFacade.h"
#include "tutorial/FtueController.h"

REGISTER(ToastManager)

void ToastManager::OnCreate() {
    Component::OnCreate();
    MrToast::_OnExitScreen->Add<&ToastManager::ResetToast>(*this);
    MrToast::_OnPressed->Add<&ToastManager::OnToastPressed>(*this);
    CafeController::_OnExitCafe->Add<&ToastManager::OnExitCafe>(*this);
    ScreenOverlayAdPlacementBase::_OnScreenClosed->Add<&ToastManager::StopWaitingForClaim>(*this);
    _rectTransform = Get<UiRect>();
    Initialise();
}

void ToastManager::OnEnable() {
    Component::OnEnable();
    Initialise();
}

// ---- the schedule

void ToastManager::Initialise() {
    if (const Ref<GameData> data = GameController::_pGameData()) _intervalTime = data->_pToastInitialDelay();
}

void ToastManager::OnUpdate() {
    Component::OnUpdate();
    if (FtueController::_pIsFtueModuleActive() || _intervalTime <= 0) return;
    _intervalTime -= Clock::Delta();
    if (_intervalTime <= 0) ShowMrToast();
}

void ToastManager::ShowMrToast() {
    if (_isToastOnScreen) return;
    _isToastOnScreen = true;
    if (!_rectTransform || !_toast) return;
    const Vec2 half = _rectTransform->Size() * 0.5f;
    _toast->Trigger(half.x, -half.x, -half.y, half.y);
}

void ToastManager::ResetToast() {
    _isToastOnScreen = false;
    if (const Ref<GameData> data = GameController::_pGameData()) _intervalTime = data->_pToastCooldown();
}

// ---- the offer

void ToastManager::OnToastPressed() {
    ResetToast();
    const Ref<GameData> data = GameController::_pGameData();
    if (!data || data->_pToastAdPlacements().empty()) return;
    const GameDefines::EBoostType type = CollectionExtensions::GetRandom(data->_pToastAdPlacements());
    // Only what is collected in the popup that he has opened counts as his.
    if (ScreenOverlayAdPlacementBase::TryShowOffer(type))
        ScreenOverlayAdPlacementBase::_OnRewardClaimed->Add<&ToastManager::OnRewardClaimed>(*this);
    ProjectAnalyticsFacade::OnToastPressed(type);
}

void ToastManager::OnRewardClaimed(GameDefines::EBoostType type, double amount) {
    StopWaitingForClaim();
    ProjectAnalyticsFacade::OnToastClaimed(type, amount);
}

void ToastManager::StopWaitingForClaim() {
    ScreenOverlayAdPlacementBase::_OnRewardClaimed->Remove<&ToastManager::OnRewardClaimed>(*this);
}
