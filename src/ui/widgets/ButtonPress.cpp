#include "ui/widgets/ButtonPress.h"

#include "platform/animation/ClipPlayer.h"
#include "platform/frame/Clock.h"
#include "platform/object/Registration.h"
#include "platform/ui/Button.h"
#include "ui/sound/SoundFacade.h"

REGISTER(ButtonPress)

void ButtonPress::OnCreate() {
    Component::OnCreate();
    if (_button) _button->_onClick.Add<&ButtonPress::OnPress>(*this);
    if (_animation) _actionDelayTime = _animation->Length();
    _initScale = Object().LocalScale();
}

void ButtonPress::OnEnable() {
    Component::OnEnable();
    _timer = 0;
    _isPressed = false;
    if (_resetButtonScale) Object().SetLocalScale(_initScale);
    if (!_animation) return;
    _animation->Stop();
    _animation->Rewind();
}

void ButtonPress::OnPress() {
    if (_isPressed || _isAnyButtonPressed) return;
    if (!_soundGroup.empty() && SoundFacade::_pExists()) SoundFacade::_pInstance()->PlayOneShotSFX(_soundGroup);
    _instantAction.Raise();
    // The animation would not get to its end in time.
    if (Clock::Scale() < 1) return _action.Raise();
    if (_animation) _animation->Play();
    _isPressed = true;
    _isAnyButtonPressed = true;
    _startAnyButtonPressTime = Clock::RealTime();
    _timer = 0;
}

void ButtonPress::OnUpdate() {
    Component::OnUpdate();
    // Whoever holds the lock may have been switched off.
    if (_startAnyButtonPressTime < Clock::RealTime() - _actionDelayTime) _isAnyButtonPressed = false;
    if (!_isPressed) return;
    _timer += Clock::UnscaledDelta();
    if (_timer < _actionDelayTime) return;
    _action.Raise();
    _isPressed = false;
    _isAnyButtonPressed = false;
}
