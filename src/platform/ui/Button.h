#pragma once

#include "platform/ui/Control.h"

/// Something to press. Its picture is an Image on the same object, what is on it lies below.
class Button : public Control {
public:
    /// It was pressed and let go, while it responds.
    SceneEvent<> _onClick;
    /// As if it had been pressed, whether it responds or not.
    void Click() { _onClick.Raise(); }

    void OnPointerClick(const PointerEvent& event) override;

    FIELDS(Control, _onClick)
    HANDLERS(Click)
};
