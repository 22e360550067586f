#pragma once

#include "platform/object/Component.h"
#include "platform/object/SceneEvent.h"

/// Hands taps on the hit boxes of its object, and of those below it, to the handlers that a file binds.
class TapTarget final : public Component {
public:
    SceneEvent<> _onPressed;

    void OnPointerClick(const PointerEvent&) override { _onPressed.Raise(); }

    FIELDS(Component, _onPressed)
};
