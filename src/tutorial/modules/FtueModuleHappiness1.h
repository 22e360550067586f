#pragma once

#include <string_view>

#include "tutorial/FtueScriptedModule.h"

class HappinessBar;

/// Leads to the first reward of the happiness road, and shows the café that waits further down.
class FtueModuleHappiness1 final : public FtueScriptedModule {
public:
    FtueModuleHappiness1() : FtueScriptedModule(EModuleType::HAPPINESS_1) {}

    void Initialise() override { BlockCafe(); }
    bool CanStart() override;
    void OnStart() override;
    void OnFinish() override;

private:
    static constexpr std::string_view LOCALISED_NODE_1 = "FTUE_HAPPY11";
    static constexpr std::string_view LOCALISED_NODE_2 = "FTUE_HAPPY12";

    Routine FtueStage() override;
    Routine OpenRoad();
    Routine ClaimFirstReward();

    Ref<HappinessBar> _uiBar;
    bool _isClaimTapped = false;
};
