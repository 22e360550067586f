#pragma once

#include <string>
#include <utility>

#include "debug/menu/pages/TovixDebugMenu_TwoInfoColumns.h"

/// The first page. It has nothing to tell; the manager gives it its buttons.
class TovixDebugMenu_MainMenu final : public TovixDebugMenu_TwoInfoColumns {
public:
    explicit TovixDebugMenu_MainMenu(std::string title) : TovixDebugMenu_TwoInfoColumns(std::move(title)) {
        const auto nothing = [] { return std::string(); };
        AddInfoTextFunction(nothing, nothing, false);
    }
};
