#include "ui/widgets/RotateToCamera.h"

#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"
#include "platform/world/Camera.h"

REGISTER(RotateToCamera)

void RotateToCamera::OnCreate() {
    Component::OnCreate();
    Turn();
}

/// While a scene is being created its camera is not switched on yet.
void RotateToCamera::OnStart() {
    Component::OnStart();
    if (!_hasTurned) Turn();
}

void RotateToCamera::Turn() {
    const Ref<Camera> camera = Camera::Main();
    if (!camera) return;
    Object().SetEuler({0, camera->Object().Euler().y, 0});
    _hasTurned = true;
}
