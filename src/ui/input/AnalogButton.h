#pragma once

#include "platform/object/Component.h"
#include "ui/input/AnalogButtonCore.h"

namespace TovixEngine {

/// A button whose value rises while it is held and falls when it is let go, like a pedal. A PointerListener beside it
/// calls the two handlers.
class AnalogButton final : public Component {
public:
    void OnPressed();
    void OnReleased();
    float _pValue() const { return _core._pValue(); }

    void OnStart() override;
    void OnUpdate() override;

private:
    void SetDown(bool isDown);

    AnalogButtonParams _params;
    /// While that one is held and this one is not, this one is fully up at once.
    Ref<AnalogButton> _oppositeButton;
    AnalogButtonCore _core;
    bool _buttonDown = false;
    /// Stays down until the next press.
    bool _isToggle = false;

    FIELDS(Component, _params, _oppositeButton, _isToggle)
    HANDLERS(OnPressed, OnReleased)
};

}  // namespace TovixEngine
