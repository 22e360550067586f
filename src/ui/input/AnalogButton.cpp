#include "ui/input/AnalogButton.h"

#include "platform/frame/Clock.h"
#include "platform/object/Registration.h"

namespace TovixEngine {

REGISTER(AnalogButton)

void AnalogButton::OnStart() {
    Component::OnStart();
    _core.SetParams(_params);
}

void AnalogButton::OnUpdate() {
    Component::OnUpdate();
    if (_oppositeButton && _oppositeButton->_buttonDown && !_buttonDown) _core.SetFullyUp();
    _core.Update(_buttonDown, Clock::Delta());
}

void AnalogButton::OnPressed() { SetDown(!_isToggle || !_buttonDown); }

void AnalogButton::OnReleased() {
    if (!_isToggle) SetDown(false);
}

void AnalogButton::SetDown(bool isDown) {
    _buttonDown = isDown;
    _core.Update(isDown, 0);
}

}  // namespace TovixEngine
