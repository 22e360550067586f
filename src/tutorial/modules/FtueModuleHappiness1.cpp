/*
 * Teaches the first happiness reward: the hand leads from the happiness bar to the reward road,
 * then to the reward's button. The claim event sets _isClaimTapped, which ends the last pointing
 * step. The HUD and the road's scrolling are locked on the way, and OnFinish frees both.
 */
#include "tutorial/modules/FtueModuleHappiness1.h"

#include "economy/happiness/HappinessController.h"
#include "economy/happiness/HappinessReward.h"
#include "screens/ScreenQueries.h"
#include "screens/hud/HappinessBar.h"
#include "screens/hud/ScreenLayerTopMain.h"
#include "screens/overlays/progression/ScreenOverlayHappinessRewardRoad.h"
#include "tutorial/FtueConditions.h"

namespace {
using RewardRoad = ScreenOverlayHappinessRewardRoad;
}

bool FtueModuleHappiness1::CanStart() {
    const Ref<HappinessController> happiness = HappinessController::_pInstance();
    if (!FtueConditions::CanTeachHappiness() || !happiness || !happiness->_pReadyForLevelUp()) return false;
    // Stage 1 with index 0 means that the first reward is still to come. With index 1 the lesson
    // is skipped, and the answer is false.
    const bool isFirstReward = happiness->_pCurrentHappinessStage() == 1 && happiness->_pCurrentHappinessIndex() == 0;
    return isFirstReward || SkipAsNotNeeded();
}

void FtueModuleHappiness1::OnStart() {
    _uiBar = ScreenLayerTopMain::_pInstance()->_pHappinessBar();
    // OpenRoad reads the bar's position each frame, so the script is not started without one.
    if (!_uiBar) return OnFinish();
    SetFlagOn(*HappinessReward::_OnRewardClaimedNormal, _isClaimTapped);
    FtueScriptedModule::OnStart();
}

void FtueModuleHappiness1::OnFinish() {
    EnableHud();
    if (const Ref<RewardRoad> road = RewardRoad::_pInstance()) road->DisableScrolling(false);
    FtueScriptedModule::OnFinish();
}

Routine FtueModuleHappiness1::FtueStage() {
    DisableHudExcept();
    ClosePanels();
    // The gift works all along, and the road cannot be closed again: a player who opens it early has done that step.
    co_await WaitUntil([] { return FtueConditions::IsCafeInView() || IsScreenShowing<RewardRoad>(); });
    ResetCamera();
    co_await WaitSeconds(SHORT_PAUSE);
    co_await Say(LOCALISED_NODE_1);
    co_await OpenRoad();
    co_await ClaimFirstReward();

    MarkCompleted();
    // ShowLine and WaitForDismissal are called apart, so that the prize is highlighted while the
    // line is still up.
    ShowLine(LOCALISED_NODE_2);
    RewardRoad::_pInstance()->HighlightFirstCafePrise();
    co_await WaitForDismissal();
    OnFinish();
}

Routine FtueModuleHappiness1::OpenRoad() {
    co_await PointUntil(
        [this] {
            return Target{_uiBar->_pPosClaimButton(), ScreenLayerTopMain::_pInstance()};
        },
        &IsScreenShowing<RewardRoad>);
    const Ref<RewardRoad> road = RewardRoad::_pInstance();
    road->SnapScollRectToTop();
    co_await EndOfFrame();
    // Locked only after the jump to the top has had a frame to settle, so the first reward stays
    // in view.
    road->DisableScrolling(true);
    co_await WaitSeconds(SHORT_PAUSE);
}

Routine FtueModuleHappiness1::ClaimFirstReward() {
    const Ref<RewardRoad> road = RewardRoad::_pInstance();
    // The road is built over several frames.
    co_await WaitUntil([road] { return road->_pFirstReward(); });
    // Ends without a claim too if the road closes, since there is then nothing left to point at.
    co_await PointUntil(
        [road] {
            return Target{road->_pFirstReward()->_pPosBtn(), road};
        },
        [this, road] { return _isClaimTapped || !road->_pIsShowing(); });
}
