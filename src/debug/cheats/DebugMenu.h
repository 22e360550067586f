#pragma once

#include "platform/object/Component.h"

/// The game's own pages of the debug menu: money, gold, adverts, prize campaigns and a reset.
class DebugMenu final : public Component {
public:
    /// Nobody calls this in the game that a player gets.
    static void AddDebugMenu();

    FIELDS(Component)
};
