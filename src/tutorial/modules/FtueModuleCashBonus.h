#pragma once

#include <string_view>

#include "tutorial/FtueScriptedModule.h"

/// Shows the cash boost, and gives the first one without an advert. Not registered.
class FtueModuleCashBonus final : public FtueScriptedModule {
public:
    FtueModuleCashBonus() : FtueScriptedModule(EModuleType::CASH_BONUS) {}

    void Initialise() override { BlockCafe(); }
    bool CanStart() override;
    /// It teaches no upgrade.
    bool CanAffordAnyUpgrade() const { return false; }
    void OnStart() override;
    void OnFinish() override;

private:
    static constexpr std::string_view LOCALISED_NODE_CASH_BOOST = "FTUE_CASH_BOOST";

    Routine FtueStage() override;
    Routine OpenBoost();
    Routine TakeFreeBoost();

    bool _isRewardGiven = false;
};
