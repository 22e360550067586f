#include "flow/camera/CameraState.h"

#include "platform/object/SceneObject.h"
#include "platform/world/Camera.h"

namespace TovixEngine {

void CameraState::CopyFrom(const Camera& camera) {
    _position = camera.Object().Position();
    _rotation = camera.Object().Rotation();
    _nearClip = camera.Nearest();
    _farClip = camera.Farthest();
    _fieldOfView = camera.FieldOfView();
}

void CameraState::CopyTo(Camera& camera) const {
    camera.Object().SetPosition(_position);
    camera.Object().SetRotation(_rotation);
    camera.SetRange(_nearClip, _farClip);
    camera.SetFieldOfView(_fieldOfView);
}

void CameraState::Lerp(const CameraState& start, const CameraState& end, float t) {
    _position = Blend(start._position, end._position, t);
    _rotation = Blend(start._rotation, end._rotation, t);
    _nearClip = Blend(start._nearClip, end._nearClip, t);
    _farClip = Blend(start._farClip, end._farClip, t);
    _fieldOfView = Blend(start._fieldOfView, end._fieldOfView, t);
}

}  // namespace TovixEngine
