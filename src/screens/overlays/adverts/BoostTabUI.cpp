#include "screens/overlays/adverts/BoostTabUI.h"

#include <utility>

#include "flow/GameController.h"
#include "flow/camera/CameraController.h"
#include "platform/animation/ClipPlayer.h"
#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"
#include "platform/ui/RichText.h"
#include "platform/ui/UiRect.h"
#include "screens/Elements.h"
#include "screens/overlays/adverts/BoostTabController.h"
#include "tutorial/FtueController.h"

REGISTER(BoostTabUI)

void BoostTabUI::OnCreate() {
    Component::OnCreate();
    _OnHideTab->Add<&BoostTabUI::OnHideTab>(*this);
}

void BoostTabUI::OnDisable() {
    Component::OnDisable();
    _isShown = false;
    _sequence.Kill();
}

void BoostTabUI::OnUpdate() {
    Component::OnUpdate();
    const Ref<BoostTabController> controller = BoostTabController::_pInstance();
    if (!controller) return;
    Elements::SetText(_txtExpiryTime, controller->GetActiveTabExpiryTimeFormatted().value_or(""));
    if (!_animation) return;
    _secondsRemaining = controller->GetActiveTabExpiryTimeSeconds();
    _animation->SetSpeed(ANIMATION_PULSE_NAME, _secondsRemaining > HURRY_SECONDS ? 1 : HURRY_PULSE_SPEED);
}

void BoostTabUI::Initialise() {
    _sequence.Kill();
    _isShown = _isActive = false;
    Object().SetActive(false);
}

void BoostTabUI::Show() {
    if (const Ref<SceneObject> parent = Object().Parent()) Object().SetSiblingIndex(parent->ChildCount() - 1);
    _isShown = true;
    _cafe = GameController::_pCurrentCafe();
    Elements::SetText(_txtExpiryTime, "0h 0m");
    if (!_buttonRect) return;
    // Silently: the end of a way out that still runs would switch the tab off.
    Tween::FinishAllSilentlyOf(*_buttonRect);
    _buttonRect->Object().SetLocalScale(Vec3(0));
    Tween::Scale(_buttonRect->Object(), 1, TAB_SHOW_DURATION).Eased(Ease::OUT_BOUNCE);
}

void BoostTabUI::Hide(Callback<> onHideComplete) {
    // The end of a way out moves the tabs behind, so one that is not there must not begin it.
    if (!std::exchange(_isShown, false) || !_buttonRect) return;
    Tween::FinishAllSilentlyOf(*_buttonRect);
    _sequence = Tween::Scale(_buttonRect->Object(), 0, TAB_HIDE_DURATION).OnComplete(*this, [this, onHideComplete] {
        Object().SetActive(false);
        onHideComplete();
        _OnHideTab->Raise(Object().SiblingIndex());
    });
}

void BoostTabUI::OnPressed() {
    if (FtueController::_pBlockAdsAndBoosts()) return;
    BoostTabController::_OnTabPressed->Raise(*this);
    CameraController::OnUIButtonPressed();
}

/// The tabs behind one that has gone slide into their new places.
void BoostTabUI::OnHideTab(int index) {
    if (!(_isShown || _isActive) || Object().SiblingIndex() <= index || !_buttonRect) return;
    // A slide that still runs has not reached the place that this one must return to.
    _sequence.FinishSilently();
    const Vec2 place = _buttonRect->AnchoredPosition();
    _buttonRect->SetAnchoredPosition({place.x, -_buttonRect->Height()});
    _sequence =
        Tween::To<&UiRect::AnchoredPosition, &UiRect::SetAnchoredPosition>(*_buttonRect, place, TAB_MOVE_DURATION);
}
