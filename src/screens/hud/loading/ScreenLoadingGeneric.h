#pragma once

#include "screens/hud/loading/ScreenLoading.h"

/// Between any two scenes. ScreenHelper finds it by its name.
class ScreenLoadingGeneric final : public ScreenLoading {
    FIELDS(ScreenLoading)
};
