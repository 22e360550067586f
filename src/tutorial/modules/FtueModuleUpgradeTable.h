#pragma once

#include <string_view>

#include "tutorial/modules/FtueModuleFreeLevels.h"

/// Gives the first table its first levels, while it is the only one and as it was bought. Not registered.
class FtueModuleUpgradeTable final : public FtueModuleFreeLevels {
public:
    FtueModuleUpgradeTable()
        : FtueModuleFreeLevels(EModuleType::UPGRADE_TABLE, EAreaType::TABLE, LOCALISED_NODE_UPGRADE_TABLE) {}

    bool CanStart() override;

private:
    static constexpr std::string_view LOCALISED_NODE_UPGRADE_TABLE = "FTUE_UPGRADE_TABLE";
};
