#pragma once

#include <string_view>

#include "tutorial/modules/FtueModuleFreeLevels.h"

/// Gives management its first levels, once the café has earned a little. Not registered.
class FtueModuleUpgradeManager final : public FtueModuleFreeLevels {
public:
    FtueModuleUpgradeManager()
        : FtueModuleFreeLevels(EModuleType::UPGRADE_MANAGER, EAreaType::MANAGEMENT, LOCALISED_NODE_UPGRADE_MANAGER) {}

    bool CanStart() override;

private:
    static constexpr std::string_view LOCALISED_NODE_UPGRADE_MANAGER = "FTUE_UPGRADE_MANAGER";
    static constexpr double MONEY_REQUIRED = 100;
};
