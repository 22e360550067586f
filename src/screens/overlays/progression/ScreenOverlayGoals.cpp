/*
 * Runs the goals list through two routines: one slides a claimed goal's line out and brings the
 * next goal in, the other completes goals that are achieved already, one after another. A claim
 * stores the goal in _claimedGoal and opens the list, whose OnShowScreen starts the removal; if
 * the list can't be opened, the removal starts directly. The second routine waits for the first
 * before it looks for a goal. A flag for each routine hides the close button, and the static one
 * also blocks presses on the lines.
 */
#include "screens/overlays/progression/ScreenOverlayGoals.h"

#include <fmt/format.h>

#include <algorithm>

#include "economy/goals/GoalsController.h"
#include "platform/animation/Animator.h"
#include "platform/base/Log.h"
#include "platform/object/Registration.h"
#include "platform/ui/Button.h"
#include "platform/ui/ButtonLook.h"
#include "platform/ui/UiRect.h"
#include "screens/Elements.h"
#include "screens/ScreenQueries.h"
#include "screens/overlays/progression/GoalPanel.h"
#include "screens/overlays/progression/ScreenOverlayCompletedGoal.h"
#include "tutorial/FtueController.h"
#include "ui/localisation/LocalisationFacade.h"

REGISTER(ScreenOverlayGoals)

namespace {

constexpr float SECONDS_BEFORE_LINE_LEAVES = 1;
constexpr float SECONDS_AROUND_ACHIEVED_GOAL = 1.5f;

Ref<Goal> FirstAchievedGoal() {
    for (const Ref<Goal>& goal : GoalsController::_pActiveGoals()) {
        if (GoalsController::IsGoalAchieved(*goal)) return goal;
    }
    return {};
}

}  // namespace

void ScreenOverlayGoals::OnCreate() {
    WithInstance::OnCreate();
    GoalsController::_OnGoalComplete->Add<&ScreenOverlayGoals::OnGoalComplete>(*this);
    GoalsController::_OnGoalClaimed->Add<&ScreenOverlayGoals::OnGoalClaimed>(*this);
    // The lines hold texts that were fetched when they were filled, so a text refresh has to fill
    // them again.
    LocalisationFacade::_pOnTextRefresh().Add<&ScreenOverlayGoals::PopulateGoalPanels>(*this);
}

void ScreenOverlayGoals::OnShowScreen() {
    ScreenBaseProject::OnShowScreen();
    LockCamera();
    // The popup of the claimed goal, whose board has the same place, is about to fade.
    if (IsScreenShowing<ScreenOverlayCompletedGoal>()) Get<Animator>()->SetBool("IS_COVERED", true);
    StopLines();
    // A claimed goal must still stand in its old line to be seen leaving, so the lines are not
    // refilled yet. AnimateClaimedGoal does that at its end.
    if (_claimedGoal) {
        RemoveClaimedGoal();
    } else {
        PopulateGoalPanels();
    }
    CheckAlreadyAchievedGoals();
}

void ScreenOverlayGoals::OnUpdate() {
    ScreenBaseProject::OnUpdate();
    ButtonLook::SetLocked(*_btnClose, FtueController::_pIsFtueModuleActive());
}

// Closed from outside, its routines end wherever they are.
void ScreenOverlayGoals::OnDisable() {
    ScreenBaseProject::OnDisable();
    // Left set, the flags would keep the close button hidden and the lines deaf to presses.
    // _claimedGoal is kept on purpose: the next showing then plays its removal from the start.
    _isRemovingClaimedGoal = false;
    _isCheckingAchievedGoals = false;
}

void ScreenOverlayGoals::BtnOnClose() {
    if (!FtueController::_pIsFtueModuleActive() && _pCurrentTweenType() != ScreenTweenType::TweenOut) EndFlow();
}

void ScreenOverlayGoals::RefreshCloseButton() {
    // Both routines call this after each change of their flag. If they overlap, the button stays
    // hidden until the second one is done.
    _btnClose->Object().SetActive(!_isRemovingClaimedGoal && !_pIsCheckingAchievedGoals());
}

// ---- the lines

bool ScreenOverlayGoals::HasLineForEachGoal() const {
    return _goalPanels.size() >= GoalsController::_pActiveGoals().size();
}

void ScreenOverlayGoals::PopulateGoalPanels() {
    // With too few lines nothing is touched: 4 goals on 3 lines leave the list as it was. With 2
    // goals on 3 lines, the third line is hidden.
    if (!HasLineForEachGoal()) return;
    _goalPanelDict.clear();
    const GoalsController::Goals& goals = GoalsController::_pActiveGoals();
    for (std::size_t line = 0; line < _goalPanels.size(); ++line) {
        const Ref<GoalPanel> panel = _goalPanels[line];
        if (!panel) continue;
        panel->Object().SetActive(line < goals.size());
        if (line >= goals.size()) continue;
        // AnimateClaimedGoal looks up the line here, by the goal it was last filled with, and not
        // in the active goals.
        _goalPanelDict.emplace_back(goals[line], panel);
        panel->Setup(goals[line]);
    }
    Elements::SetActive(_goalsCompletedObj, GoalsController::_pIsAllGoalsComplete());
}

void ScreenOverlayGoals::StopLines() {
    for (const Ref<GoalPanel>& panel : _goalPanels) {
        if (panel) panel->StopSliding();
    }
}

bool ScreenOverlayGoals::TryGetDecorUpgradePanelRect(Ref<UiRect>& rect, Ref<Button>& button) {
    // Both are emptied first, so a caller that gets false holds no line from an earlier call.
    rect = nullptr;
    button = nullptr;
    const Ref<ScreenOverlayGoals> list = _pInstance();
    if (!list || !list->HasLineForEachGoal()) return false;
    const GoalsController::Goals& goals = GoalsController::_pActiveGoals();
    for (std::size_t line = 0; line < goals.size(); ++line) {
        if (goals[line]->_pType() != Goal::EGoalType::UPGRADE_DECOR) continue;
        const SceneObject& object = list->_goalPanels[line]->Object();
        rect = object.Get<UiRect>();
        button = object.GetBelow<Button>(SceneObject::Which::ALL);
        return true;
    }
    return false;
}

// ---- a claimed goal leaves its line

void ScreenOverlayGoals::OnGoalClaimed(Goal& goal) {
    _claimedGoal = goal;
    if (!TryShowOverlay<ScreenOverlayGoals>()) RemoveClaimedGoal();
}

void ScreenOverlayGoals::RemoveClaimedGoal() {
    if (!_claimedGoal) return;
    // A removal that is under way is dropped, and StopLines puts back the line that it may have
    // left outside.
    _removal.Stop();
    StopLines();
    _removal = AnimateClaimedGoal();
    StartRoutine(_removal);
}

Routine ScreenOverlayGoals::AnimateClaimedGoal() {
    _isRemovingClaimedGoal = true;
    RefreshCloseButton();
    Ref<GoalPanel> line;
    for (const auto& [goal, panel] : _goalPanelDict) {
        if (goal == _claimedGoal) line = panel;
    }
    // Without a line for the goal, as when the list was never filled, there is nothing to slide
    // and the lines are refilled at once. Otherwise the line leaves after 1 second, is away at 1.5
    // and is back at about 2.
    if (line) {
        co_await WaitSeconds(SECONDS_BEFORE_LINE_LEAVES);
        // The dish covers the whole screen, so the slide would go unseen. The pause starts again
        // once the dish has gone.
        if (ScreenOverlayCompletedGoal::IsShowingDish()) {
            co_await WaitWhile([] { return ScreenOverlayCompletedGoal::IsShowingDish(); });
            co_await WaitSeconds(SECONDS_BEFORE_LINE_LEAVES);
        }
        line->AnimateOut();
        co_await WaitSeconds(GoalPanel::SLIDE_SECONDS);
        line->AnimateIn();
    }
    _claimedGoal = nullptr;
    _isRemovingClaimedGoal = false;
    RefreshCloseButton();
    // No wait lies between AnimateIn and this call, so the line gets its new goal while it is
    // still off the screen.
    PopulateGoalPanels();
}

// ---- goals that were achieved before they came up

void ScreenOverlayGoals::CheckAlreadyAchievedGoals() {
    _check.Stop();
    _check = CompleteAchievedGoals();
    StartRoutine(_check);
}

Routine ScreenOverlayGoals::CompleteAchievedGoals() {
    _isCheckingAchievedGoals = true;
    RefreshCloseButton();
    while (true) {
        // A claim in the popup starts a removal. Waiting for it keeps the next popup from covering
        // the slide, and lets the search see the refilled list.
        if (_isRemovingClaimedGoal) co_await WaitWhile([this] { return _isRemovingClaimedGoal; });
        const Ref<Goal> goal = FirstAchievedGoal();
        if (!goal) break;
        Log::Info(fmt::format("{} Goal already achieved: {}", DEBUG_LOG_PREFIX, goal->Name()));
        co_await WaitSeconds(SECONDS_AROUND_ACHIEVED_GOAL);
        GoalsController::_pInstance()->CompleteGoal(goal);
        TryShowOverlay<ScreenOverlayCompletedGoal>();
        // One goal at a time: the next is looked for only after this popup has gone, with 1.5
        // seconds before it opens and after it closes.
        co_await WaitWhile([] { return IsScreenShowing<ScreenOverlayCompletedGoal>(); });
        co_await WaitSeconds(SECONDS_AROUND_ACHIEVED_GOAL);
    }
    _isCheckingAchievedGoals = false;
    RefreshCloseButton();
}
