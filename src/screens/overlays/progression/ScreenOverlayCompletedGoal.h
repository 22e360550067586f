#pragma once

#include "core/singletons/WithInstance.h"
#include "platform/base/PerRun.h"
#include "platform/object/Event.h"
#include "screens/ScreenBaseProject.h"

class CanvasGroup;
class Goal;
class GoalView;
class UiRect;

/// Shows the goal that has just been completed. GoalsController keeps it open until the reward is claimed.
class ScreenOverlayCompletedGoal final : public WithInstance<ScreenOverlayCompletedGoal, ScreenBaseProject> {
public:
    static inline PerRun<Event<>> _OnClaimedPressed;

    Ref<UiRect> _pClaimBtnRect() const { return _claimBtnRect; }

    void BtnOnClaimed();

    void OnCreate() override;

protected:
    void OnShowScreen() override;

private:
    void OnGoalComplete(Goal& goal);
    void FadeOut();

    Ref<GoalView> _view;
    Ref<UiRect> _claimBtnRect;
    Ref<CanvasGroup> _canvasGroup;
    /// The claim was pressed.
    bool _isComplete = false;

    FIELDS(ScreenBaseProject, _view, _claimBtnRect, _canvasGroup)
    HANDLERS(BtnOnClaimed)
};
