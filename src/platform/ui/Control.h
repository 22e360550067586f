#pragma once

#include "platform/object/SceneEvent.h"
#include "platform/ui/UiPart.h"

/// The base of all that the player can use: buttons, toggles, sliders, text fields. Its whole rectangle takes presses,
/// also while it does not respond.
class Control : public UiPart {
public:
    /// The control's own flag.
    bool IsInteractable() const { return _isInteractable; }
    void SetInteractable(bool isInteractable);
    /// Its own flag, and those of all groups above.
    bool IsResponsive() const;
    /// A finger holds it, and it responds.
    bool IsPressed() const { return _isPressed; }
    /// How far it has gone down for the eye, 0 to 1. It springs back a little beyond.
    float PressAmount() const;

    /// It was pressed, or let go, while it responds: for sounds and movements.
    SceneEvent<> _onDown, _onUp;

    /// The one that was pressed last, until a press lands elsewhere.
    static Ref<Control> Selected();
    void Select();
    static void ClearSelection();
    /// In this frame.
    static bool WasSelectedNow();

    Role GetRole() const override { return Role::CONTROL; }
    Presses GetPresses() const override { return Presses::TAKEN; }
    void OnDisable() override;
    void OnPointerEnter(const PointerEvent& event) override;
    void OnPointerExit(const PointerEvent& event) override;
    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;

    FIELDS(UiPart, _isInteractable, _sink, _leastPressSize, _isTappedInARow, _onDown, _onUp)

private:
    friend class Interface;
    void SetPressed(bool isPressed);

    bool _isInteractable = true;
    /// How much lower its content lies while it is pressed.
    float _sink = 8;
    /// A press that misses a smaller control by little still reaches it, unless it lands on another one.
    float _leastPressSize = 144;
    /// It comes and goes under a tapping finger, which means the next one like it, too.
    bool _isTappedInARow = false;

    bool _isPressed = false;
    float _pressedFrom = 0;
    double _changedAt = -1;
};
