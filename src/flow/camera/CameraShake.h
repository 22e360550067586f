#pragma once

#include "platform/base/Maths.h"
#include "platform/object/Component.h"

/// Lets an object tremble for a moment. It owns that object's place, so it belongs between the rig and the camera.
class CameraShake final : public Component {
public:
    void Shake() { _shakeDuration = SHAKE_SECONDS; }

    void OnCreate() override;
    void OnEnable() override;
    void OnUpdate() override;

private:
    static constexpr float SHAKE_SECONDS = 0.5f, DEFAULT_SHAKE_AMOUNT = 0.7f, DEFAULT_DECREASE_FACTOR = 1;

    /// Its own object when none is set.
    Ref<SceneObject> _camTransform;
    float _shakeDuration = 0;
    float _shakeAmount = DEFAULT_SHAKE_AMOUNT;
    float _decreaseFactor = DEFAULT_DECREASE_FACTOR;
    Vec3 _originalPos{0};

    FIELDS(Component, _camTransform, _shakeDuration, _shakeAmount, _decreaseFactor)
};
