#include "flow/camera/CameraShake.h"

#include "platform/base/Random.h"
#include "platform/frame/Clock.h"
#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"

REGISTER(CameraShake)

void CameraShake::OnCreate() {
    Component::OnCreate();
    if (!_camTransform) _camTransform = Object();
}

void CameraShake::OnEnable() {
    Component::OnEnable();
    _originalPos = _camTransform->LocalPosition();
}

void CameraShake::OnUpdate() {
    Component::OnUpdate();
    if (_shakeDuration > 0) {
        _camTransform->SetLocalPosition(_originalPos + Random::InSphere() * _shakeAmount);
        _shakeDuration -= Clock::Delta() * _decreaseFactor;
    } else {
        _shakeDuration = 0;
        _camTransform->SetLocalPosition(_originalPos);
    }
}
