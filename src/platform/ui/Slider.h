#pragma once

#include "platform/ui/Control.h"

class Image;

/// A value to drag. When it is not interactable, a bar that shows one, and presses go to what lies behind.
class Slider final : public Control {
public:
    float Value() const { return _value; }
    /// Kept in the range, so set that first. Raises the event when that is a change.
    void SetValue(float value);
    void SetRange(float min, float max);
    /// The value's place in the range, 0 to 1.
    float Share() const;
    SceneEvent<float> _onChanged;

    Presses GetPresses() const override { return IsInteractable() ? Presses::TAKEN : Presses::IGNORED; }
    void OnEnable() override;
    void OnPointerDown(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnFieldsChanged() override { Show(); }

private:
    void Follow(const PointerEvent& event);
    void Show();

    float _min = 0, _max = 1, _value = 0;
    bool _isWhole = false;
    /// Filled as far as the value goes.
    Ref<Image> _fill;
    /// Moves from the left to the right end of its parent.
    Ref<UiRect> _handle;

    FIELDS(Control, _min, _max, _value, _isWhole, _fill, _handle, _onChanged)
    HANDLERS(SetValue)
};
