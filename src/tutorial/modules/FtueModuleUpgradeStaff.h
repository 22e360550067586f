#pragma once

#include <string_view>

#include "tutorial/FtueAreaModule.h"

/// Hires the second waiter, for nothing, once there are enough tables.
class FtueModuleUpgradeStaff final : public FtueAreaModule {
public:
    FtueModuleUpgradeStaff() : FtueAreaModule(EModuleType::UPGRADE_STAFF, EAreaType::MANAGEMENT) {}

    void Initialise() override;
    bool CanStart() override;

private:
    static constexpr std::string_view LOCALISED_NODE_UPGRADE_STAFF = "FTUE_UPGRADE_STAFF";

    Routine FtueStage() override;
};
