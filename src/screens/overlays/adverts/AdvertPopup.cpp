/*
 * Takes an offer through a video to a paid reward. OnAdButton asks for the video, OnAdOver turns a
 * watched one into a saved reward that waits, and Collect pays it and closes. _isAdShowing and
 * _isRewardWaiting are the shared state: a new video starts only while both are false.
 */
#include "screens/overlays/adverts/AdvertPopup.h"

#include <utility>

#include "cafe/CafeController.h"
#include "flow/GameController.h"
#include "flow/camera/CameraController.h"
#include "platform/object/Registration.h"
#include "screens/overlays/OverlayParts.h"
#include "screens/overlays/adverts/UncollectedReward.h"
#include "ui/widgets/AdButton.h"

REGISTER(AdvertPopup)

AdvertPopup::AdvertPopup(std::string placement, std::string refusalError)
    : _placement(std::move(placement)), _refusalError(std::move(refusalError)) {}

void AdvertPopup::OnCreate() {
    PopupScreen::OnCreate();
    if (_adButton) _adButton->_OnPressed.Add<&AdvertPopup::OnAdButton>(*this);
    CafeController::_OnEnterCafe->Add<&AdvertPopup::OnEnterCafe>(*this);
}

void AdvertPopup::OnShowScreen() {
    PopupScreen::OnShowScreen();
    _isAdShowing = false;
    _cafe = GameController::_pCurrentCafe();
    // A saved amount of 50 replaces _rewardAmount and brings up the collect panel at once. With
    // nothing saved, the amount stays as it was.
    const std::optional<double> uncollected = UncollectedAmount();
    _isRewardWaiting = uncollected.has_value();
    _rewardAmount = uncollected.value_or(_rewardAmount);
    ShowPanel(_isRewardWaiting);
}

void AdvertPopup::OnUpdate() {
    PopupScreen::OnUpdate();
    OverlayParts::UpdateVideoShine(_buttonShine);
}

void AdvertPopup::CloseScreen() {
    _isAdShowing = false;
    PopupScreen::CloseScreen();
}

// ---- the video

void AdvertPopup::OnAdButton() {
    if (_isAdShowing || _isComplete || _isRewardWaiting) return;
    CameraController::OnUIButtonPressed();
    _isAdShowing = true;
    OverlayParts::WatchVideo(_placement, _refusalError,
                             Callback<bool>(*this, [this](bool isRewarded) { OnAdOver(isRewarded); }));
}

void AdvertPopup::OnAdOver(bool isRewarded) {
    // Clearing the flag here, as CloseScreen does too, sends a true that follows a false into this
    // branch, where it is paid without a panel.
    if (!std::exchange(_isAdShowing, false) || !_pIsShowing()) {
        // The popup has closed meanwhile, and has no button to collect with.
        if (isRewarded) PayForVideo();
        return;
    }
    if (!isRewarded) return CloseScreen();
    _isRewardWaiting = true;
    ShowPanel(true);
    UncollectedReward::Remember(_placement, _rewardAmount);
}

void AdvertPopup::Collect() {
    if (_isComplete || !std::exchange(_isRewardWaiting, false)) return;
    // The flag and the saved entry go before the payment, so that a second tap cannot pay again.
    UncollectedReward::Forget(_placement);
    PayForVideo();
    CloseScreen();
}

// ---- a reward that outlasts the run

std::optional<double> AdvertPopup::UncollectedAmount() const { return UncollectedReward::Find(_placement); }

void AdvertPopup::OnEnterCafe(GameDefines::ECafe) {
    if (UncollectedAmount() && !_pIsShowing()) ShowPopupOverlay(*this);
}
