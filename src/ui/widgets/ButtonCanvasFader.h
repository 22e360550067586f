#pragma once

#include "platform/object/Component.h"

class Button;
class CanvasGroup;

/// Dims the button beside it while that button's own flag says that it cannot be used.
class ButtonCanvasFader final : public Component {
public:
    void OnEnable() override;
    void OnUpdate() override;

private:
    float _disabledAlpha = 0.5f;
    Ref<Button> _btnParent;
    Ref<CanvasGroup> _canvasGroup;

    FIELDS(Component, _disabledAlpha)
};
