#pragma once

#include <string_view>
#include <utility>
#include <vector>

#include "core/singletons/WithInstance.h"
#include "platform/base/PerRun.h"
#include "platform/frame/Routine.h"
#include "screens/ScreenBaseProject.h"

class Button;
class Goal;
class GoalPanel;
class UiRect;

/// The list of the active goals. It opens by itself after a claim, to show the next goal taking the line, and each time
/// it opens it completes the goals that are achieved already.
class ScreenOverlayGoals final : public WithInstance<ScreenOverlayGoals, ScreenBaseProject> {
public:
    static bool _pIsCheckingAchievedGoals() { return _isCheckingAchievedGoals; }
    /// The line of the first decor goal.
    static bool TryGetDecorUpgradePanelRect(Ref<UiRect>& rect, Ref<Button>& button);

    void PopulateGoalPanels();
    void CheckAlreadyAchievedGoals();
    void RemoveClaimedGoal();
    void BtnOnClose();

    void OnCreate() override;
    void OnUpdate() override;
    void OnDisable() override;

protected:
    void OnShowScreen() override;

private:
    static constexpr std::string_view DEBUG_LOG_PREFIX = "[ScreenOverlayGoals] ";

    void OnGoalComplete(Goal& /*goal*/) {}
    void OnGoalClaimed(Goal& goal);
    bool HasLineForEachGoal() const;
    Routine AnimateClaimedGoal();
    Routine CompleteAchievedGoals();
    void StopLines();
    void RefreshCloseButton();

    static inline PerRun<bool> _isCheckingAchievedGoals;

    Ref<Button> _btnClose;
    Ref<SceneObject> _goalsCompletedObj;
    std::vector<Ref<GoalPanel>> _goalPanels;

    std::vector<std::pair<Ref<Goal>, Ref<GoalPanel>>> _goalPanelDict;
    /// Its line has still to slide out.
    Ref<Goal> _claimedGoal;
    bool _isRemovingClaimedGoal = false;
    Routine _removal, _check;

    FIELDS(ScreenBaseProject, _btnClose, _goalsCompletedObj, _goalPanels)
    HANDLERS(BtnOnClose)
};
