#pragma once

#include "platform/object/Component.h"

class SceneObject;

/// Keeps an element that stands in the world square to the camera's view.
class UILookAtCamera final : public Component {
public:
    void OnEnable() override;
    void OnUpdate() override;

private:
    void TakeMainCamera();

    Ref<SceneObject> _cameraTrans;

    FIELDS(Component)
};
