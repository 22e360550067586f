/*
 * Draws the progress towards one stage as a fill, an arrow and the current happiness value. The
 * controller supplies the numbers, and the stage number decides whether the stretch is full,
 * empty, in progress or hidden. It redraws when enabled, when given a new stage or height, and
 * when a nearby free reward is claimed. Sizes must be read by Initialize before anything is
 * placed.
 */
#include "economy/happiness/HappinessProgressTracker.h"

#include <utility>

#include "economy/happiness/HappinessController.h"
#include "economy/happiness/HappinessReward.h"
#include "platform/io/NumberText.h"
#include "platform/object/Registration.h"
#include "platform/ui/Image.h"
#include "platform/ui/RichText.h"
#include "platform/ui/UiRect.h"

REGISTER(HappinessProgressTracker)

void HappinessProgressTracker::OnCreate() {
    Component::OnCreate();
    HappinessReward::_OnRewardClaimedNormal->Add<&HappinessProgressTracker::OnRewardClaimed>(*this);
}

void HappinessProgressTracker::OnEnable() {
    Component::OnEnable();
    UpdateVisuals();
}

void HappinessProgressTracker::OnRewardClaimed(int stageNumber) {
    // A claim changes two stretches: after stage 3 is claimed, the tracker for 3 becomes full and
    // the one for 4 starts to show progress.
    if (stageNumber == _stageNumber || stageNumber == _stageNumber - 1) UpdateVisuals();
}

void HappinessProgressTracker::Initialize() {
    if (std::exchange(_hasInit, true)) return;
    _rectTransUs = UiRect::Of(Object());
    _heightBar = _rectTransUs->SizeDelta().y;
    _posArrowInitialX = _rectTransArrow->AnchoredPosition().x;
}

void HappinessProgressTracker::_pHeightBar(float height) {
    Initialize();
    _rectTransUs->SetHeight(height);
    _heightBar = height;
    UpdateVisuals();
}

void HappinessProgressTracker::UpdateVisuals(int stageNumber) {
    _stageNumber = stageNumber;
    UpdateVisuals();
}

void HappinessProgressTracker::UpdateVisuals() {
    const Ref<HappinessController> happiness = HappinessController::_pInstance();
    // Before a café has been entered there is no road yet, which must not hide it for good.
    if (!happiness || happiness->_pCurrentHappinessStage() == 0) return;
    Initialize();
    const int lastStage = happiness->_pMaxHappinesStage(), currentStage = happiness->_pCurrentHappinessStage();
    Object().SetActive(_stageNumber <= lastStage);
    if (_stageNumber > lastStage) return;

    const bool isLast = _stageNumber == lastStage;
    // The last stage counts as current even when the player's stage number is beyond it, so its
    // progress keeps showing.
    const bool isCurrent = isLast ? currentStage >= lastStage : currentStage == _stageNumber;
    if (isCurrent || !_imgFill) return ShowProgress(*happiness);
    _rectTransArrow->Object().SetActive(false);
    _imgFill->SetFillAmount(currentStage > _stageNumber ? 1 : 0);
}

void HappinessProgressTracker::ShowProgress(const HappinessController& happiness) {
    const float share = happiness._pLevelProgressNormalised();
    if (_imgFill) _imgFill->SetFillAmount(share);
    _txtAmount->SetText(NumberText::Of(happiness._pCurrentHappinessValue()));
    _rectTransArrow->Object().SetActive(!happiness._pReadyForLevelUp());
    // The arrow moves down from the top: a share of 0.25 on a bar 400 high puts it at -100.
    _rectTransArrow->SetAnchoredPosition({_posArrowInitialX, -share * _heightBar});
}
