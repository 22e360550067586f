#pragma once

#include <string_view>

#include "tutorial/FtueAreaModule.h"

/// Enlarges the store room that first runs short, for nothing: through the kitchen's panel, or the bar's.
class FtueModuleUpgradeFoodStore final : public FtueAreaModule {
public:
    FtueModuleUpgradeFoodStore() : FtueAreaModule(EModuleType::UPGRADE_FOOD_STORE, EAreaType::BAR) {}

    void Initialise() override { BlockCafe(); }
    bool CanStart() override;
    /// Also chooses the area. Food comes first.
    bool IsStoreRoomUpgradeRequired();

private:
    static constexpr std::string_view LOCALISED_NODE_UPGRADE_FOOD = "FTUE_UPGRADE_FOOD_STORE";

    Routine FtueStage() override;
};
