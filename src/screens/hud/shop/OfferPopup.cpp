/*
 * Runs an offer popup from its entrance clip to the end of its flow. Showing it locks the camera,
 * clears the closing flag and calls ShowOffer, which derived popups fill in. Dismissing leads to
 * CloseScreen, whose flag keeps later taps out while the exit clip runs.
 */
#include "screens/hud/shop/OfferPopup.h"

#include "flow/camera/CameraController.h"
#include "gamedata/GlobalDefines.h"
#include "platform/animation/ClipPlayer.h"
#include "platform/object/Registration.h"
#include "services/purchasing/PurchaseFacade.h"

REGISTER(OfferPopup)

void OfferPopup::OnCreate() {
    ScreenBaseProject::OnCreate();
    TovixEngine::Purchasing::PurchaseFacade::_pOnInitialised->Add<&OfferPopup::OnStoreConnected>(*this);
}

void OfferPopup::OnShowScreen() {
    ScreenBaseProject::OnShowScreen();
    LockCamera();
    _isClosingScreen = false;
    if (_anim) _anim->Play(ANIM_IN);
    ShowOffer();
}

void OfferPopup::OnStoreConnected() {
    if (_pIsShowing()) ShowOffer();
}

void OfferPopup::BtnOnDismiss() {
    if (_isClosingScreen) return;
    PlaySound(GlobalDefines::AUDIOGROUP_SFX_INTERACT);
    CameraController::OnUIButtonPressed();
    CloseScreen();
}

void OfferPopup::CloseScreen() {
    // The store may answer after the popup was ended from outside.
    if (!_anim || _isClosingScreen || !Object().IsActiveInScene()) return;
    // Started before the routine, whose wait would otherwise find nothing playing and end the flow
    // at once.
    _anim->Play(ANIM_OUT);
    _isClosingScreen = true;
    StartRoutine(EndFlowAfterAnimation());
}

Routine OfferPopup::EndFlowAfterAnimation() {
    co_await WaitWhile([this] { return _anim->IsPlaying(); });
    EndFlow();
}
