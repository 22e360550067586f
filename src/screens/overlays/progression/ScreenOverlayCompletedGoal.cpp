#include "screens/overlays/progression/ScreenOverlayCompletedGoal.h"

#include <string_view>
#include <utility>

#include "economy/goals/GoalsController.h"
#include "economy/goals/Reward.h"
#include "gamedata/CafeMenuItem.h"
#include "platform/animation/ClipPlayer.h"
#include "platform/frame/Tween.h"
#include "platform/object/Registration.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Image.h"
#include "platform/ui/UiRect.h"
#include "screens/Elements.h"
#include "screens/ScreenQueries.h"
#include "screens/overlays/OverlayParts.h"
#include "screens/overlays/progression/GoalView.h"
#include "screens/overlays/progression/ScreenOverlayGoals.h"

REGISTER(ScreenOverlayCompletedGoal)

namespace {
constexpr float COMPLETED_GOAL_FADE_SECONDS = 0.5f, BOARD_FADE_SECONDS = 0.15f;
constexpr std::string_view OPENING_CLIP = "GenericPopup_In";

Tween Fade(CanvasGroup& group, float alpha, float seconds) {
    Tween::KillAllOf(group);
    return Tween::To<&CanvasGroup::Alpha, &CanvasGroup::SetAlpha>(group, alpha, seconds).IgnoreKillAll();
}
}  // namespace

void ScreenOverlayCompletedGoal::OnCreate() {
    WithInstance::OnCreate();
    GoalsController::_OnGoalComplete->Add<&ScreenOverlayCompletedGoal::OnGoalComplete>(*this);
}

void ScreenOverlayCompletedGoal::OnShowScreen() {
    ScreenBaseProject::OnShowScreen();
    _isComplete = false;
    const bool isOverList = IsScreenShowing<ScreenOverlayGoals>();
    ShowFrame(true);
    Elements::SetActive(_dim, !isOverList);  // one shade is enough
    Elements::SetActive(_rewardPopup, false);
    if (_canvasGroup) {
        Tween::KillAllOf(*_canvasGroup);  // the fade of a showing that was closed from outside
        _canvasGroup->SetAlpha(1);
    }
    if (isOverList) TakePlaceOfList();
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
    const Ref<Goal> goal = GoalsController::_pCompletedGoal();
    GoalsController::ClaimGoalReward(_claimBtnRect->Object());
    const Ref<Reward> reward = goal ? goal->_pReward() : nullptr;
    const Ref<CafeMenuItem> dish = reward ? reward->_pRewardedFood() : nullptr;
    if (dish && _rewardPopup) {
        OverlayParts::RevealDish(*dish, _rewardPopup, _rewardPopupTitle, _rewardPopupBuff, _rewardPopupImage);
    } else {
        FadeOut();
    }
    _OnClaimedPressed->Raise();
}

bool ScreenOverlayCompletedGoal::IsShowingDish() {
    const Ref<ScreenOverlayCompletedGoal> popup = _pInstance();
    return popup && popup->_rewardPopup && popup->_rewardPopup->IsActiveInScene();
}

void ScreenOverlayCompletedGoal::OnBtnCollectMenuItem() {
    if (_pIsShowing()) EndFlow();
}

void ScreenOverlayCompletedGoal::FinishOpening() {
    const Ref<ClipPlayer> opening = Get<ClipPlayer>();
    if (!opening) return;
    opening->Stop();
    opening->Show(OPENING_CLIP, opening->Length());
}

/// The list has the same board and awning in the same place. While the popup goes, they would turn pale behind its own.
void ScreenOverlayCompletedGoal::ShowFrame(bool isShown) {
    if (_emptyBoard) _emptyBoard->SetEnabled(!isShown);
    if (const Ref<Image> board = _board ? _board->Get<Image>() : nullptr) board->SetEnabled(isShown);
    for (const Ref<SceneObject>& part : _awning) Elements::SetActive(part, isShown);
}

/// The boards of both are in the same place, so only what is on them changes.
void ScreenOverlayCompletedGoal::TakePlaceOfList() {
    FinishOpening();
    if (!_board) return;
    _board->SetAlpha(0);
    Fade(*_board, 1, BOARD_FADE_SECONDS);
}

void ScreenOverlayCompletedGoal::FadeOut() {
    if (!_canvasGroup) return EndFlow();
    FinishOpening();  // after a quick press it would go on, and bring the board back
    // By now the list is behind it, with a shade of its own.
    Elements::SetActive(_dim, false);
    if (_board && IsScreenShowing<ScreenOverlayGoals>()) {
        ShowFrame(false);
        Fade(*_board, 0, BOARD_FADE_SECONDS);
    }
    _canvasGroup->SetAlpha(1);
    Fade(*_canvasGroup, 0, COMPLETED_GOAL_FADE_SECONDS).Eased(Ease::IN).OnComplete(*this, [this] {
        if (_pIsShowing()) EndFlow();
    });
}
