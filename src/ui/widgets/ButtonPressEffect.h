#pragma once

#include "platform/base/Enum.h"
#include "platform/frame/Curve.h"
#include "platform/frame/Routine.h"
#include "platform/object/Component.h"

class Button;

/// What is seen when the button on the same object is clicked.
class ButtonPressEffect final : public Component {
public:
    /// Only the coins and the curve show anything.
    MEMBER_ENUM(EPressEffect, MONEY_BURST, COIN_BURST, PULSE, ANIMATION_CURVE)

    bool _pIsDisabled() const { return _isDisabled; }
    void _pIsDisabled(bool value) { _isDisabled = value; }
    void ButtonOnClick();

    void OnCreate() override;

private:
    bool Has(EPressEffect effect) const { return _effects & 1 << static_cast<int>(effect); }
    void BurstCoins();
    Routine FollowCurve();

    /// One bit for each effect, the lowest for the first.
    int _effects = 0;
    /// The button's scale during the second after a click.
    Curve _animationCurve;
    Ref<Button> _button;
    bool _isDisabled = false;

    FIELDS(Component, _effects, _animationCurve)
};
