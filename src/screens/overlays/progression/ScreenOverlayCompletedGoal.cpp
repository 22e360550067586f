#include "screens/overlays/progression/ScreenOverlayCompletedGoal.h"

#include <utility>

#include "economy/goals/GoalsController.h"
#include "platform/frame/Tween.h"
#include "platform/object/Registration.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/UiRect.h"
#include "screens/overlays/progression/GoalView.h"

REGISTER(ScreenOverlayCompletedGoal)

namespace {
constexpr float COMPLETED_GOAL_FADE_SECONDS = 0.5f;
}

void ScreenOverlayCompletedGoal::OnCreate() {
    WithInstance::OnCreate();
    GoalsController::_OnGoalComplete->Add<&ScreenOverlayCompletedGoal::OnGoalComplete>(*this);
}

void ScreenOverlayCompletedGoal::OnShowScreen() {
    ScreenBaseProject::OnShowScreen();
    _isComplete = false;
    if (_canvasGroup) {
        Tween::KillAllOf(*_canvasGroup);  // the fade of a showing that was closed from outside
        _canvasGroup->SetAlpha(1);
    }
    const Ref<Goal> goal = GoalsController::_pCompletedGoal();
    if (!goal) return;
    PlaySound("GOAL");
    _view->Show(*goal);
    LockCamera();
}

// The newer goal has taken the claim slot: show what the button will pay.
void ScreenOverlayCompletedGoal::OnGoalComplete(Goal& goal) {
    if (_pIsShowing() && !_isComplete) _view->Show(goal);
}

void ScreenOverlayCompletedGoal::BtnOnClaimed() {
    if (std::exchange(_isComplete, true)) return;
    GoalsController::ClaimGoalReward(_claimBtnRect->Object());
    FadeOut();
    _OnClaimedPressed->Raise();
}

void ScreenOverlayCompletedGoal::FadeOut() {
    if (!_canvasGroup) return EndFlow();
    Tween::KillAllOf(*_canvasGroup);
    _canvasGroup->SetAlpha(1);
    Tween::To<&CanvasGroup::Alpha, &CanvasGroup::SetAlpha>(*_canvasGroup, 0, COMPLETED_GOAL_FADE_SECONDS)
        .IgnoreKillAll()
        .OnComplete(*this, [this] {
            if (_pIsShowing()) EndFlow();
        });
}
