#pragma once

#include "cafe/decor/SurfaceItem.h"

/// A wallpaper. Without a material, the walls are bare.
class WallPaperItem final : public SurfaceItem {};
