#include "ui/widgets/UILookAtCamera.h"

#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"
#include "platform/world/Camera.h"

REGISTER(UILookAtCamera)

void UILookAtCamera::OnEnable() {
    Component::OnEnable();
    TakeMainCamera();
}

void UILookAtCamera::OnUpdate() {
    Component::OnUpdate();
    if (!_cameraTrans) TakeMainCamera();
    if (_cameraTrans) Object().SetRotation(LookRotation(_cameraTrans->Forward(), _cameraTrans->Up()));
}

void UILookAtCamera::TakeMainCamera() {
    if (const Ref<Camera> camera = Camera::Main()) _cameraTrans = camera->Object();
}
