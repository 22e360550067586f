#pragma once

#include <string_view>

#include "tutorial/modules/FtueModuleFreeLevels.h"

/// Gives the bar its first levels, once there are enough tables.
class FtueModuleUpgradeBar final : public FtueModuleFreeLevels {
public:
    FtueModuleUpgradeBar() : FtueModuleFreeLevels(EModuleType::UPGRADE_BAR, EAreaType::BAR, LOCALISED_NODE_UPGRADE) {}

    bool CanStart() override { return CanStartAtWorkArea(); }

private:
    static constexpr std::string_view LOCALISED_NODE_UPGRADE = "FTUE_UPGRADE_BAR";
};
