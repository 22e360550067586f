#include "ui/input/AnalogDpad.h"

#include "platform/input/InputAxes.h"

void AnalogDpad::OnUpdate() {
    const float horizontal = InputAxes::Value(_horzAxis), vertical = InputAxes::Value(_vertAxis);
    _up.Update(vertical >= _pressValueThreshold);
    _down.Update(vertical <= -_pressValueThreshold);
    _left.Update(horizontal <= -_pressValueThreshold);
    _right.Update(horizontal >= _pressValueThreshold);

    _up.Tell(_pOnJustPressedUp, _pOnJustReleasedUp);
    _down.Tell(_pOnJustPressedDown, _pOnJustReleasedDown);
    _left.Tell(_pOnJustPressedLeft, _pOnJustReleasedLeft);
    _right.Tell(_pOnJustPressedRight, _pOnJustReleasedRight);
}

void AnalogDpad::Direction::Update(bool isPressedNow) {
    wasPressed = isPressed;
    isPressed = isPressedNow;
}

void AnalogDpad::Direction::Tell(Event<>& onJustPressed, Event<>& onJustReleased) const {
    if (IsJustPressed()) onJustPressed.Raise();
    if (IsJustReleased()) onJustReleased.Raise();
}
