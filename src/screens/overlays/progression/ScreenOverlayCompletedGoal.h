#pragma once

#include "core/singletons/WithInstance.h"
#include "platform/base/PerRun.h"
#include "platform/object/Event.h"
#include "screens/ScreenBaseProject.h"

class CanvasGroup;
class Goal;
class GoalView;
class Image;
class RichText;
class UiRect;

/// Shows the goal that has just been completed. GoalsController keeps it open until the reward is claimed. A dish is
/// then shown before the popup goes.
class ScreenOverlayCompletedGoal final : public WithInstance<ScreenOverlayCompletedGoal, ScreenBaseProject> {
public:
    static inline PerRun<Event<>> _OnClaimedPressed;

    Ref<UiRect> _pClaimBtnRect() const { return _claimBtnRect; }
    /// Covers the whole screen.
    static bool IsShowingDish();

    void BtnOnClaimed();
    void OnBtnCollectMenuItem();

    void OnCreate() override;

protected:
    void OnShowScreen() override;

private:
    void OnGoalComplete(Goal& goal);
    void FinishOpening();
    void ShowFrame(bool isShown);
    void TakePlaceOfList();
    void FadeOut();

    Ref<GoalView> _view;
    Ref<UiRect> _claimBtnRect;
    Ref<CanvasGroup> _canvasGroup;
    /// With all that is on it.
    Ref<CanvasGroup> _board;
    /// Behind that one, from the awning down. It keeps the texts of the popup and of the list of goals from being read
    /// through each other.
    Ref<Image> _emptyBoard;
    std::vector<Ref<SceneObject>> _awning;
    Ref<SceneObject> _dim;
    /// Shows the dish that was won.
    Ref<SceneObject> _rewardPopup;
    Ref<RichText> _rewardPopupTitle, _rewardPopupBuff;
    Ref<Image> _rewardPopupImage;
    /// The claim was pressed.
    bool _isComplete = false;

    FIELDS(ScreenBaseProject, _view, _claimBtnRect, _canvasGroup, _board, _emptyBoard, _awning, _dim, _rewardPopup,
           _rewardPopupTitle, _rewardPopupBuff, _rewardPopupImage)
    HANDLERS(BtnOnClaimed, OnBtnCollectMenuItem)
};
