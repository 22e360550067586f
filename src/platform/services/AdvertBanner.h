#pragma once

#include "platform/services/AdvertMediation.h"

class Painter;

/// The strip along an edge of the screen where an advert would stand while the game goes on. Touches go through it.
class AdvertBanner {
public:
    static void Show(AdvertBannerSize size, AdvertBannerPosition position);
    static void Hide();
    /// Between the painter's Begin and End, over the game.
    static void Paint(Painter& painter);
};
