#pragma once

#include "platform/ui/Graphic.h"

/// Striped cloth with round ends, coloured and white in turn. All awnings have the same colours, those of the present
/// café.
class Awning final : public Graphic {
public:
    /// Of the coloured stripes; the upper colour holds for the first 40%.
    static void SetStripeColours(Colour top, Colour bottom);

    Awning() { _takesPresses = false; }
    void Paint(const PaintContext& context) override;

private:
    /// Their number; the outermost ones are coloured. 0: as many of 90 units as the width needs, the middle one
    /// coloured.
    int _stripes = 11;
    /// 0 rolled up, 1 hanging down; the middle comes first.
    float _unrolled = 1;

    FIELDS(Graphic, _stripes, _unrolled)
};
