#pragma once

#include "core/maths/Easing.h"
#include "flow/camera/CameraState.h"
#include "platform/object/Callback.h"
#include "platform/object/Ref.h"

namespace TovixEngine {

/// Eases a camera from one state to another. Its owner updates it; the completion runs with every update from the end
/// on.
class CameraBlend {
public:
    CameraBlend(Camera& camera, const CameraState& start, const CameraState& target, float duration,
                Easing::EaseType easeType, Callback<> onComplete);

    void Update(float dt);
    /// Towards where that camera is now.
    void Update(const Camera& targetCamera, float dt);

private:
    Ref<Camera> _blendCamera;
    float _duration;
    Easing::EaseType _easeType;
    Callback<> _onComplete;
    CameraState _startState, _targetState, _blendState;
    float _clock = 0;
};

}  // namespace TovixEngine
