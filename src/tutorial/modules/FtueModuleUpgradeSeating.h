#pragma once

#include <string_view>

#include "tutorial/FtueAreaModule.h"

/// Gives the first table a second chair. Where that completes a goal, it goes on to teach the goals, with free decor.
class FtueModuleUpgradeSeating final : public FtueAreaModule {
public:
    FtueModuleUpgradeSeating() : FtueAreaModule(EModuleType::UPGRADE_SEATING, EAreaType::TABLE) {}

    void Initialise() override;
    bool CanStart() override;
    void OnStart() override;
    void OnFinish() override;

private:
    static constexpr std::string_view LOCALISED_NODE_1 = "FTUE_UPGRADE_SEATING_1";
    static constexpr std::string_view LOCALISED_NODE_2 = "FTUE_UPGRADE_SEATING_2";
    static constexpr std::string_view LOCALISED_NODE_3 = "FTUE_UPGRADE_SEATING_3";
    static constexpr std::string_view LOCALISED_NODE_4 = "FTUE_UPGRADE_SEATING_4";
    /// The target of the goal that the second chair completes.
    static constexpr double SEATS_OF_GOAL = 2;

    Routine FtueStage() override;
    Routine AddSeat();
    Routine ClaimGoal();
    Routine FollowDecorGoal();
    /// Of the track whose tab is open.
    Routine GiveFreeUpgrade();
    bool HasDecor() const;

    bool _isAreaUpgradeTabPressed = false;
    bool _isUpgradePressed = false;
    bool _isClaimedGoalPressed = false;
    bool _isGoalPanelPressed = false;
};
