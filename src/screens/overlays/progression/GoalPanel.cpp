/*
 * Shows one goal as a line that can slide off to the left and back, and hands the goal to
 * GoalsController when it is pressed. The lines share _isAnimating, so while one slides, a press
 * on any of them is ignored. AnimateOut leaves its line away and unpinned until AnimateIn or
 * StopSliding brings it home to x 0.
 */
#include "screens/overlays/progression/GoalPanel.h"

#include "economy/goals/GoalsController.h"
#include "platform/animation/ClipPlayer.h"
#include "platform/object/Registration.h"
#include "platform/ui/UiRect.h"
#include "screens/Elements.h"
#include "screens/ScreenQueries.h"
#include "screens/overlays/progression/GoalView.h"
#include "screens/overlays/progression/ScreenOverlayGoals.h"

REGISTER(GoalPanel)

namespace {
constexpr float GOAL_LINE_AWAY_X = -1000;
}

void GoalPanel::Setup(Ref<Goal> goal) {
    if (!goal) return;
    _goal = goal;
    _view->Show(*goal);
    Elements::SetActive(_arrow, GoalsController::HasShortcut(*goal));
}

void GoalPanel::AnimateOut() { SlideTo(GOAL_LINE_AWAY_X, false); }

void GoalPanel::AnimateIn() { SlideTo(0, true); }

void GoalPanel::SlideTo(float x, bool isPinnedAfterwards) {
    if (!_contentRect) return;
    _isAnimating = true;
    Elements::SetActive(_pin, false);
    _slide.Kill();
    _slide =
        Tween::To<&UiRect::AnchoredPosition, &UiRect::SetAnchoredPosition>(*_contentRect, Vec2(x, 0), SLIDE_SECONDS);
    // Only x is animated: the 0 given for y has no effect, and the line keeps its height in the
    // list.
    _slide.Only(Axis::X).OnComplete(*this, [this, isPinnedAfterwards] {
        _isAnimating = false;
        Elements::SetActive(_pin, isPinnedAfterwards);
        if (isPinnedAfterwards) Elements::Play(_pin);
    });
}

void GoalPanel::StopSliding() {
    _slide.Kill();
    _isAnimating = false;
    if (_contentRect) _contentRect->SetAnchoredPosition({0, _contentRect->AnchoredPosition().y});
    Elements::SetActive(_pin, true);
    if (_pin) _pin->Object().SetLocalScale(Vec3(1));
}

void GoalPanel::OnPressed() {
    if (_isAnimating || ScreenOverlayGoals::_pIsCheckingAchievedGoals() || !_goal) return;
    if (IsScreenShowing<ScreenOverlayGoals>()) {
        ScreenOverlayGoals& list = *ScreenOverlayGoals::_pInstance();
        if (list._pCurrentTweenType() == ScreenBase::ScreenTweenType::TweenOut) return;  // a second tap
        // The list starts to close before the press is passed on, so that it does not stay over
        // the place that the goal leads to.
        list.EndFlow();
    }
    GoalsController::OnGoalPanelPressed(_goal);
    _OnPressed->Raise();
}
