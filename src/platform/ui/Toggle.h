#pragma once

#include "platform/ui/Control.h"

class ToggleGroup;

/// A switch, or one of several choices.
class Toggle final : public Control {
public:
    bool IsOn() const { return _isOn; }
    /// Raises the event when that is a change. In a group, the others go off.
    void SetOn(bool isOn);
    SceneEvent<bool> _onChanged;

    void OnEnable() override;
    void OnPointerClick(const PointerEvent& event) override;
    void OnFieldsChanged() override { Show(); }

private:
    void Show();

    bool _isOn = false;
    Ref<ToggleGroup> _group;
    /// Shown while it is on, and while it is off.
    Ref<SceneObject> _whenOn, _whenOff;

    FIELDS(Control, _isOn, _group, _whenOn, _whenOff, _onChanged)
    HANDLERS(SetOn)
};
