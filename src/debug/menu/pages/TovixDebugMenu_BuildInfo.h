#pragma once

#include <string>

#include "debug/menu/TovixDebugMenu.h"

/// What the build wrote down about this version of the game.
class TovixDebugMenu_BuildInfo final : public TovixDebugMenu {
public:
    explicit TovixDebugMenu_BuildInfo(std::string title);

private:
    static std::string BuildFacts();
};
