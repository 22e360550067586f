/*
 * Moves the mascot along two curves, read at a progress that runs from 0 to 1. Trigger fits the
 * horizontal curve to the given edges and starts a flight, and OnUpdate advances it. It ends on
 * reaching 1, by a tap or when the café is left; the first two raise _OnExitScreen, the last does
 * not.
 */
#include "screens/overlays/adverts/MrToast.h"

#include "cafe/CafeController.h"
#include "cafe/CafeSound.h"
#include "flow/GameController.h"
#include "flow/camera/CameraController.h"
#include "gamedata/GameData.h"
#include "platform/base/Random.h"
#include "platform/frame/Clock.h"
#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"
#include "platform/ui/Button.h"
#include "platform/ui/UiRect.h"
#include "tutorial/FtueController.h"
#include "ui/haptics/HapticManager.h"

REGISTER(MrToast)

void MrToast::OnCreate() {
    Component::OnCreate();
    CafeController::_OnExitCafe->Add<&MrToast::CafeManagerInScene_OnExitCafe>(*this);
    _rectTransform = UiRect::Of(Object());
    HideToast();
}

void MrToast::Trigger(float startPosX, float endPosX, float startPosMinY, float startPosMaxY) {
    _startPosX = startPosX + POS_OFFSET_MARGIN_X;
    _endPosX = endPosX - POS_OFFSET_MARGIN_X;
    _startPosMinY = startPosMinY;
    _startPosMaxY = startPosMaxY;
    // The curve needs at least four keys. For edges at 500 and -500, keys 0 and 3 become 680 and
    // -680.
    _animationCurveX.keys.at(START_KEY).value = _startPosX;
    _animationCurveX.keys.at(END_KEY).value = _endPosX;
    _animationProgress = 0;
    ResetPosition();
    Object().SetActive(true);
    if (_button) _button->SetInteractable(true);
    _isActive = true;
    _isPressed = false;
}

void MrToast::ResetPosition() {
    _rectTransform->SetAnchoredPosition({_startPosX, Random::Range(_startPosMinY, _startPosMaxY)});
}

void MrToast::OnUpdate() {
    Component::OnUpdate();
    const Ref<GameData> data = GameController::_pGameData();
    if (!data || !_isActive) return;
    // At a toast speed of 1 a flight takes 1 / 0.05 = 20 seconds, at 2 it takes 10.
    _animationProgress += Clock::Delta() * data->_pToastMoveSpeed() * PROGRESS_PER_SECOND;
    _rectTransform->SetAnchoredPosition(
        {_animationCurveX.At(_animationProgress), _animationCurveY.At(_animationProgress)});
    if (_glowRect) {
        SceneObject& glow = _glowRect->Object();
        glow.SetLocalRotation(glow.LocalRotation() *
                              FromEuler({0, 0, GLOW_DEGREES_PER_SECOND * Clock::UnscaledDelta()}));
    }
    if (_animationProgress < 1) return;
    // Hidden before the event, so that a flight which a listener triggers is not hidden again.
    HideToast();
    _OnExitScreen->Raise();
}

void MrToast::HideToast() {
    Object().SetActive(false);
    _isActive = false;
}

void MrToast::OnBtnPressed() {
    // _isPressed stays set until the next Trigger, so one flight yields at most one press.
    if (FtueController::_pIsFtueModuleActive() || _isPressed) return;
    _isPressed = true;
    HideToast();
    CameraController::OnUIButtonPressed();
    HapticManager::DoHaptic(eHapticType::LIGHT_IMPACT);
    PlayCafeSound("INTERACT");
    _OnPressed->Raise();
    _OnExitScreen->Raise();
}

void MrToast::CafeManagerInScene_OnExitCafe(GameDefines::ECafe) {
    ResetPosition();
    HideToast();
}
