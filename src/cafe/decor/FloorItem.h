#pragma once

#include "cafe/decor/SurfaceItem.h"

/// A floor or a carpet. Without a material, the café shows the one that it was built with.
class FloorItem final : public SurfaceItem {};
