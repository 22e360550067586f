#include "flow/camera/CameraBlend.h"

#include <algorithm>

#include "platform/world/Camera.h"

namespace TovixEngine {

CameraBlend::CameraBlend(Camera& camera, const CameraState& start, const CameraState& target, float duration,
                         Easing::EaseType easeType, Callback<> onComplete)
    : _blendCamera(camera),
      _duration(duration),
      _easeType(easeType),
      _onComplete(std::move(onComplete)),
      _startState(start),
      _targetState(target),
      _blendState(start) {
    _blendState.CopyTo(camera);
}

void CameraBlend::Update(float dt) {
    _clock = std::min(_clock + dt, _duration);
    const float fraction = _duration > 0 ? Easing::Ease(_easeType, _clock, _duration, 0.0f, 1.0f) : 1;
    _blendState.Lerp(_startState, _targetState, fraction);
    _blendState.CopyTo(*_blendCamera);
    if (_clock >= _duration) _onComplete();
}

void CameraBlend::Update(const Camera& targetCamera, float dt) {
    _targetState.CopyFrom(targetCamera);
    Update(dt);
}

}  // namespace TovixEngine
