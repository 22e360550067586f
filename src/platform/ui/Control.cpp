/*
 * Keeps a control's pressed state and derives its movement from the unscaled clock, so nothing has
 * to run per frame. The pointer hooks lead to SetPressed, which notes where and when a movement
 * starts, and PressAmount works out the rest when asked. The selection is shared by all controls.
 */
#include "platform/ui/Control.h"

#include <cmath>

#include "platform/base/PerRun.h"
#include "platform/frame/Clock.h"
#include "platform/object/Registration.h"
#include "platform/ui/CanvasGroup.h"

REGISTER(Control)

namespace {
struct Selection {
    Ref<Control> control;
    long long frame = -1;
};
PerRun<Selection> selection;

constexpr float DOWN_SECONDS = 0.05f, UP_SECONDS = 0.18f;

/// Goes a little beyond 1 before it gets there.
float WithSpring(float share) {
    constexpr float BEYOND = 1.7f;
    const float back = share - 1;
    // 0 gives 0 and 1 gives 1, but 0.5 already gives 1.0875.
    return 1 + back * back * ((BEYOND + 1) * back + BEYOND);
}
}  // namespace

void Control::SetInteractable(bool isInteractable) {
    if (_isInteractable == isInteractable) return;
    _isInteractable = isInteractable;
    if (!isInteractable) SetPressed(false);
}

bool Control::IsResponsive() const { return _isInteractable && CanvasGroup::AreInteractable(Object()); }

void Control::SetPressed(bool isPressed) {
    if (_isPressed == isPressed) return;
    // Read before the time and the flag change, so that a control let go halfway comes up from
    // there without a jump.
    _pressedFrom = PressAmount();
    _changedAt = Clock::UnscaledTime();
    _isPressed = isPressed;
}

float Control::PressAmount() const {
    if (_changedAt < 0) return 0;
    const auto passed = static_cast<float>(Clock::UnscaledTime() - _changedAt);
    const float goal = _isPressed ? 1 : 0, seconds = _isPressed ? DOWN_SECONDS : UP_SECONDS;
    if (passed >= seconds) return goal;
    return _pressedFrom + (goal - _pressedFrom) * (_isPressed ? passed / seconds : WithSpring(passed / seconds));
}

Ref<Control> Control::Selected() { return selection->control; }
void Control::Select() { *selection = {*this, Clock::Frame()}; }
void Control::ClearSelection() { selection->control = {}; }
bool Control::WasSelectedNow() { return selection->frame == Clock::Frame(); }

void Control::OnDisable() {
    // Not through SetPressed: it is up at once, without a movement or an _onUp.
    _isPressed = false;
    _changedAt = -1;
    UiPart::OnDisable();
}

void Control::OnPointerDown(const PointerEvent& event) {
    UiPart::OnPointerDown(event);
    if (!IsResponsive()) return;
    Select();
    SetPressed(true);
    _onDown.Raise();
}

void Control::OnPointerUp(const PointerEvent& event) {
    UiPart::OnPointerUp(event);
    // After sliding off or being switched off it is up already, and _onUp stays silent.
    if (!_isPressed) return;
    SetPressed(false);
    _onUp.Raise();
}

// A finger that slides off lets it come up, and presses it again when it returns, unless it drags something else by
// now.
void Control::OnPointerExit(const PointerEvent& event) {
    UiPart::OnPointerExit(event);
    SetPressed(false);
}

void Control::OnPointerEnter(const PointerEvent& event) {
    UiPart::OnPointerEnter(event);
    // The touch must have begun here, and must not be dragging unless this class handles drags
    // itself.
    const bool isMine =
        event.pressed == Ref<SceneObject>(Object()) && (!event.isDragging || ClassTraits().hasDragHooks);
    if (isMine && IsResponsive()) SetPressed(true);
}
