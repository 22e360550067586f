#pragma once

#include "platform/base/Colour.h"
#include "platform/ui/UiPart.h"

/// The base of all that can be seen.
class Graphic : public UiPart {
public:
    const Colour& GetColour() const { return _colour; }
    void SetColour(Colour colour) { _colour = colour; }
    float Alpha() const { return _colour.a; }
    void SetAlpha(float alpha) { _colour.a = alpha; }

    /// Off: for presses it is not there.
    bool TakesPresses() const { return _takesPresses; }
    void SetTakesPresses(bool takesPresses) { _takesPresses = takesPresses; }
    /// It only hears of a touch's coming and going; what lies behind gets the press.
    void SetLetsPressesThrough(bool letsThrough) { _letsPressesThrough = letsThrough; }

    Role GetRole() const override { return Role::GRAPHIC; }
    void Paint(const PaintContext& context) override = 0;
    Presses GetPresses() const override;

    FIELDS(UiPart, _colour, _takesPresses, _letsPressesThrough)

protected:
    Colour _colour{};
    bool _takesPresses = true;
    bool _letsPressesThrough = false;
};
