#pragma once

#include <string>
#include <string_view>

#include "platform/object/Event.h"

/// Turns two axes of a stick into four directions that are pressed or not. Its owner calls OnUpdate once a frame.
class AnalogDpad {
public:
    static constexpr std::string_view HORZ_AXIS_DEFAULT = "Horizontal";
    static constexpr std::string_view VERT_AXIS_DEFAULT = "Vertical";
    static constexpr float PRESS_VALUE_THRESHOLD_DEFAULT = 0.9f;

    explicit AnalogDpad(std::string_view horzAxis = HORZ_AXIS_DEFAULT, std::string_view vertAxis = VERT_AXIS_DEFAULT,
                        float pressValueThreshold = PRESS_VALUE_THRESHOLD_DEFAULT)
        : _horzAxis(horzAxis), _vertAxis(vertAxis), _pressValueThreshold(pressValueThreshold) {}

    void OnUpdate();

    bool _pIsPressedUp() const { return _up.isPressed; }
    bool _pIsPressedDown() const { return _down.isPressed; }
    bool _pIsPressedLeft() const { return _left.isPressed; }
    bool _pIsPressedRight() const { return _right.isPressed; }
    bool _pIsJustPressedUp() const { return _up.IsJustPressed(); }
    bool _pIsJustPressedDown() const { return _down.IsJustPressed(); }
    bool _pIsJustPressedLeft() const { return _left.IsJustPressed(); }
    bool _pIsJustPressedRight() const { return _right.IsJustPressed(); }
    bool _pIsJustReleasedUp() const { return _up.IsJustReleased(); }
    bool _pIsJustReleasedDown() const { return _down.IsJustReleased(); }
    bool _pIsJustReleasedLeft() const { return _left.IsJustReleased(); }
    bool _pIsJustReleasedRight() const { return _right.IsJustReleased(); }

    // Raised in this order, when all four directions are up to date.
    Event<> _pOnJustPressedUp, _pOnJustReleasedUp;
    Event<> _pOnJustPressedDown, _pOnJustReleasedDown;
    Event<> _pOnJustPressedLeft, _pOnJustReleasedLeft;
    Event<> _pOnJustPressedRight, _pOnJustReleasedRight;

private:
    struct Direction {
        bool isPressed = false;
        bool wasPressed = false;

        bool IsJustPressed() const { return isPressed && !wasPressed; }
        bool IsJustReleased() const { return !isPressed && wasPressed; }
        void Update(bool isPressedNow);
        void Tell(Event<>& onJustPressed, Event<>& onJustReleased) const;
    };

    std::string _horzAxis;
    std::string _vertAxis;
    float _pressValueThreshold;
    Direction _up, _down, _left, _right;
};
