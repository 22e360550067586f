/*
 * Keeps a switch's state, its two pictures and its group's chosen toggle in step. Presses and code
 * both go through SetOn, which raises the event last.
 */
#include "platform/ui/Toggle.h"

#include "platform/object/Registration.h"
#include "platform/ui/ToggleGroup.h"

REGISTER(Toggle)

void Toggle::SetOn(bool isOn) {
    if (_isOn == isOn) return;
    _isOn = isOn;
    Show();
    if (_group) {
        const Ref<Toggle> before = _group->_chosen;
        if (isOn) {
            // Set before the old one goes off: its own SetOn(false) then finds another toggle
            // chosen and does not clear the choice.
            _group->_chosen = *this;
            if (before && before != Ref<Toggle>(*this)) before->SetOn(false);
        } else if (before == Ref<Toggle>(*this)) {
            _group->_chosen = {};
        }
    }
    _onChanged.Raise(isOn);
}

void Toggle::Show() {
    if (_whenOn) _whenOn->SetActive(_isOn);
    if (_whenOff) _whenOff->SetActive(!_isOn);
}

void Toggle::OnEnable() {
    Control::OnEnable();
    if (_isOn && _group) {
        // Of several that are on in a file, the first stays on.
        if (!_group->_chosen) _group->_chosen = *this;
        // Corrects the state without raising _onChanged.
        _isOn = _group->_chosen == Ref<Toggle>(*this);
    }
    Show();
}

void Toggle::OnPointerClick(const PointerEvent& event) {
    Control::OnPointerClick(event);
    if (!IsResponsive() || (_isOn && _group && !_group->AllowsNone())) return;
    SetOn(!_isOn);
}
