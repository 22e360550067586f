#pragma once

#include <string_view>

#include "tutorial/modules/FtueModuleFreeLevels.h"

/// Gives the kitchen its first levels, once there are enough tables.
class FtueModuleUpgradeKitchen final : public FtueModuleFreeLevels {
public:
    FtueModuleUpgradeKitchen()
        : FtueModuleFreeLevels(EModuleType::UPGRADE_KITCHEN, EAreaType::KITCHEN, LOCALISED_NODE_UPGRADE_KITCHEN) {}

    bool CanStart() override { return CanStartAtWorkArea(); }

private:
    static constexpr std::string_view LOCALISED_NODE_UPGRADE_KITCHEN = "FTUE_UPGRADE_KITCHEN";
};
