#include "flow/camera/CameraUtils.h"

#include "platform/world/Camera.h"

namespace TovixEngine {

bool CameraUtils::ViewToWorldPositionOnPlane(Ref<Camera> camera, Vec2 viewportPoint, const Plane& plane,
                                             Vec3& worldPosition) {
    worldPosition = Vec3(0);
    if (!camera) return false;
    const Ray ray = camera->RayThroughViewport(viewportPoint);
    const std::optional<float> distance = plane.Raycast(ray.origin, ray.direction);
    if (distance) worldPosition = ray.origin + ray.direction * *distance;
    return distance.has_value();
}

}  // namespace TovixEngine
