#include "screens/PopupScreen.h"

#include "flow/camera/CameraController.h"
#include "platform/animation/ClipPlayer.h"
#include "platform/object/Registration.h"
#include "platform/ui/Button.h"

REGISTER(PopupScreen)

void PopupScreen::OnShowScreen() {
    ScreenBaseProject::OnShowScreen();
    LockCamera();
    _isComplete = false;
    if (_screenAnim) _screenAnim->Play(SCREEN_ANIMATION_IN);
}

void PopupScreen::OnUpdate() {
    ScreenBaseProject::OnUpdate();
    if (_isComplete && !(_screenAnim && _screenAnim->IsPlaying())) EndFlow();
}

void PopupScreen::OnClickCloseBtn() {
    if (_isComplete) return;
    PlaySound("INTERACT");
    CameraController::OnUIButtonPressed();
    CloseScreen();
}

void PopupScreen::CloseScreen() {
    _isComplete = true;
    if (_screenAnim) _screenAnim->Play(SCREEN_ANIMATION_OUT);
    LockCamera(false);
}
