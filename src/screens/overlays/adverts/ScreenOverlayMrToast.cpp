/*
 * Offers a fixed sum of money for a video, then shrinks its panel and ends the flow. OnBtnAd
 * starts the video, OnAdOver pays if it was earned, and CloseScreen follows in either case.
 * _isAdShowing blocks a second video and _isComplete a second close; both are cleared at each
 * showing that finds the game data and the café controller. Leaving the café ends the screen at
 * once, without the shrinking.
 */
#include "screens/overlays/adverts/ScreenOverlayMrToast.h"

#include "cafe/CafeController.h"
#include "economy/currency/CurrencyController.h"
#include "flow/GameController.h"
#include "flow/camera/CameraController.h"
#include "gamedata/GameData.h"
#include "platform/frame/Tween.h"
#include "platform/object/Registration.h"
#include "platform/ui/RichText.h"
#include "platform/ui/UiRect.h"
#include "screens/Elements.h"
#include "screens/overlays/OverlayParts.h"
#include "services/ads/ProjectAdFacade.h"
#include "services/analytics/ProjectAnalyticsFacade.h"
#include "services/lifecycle/OnApplicationPauseManager.h"
#include "ui/AmountTexts.h"

REGISTER(ScreenOverlayMrToast)

void ScreenOverlayMrToast::OnCreate() {
    WithInstance::OnCreate();
    CafeController::_OnExitCafe->Add<&ScreenOverlayMrToast::OnExitCafe>(*this);
}

void ScreenOverlayMrToast::OnShowScreen() {
    ScreenBaseProject::OnShowScreen();
    if (!GameController::_pGameData() || !CafeController::_pExists()) return;
    _isAdShowing = _isComplete = false;
    if (_mainPanel) {
        // Closing shrinks the panel to nothing, so a new showing must stop any tween still running
        // and restore the full size. Otherwise the panel would stay invisible, or an old tween
        // would go on shrinking it.
        Tween::KillAllOf(*_mainPanel);
        _mainPanel->Object().SetLocalScale(Vec3(1));
    }
    Elements::SetText(_moneyText, AmountText(_rewardAmount));
    // Must follow the new text, whose width the layout depends on.
    if (_cashRect) _cashRect->RebuildLayout();
}

void ScreenOverlayMrToast::OnBtnAd() {
    // The last test also covers an advert that was started elsewhere.
    if (_isAdShowing || _isComplete || ProjectAdFacade::_pIsAdUnderWay()) return;
    PlaySound("INTERACT");
    CameraController::OnUIButtonPressed();
    _isAdShowing = true;
    OverlayParts::WatchVideo("MrToast", "[ScreenOverlayMrToast] OnBtnAd: Failed to show ad",
                             Callback<bool>(*this, [this](bool isRewarded) { OnAdOver(isRewarded); }));
}

void ScreenOverlayMrToast::OnAdOver(bool isRewarded) {
    // Cleared for a failed video as well as for one watched to its end.
    _isAdShowing = false;
    if (isRewarded) {
        GiveReward();
        ProjectAnalyticsFacade::OnRewardAdRewarded(ProjectAnalyticsFacade::EAdPlacement::FLOATING,
                                                   ProjectAnalyticsFacade::EAdBoostType::NULL_, _rewardAmount);
    }
    CloseScreen();
}

void ScreenOverlayMrToast::GiveReward() {
    if (!CurrencyController::_pExists()) return;
    CurrencyController::_pInstance()->AddMoney(_rewardAmount, GameDefines::EAddCurrencyReason::MR_TOAST, true);
    PlaySound("CASH");
    // Requested after the money is added, so that the save can include it.
    OnApplicationPauseManager::RequestSave();
}

void ScreenOverlayMrToast::CloseScreen() {
    if (_isComplete) return;
    // Set before the tween starts, so that another press during the half second of shrinking does
    // nothing.
    _isComplete = true;
    if (_mainPanel) {
        // The flow ends when the panel has shrunk; without a panel there is nothing to wait for,
        // and it ends at once.
        Tween::Scale(_mainPanel->Object(), 0, CLOSE_SECONDS).OnComplete(*this, [this] { EndIfShowing(); });
    } else {
        EndIfShowing();
    }
    CameraController::OnUIButtonPressed();
}

void ScreenOverlayMrToast::EndIfShowing() {
    // The café may be left while the panel is shrinking, and then the tween's callback can find
    // the screen already gone.
    if (_pIsShowing()) EndFlow();
}
