#pragma once

#include "platform/ui/Graphic.h"

/// Bursts from the middle of its rectangle over all of it, each time that it is switched on, and is gone after a
/// moment.
class Confetti final : public Graphic {
public:
    Confetti() { _takesPresses = false; }
    void OnEnable() override;
    void Paint(const PaintContext& context) override;

private:
    int _bits = 60;
    float _seconds = 1.2f;
    double _begun = 0;

    FIELDS(Graphic, _bits, _seconds)
};
