#pragma once

#include "platform/base/Plane.h"
#include "platform/object/Ref.h"

class Camera;

namespace TovixEngine {

class CameraUtils {
public:
    /// Where the camera sees the plane at that point of its viewport. False, and zero, when it does not.
    static bool ViewToWorldPositionOnPlane(Ref<Camera> camera, Vec2 viewportPoint, const Plane& plane,
                                           Vec3& worldPosition);
};

}  // namespace TovixEngine
