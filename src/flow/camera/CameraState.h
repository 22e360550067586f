#pragma once

#include "platform/base/Maths.h"

class Camera;

namespace TovixEngine {

/// A camera's pose in the world and its lens, at one moment.
class CameraState {
public:
    CameraState(const Camera& camera) { CopyFrom(camera); }

    Vec3 _pPosition() const { return _position; }
    void _pPosition(Vec3 value) { _position = value; }
    Quat _pRotation() const { return _rotation; }
    void _pRotation(Quat value) { _rotation = value; }
    float _pNearClip() const { return _nearClip; }
    void _pNearClip(float value) { _nearClip = value; }
    float _pFarClip() const { return _farClip; }
    void _pFarClip(float value) { _farClip = value; }
    float _pFieldOfView() const { return _fieldOfView; }
    void _pFieldOfView(float value) { _fieldOfView = value; }

    void CopyFrom(const CameraState& state) { *this = state; }
    void CopyFrom(const Camera& camera);
    void CopyTo(Camera& camera) const;
    /// Becomes the state that lies this fraction of the way between the two.
    void Lerp(const CameraState& start, const CameraState& end, float t);

private:
    Vec3 _position{0};
    Quat _rotation{1, 0, 0, 0};
    float _nearClip = 0, _farClip = 0, _fieldOfView = 0;
};

}  // namespace TovixEngine
