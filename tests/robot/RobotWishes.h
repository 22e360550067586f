#pragma once

#include "economy/goals/Goal.h"

/// What the robot wants in the open café, apart from what money buys. All of it is read from the game's state.
namespace RobotWishes {

// ---- rewards

/// It is active, and still to do.
bool IsGoalOpen(Goal::EGoalType type);
bool IsAnyGoalAchieved();
bool IsRoadRewardWaiting();
/// The road still leads to a café or, in the seasonal café, to a prize.
bool IsRoadWorthStaying();

// ---- gold, and the adverts that stand in for it

/// Gold is saved for it while a goal asks for it, or while it adds a tenth to the first table's bill.
bool WantsInteriorDesign();
bool CanBuyInteriorDesign();
bool IsResearchRunning();
bool IsResearchDone();
bool CanStartResearch();
/// With gold that is not being saved, while the café has dishes to be found.
bool WantsToPayForResearch();

// ---- other adverts

bool IsAdvertReady();
bool IsCashBoostRunningOut();
bool IsAbsenceWorthDoubling();

}  // namespace RobotWishes
