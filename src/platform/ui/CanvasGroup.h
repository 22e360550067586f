#pragma once

#include "platform/ui/UiPart.h"

/// Fades an element with all below it, or keeps its controls from being used.
class CanvasGroup final : public UiPart {
public:
    /// Multiplied by that of the groups above. Invisible elements still take presses.
    float Alpha() const { return _alpha; }
    void SetAlpha(float alpha) { _alpha = alpha; }
    /// Off: no control below responds. They keep their own flags, and still take the press from what lies behind.
    bool IsInteractable() const { return _isInteractable; }
    void SetInteractable(bool isInteractable) { _isInteractable = isInteractable; }
    /// Off: presses go through to what lies behind.
    bool TakesPresses() const { return _takesPresses; }
    void SetTakesPresses(bool takesPresses) { _takesPresses = takesPresses; }

    /// Whether all groups at and above the object let it respond.
    static bool AreInteractable(const SceneObject& object);

    Role GetRole() const override { return Role::GROUP; }

private:
    float _alpha = 1;
    bool _isInteractable = true;
    bool _takesPresses = true;

    FIELDS(UiPart, _alpha, _isInteractable, _takesPresses)
};
