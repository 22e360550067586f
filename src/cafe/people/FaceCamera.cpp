#include "cafe/people/FaceCamera.h"

#include "platform/object/Registration.h"
#include "platform/world/Camera.h"

REGISTER(FaceCamera)

void FaceCamera::OnLateUpdate() {
    const Ref<Camera> camera = Camera::Main();
    if (!camera) return;
    const Quat rotation = camera->Object().Rotation();
    if (rotation == _cameraRotation && Object().PlaceVersion() == _placeVersion) return;
    Object().SetRotation(rotation);
    // The version changes only for a place that somebody has read.
    Object().WorldMatrix();
    _cameraRotation = rotation;
    _placeVersion = Object().PlaceVersion();
}
