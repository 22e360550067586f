/*
 * Runs the seating lesson as a chain of coroutines: AddSeat, then, if a matching goal was active,
 * ClaimGoal and FollowDecorGoal. CanStart picks the tile that the later steps work on. OnStart
 * ties button events to flags, and the waiting steps poll these flags to learn of a press. Both
 * upgrades go through GiveFreeUpgrade, which makes upgrading free just for the length of its wait.
 */
#include "tutorial/modules/FtueModuleUpgradeSeating.h"

#include "cafe/areas/AdGuy.h"
#include "cafe/areas/CafeAreaUpgrade.h"
#include "cafe/tables/Tile.h"
#include "economy/goals/GoalsController.h"
#include "platform/ui/Button.h"
#include "platform/ui/UiRect.h"
#include "screens/ScreenQueries.h"
#include "screens/hud/panels/AreaPanelTable.h"
#include "screens/hud/panels/AreaUpgradeTab.h"
#include "screens/overlays/progression/GoalPanel.h"
#include "screens/overlays/progression/ScreenOverlayCompletedGoal.h"
#include "screens/overlays/progression/ScreenOverlayGoals.h"
#include "tutorial/FtueConditions.h"

void FtueModuleUpgradeSeating::Initialise() {
    BlockCafe();
    _blockTileTapsExceptFtue = _hideTilesExceptFtue = _hideBottomPanel = true;
}

bool FtueModuleUpgradeSeating::CanStart() {
    if (!FtueConditions::IsFirstCafeReady()) return false;
    _tile = FtueConditions::FindFtueTile();
    if (!_tile) return false;
    // Asked before IsBought: a tile that already has seats ends the lesson for good, while one not
    // yet bought merely delays it.
    if (_tile->_pSeatLevel() != 0) return SkipAsNotNeeded();
    // The page of a place that is still for sale has no tabs.
    if (!_tile->IsBought()) return false;
    const Ref<AdGuy> promoter = AdGuy::_pInstance();
    // At least one customer must be queueing.
    return promoter && promoter->_pNumCustomersInQueue() != 0 && FtueConditions::IsAreasOverlayIdle();
}

void FtueModuleUpgradeSeating::OnStart() {
    SetFlagOn(*AreaUpgradeTab::_OnPressed, _isAreaUpgradeTabPressed);
    SetFlagOn(*AreaPanelTable::_OnUpgradePressed, _isUpgradePressed);
    SetFlagOn(*ScreenOverlayCompletedGoal::_OnClaimedPressed, _isClaimedGoalPressed);
    SetFlagOn(*GoalPanel::_OnPressed, _isGoalPanelPressed);
    FtueAreaModule::OnStart();
}

void FtueModuleUpgradeSeating::OnFinish() {
    // Repeated here so that a finish during GiveFreeUpgrade's wait does not leave upgrades free.
    AreaPanelTable::ToggleUpgradeFree(false);
    FtueAreaModule::OnFinish();
}

Routine FtueModuleUpgradeSeating::FtueStage() {
    co_await ReturnToCafe();
    co_await WaitSeconds(PAUSE);
    // Read before the seat is added, since the upgrade can itself complete the goal and change the
    // answer.
    const bool completesGoal = GoalsController::IsGoalTypeActive(Goal::EGoalType::UPGRADE_SEATING, SEATS_OF_GOAL);
    co_await AddSeat();
    if (completesGoal) {
        co_await ClaimGoal();
        co_await FollowDecorGoal();
    }
    ResetZoom();
    co_await WaitSeconds(CAMERA_SECONDS);
    OnFinish();
}

Routine FtueModuleUpgradeSeating::AddSeat() {
    co_await Say(LOCALISED_NODE_1);
    co_await MoveCameraToArea();
    co_await AskToOpenPanel();
    const Ref<Button> tab = AreaPanelTable::GetUpgradeSeatingTabButton();
    co_await WaitForPanel(tab);
    co_await PointOnlyAt(tab, [this] { return _isAreaUpgradeTabPressed; });
    co_await GiveFreeUpgrade();
}

Routine FtueModuleUpgradeSeating::ClaimGoal() {
    _usesGoalsList = true;
    // The listeners have been setting these flags since OnStart, so older presses are wiped before
    // the waits that rely on them.
    _isClaimedGoalPressed = _isGoalPanelPressed = false;
    co_await WaitSeconds(PAUSE);
    co_await Say(LOCALISED_NODE_2);
    const Ref<ScreenOverlayCompletedGoal> popup = ScreenOverlayCompletedGoal::_pInstance();
    // The goal may have been about another table, and then there is nothing to claim.
    co_await PointUntil(
        [popup] { return TargetOf(*popup->_pClaimBtnRect()); },
        [this, popup] { return _isClaimedGoalPressed || !popup || !GoalsController::_pCompletedGoal(); });
}

Routine FtueModuleUpgradeSeating::FollowDecorGoal() {
    Ref<UiRect> rect;
    Ref<Button> line;
    // Tests run from left to right: existing decor ends the step first, and the goals list is
    // searched only while its screen shows. On success, line holds the button to press.
    if (HasDecor() || !IsScreenShowing<ScreenOverlayGoals>() ||
        !ScreenOverlayGoals::TryGetDecorUpgradePanelRect(rect, line))
        co_return;
    DisableAllButtonsExcept(line);
    co_await WaitSeconds(PAUSE);
    co_await Say(LOCALISED_NODE_3);
    co_await PointAt(line, [this] { return _isGoalPanelPressed; });
    co_await GiveFreeUpgrade();
    co_await Say(LOCALISED_NODE_4);
}

Routine FtueModuleUpgradeSeating::GiveFreeUpgrade() {
    AreaPanelTable::ToggleUpgradeFree(true);
    // GiveFreeUpgrade can run twice in one lesson. Without this reset, the press that bought the
    // seat would end the wait for the decor at once.
    _isUpgradePressed = false;
    co_await PointOnlyAt(AreaPanelTable::GetUpgradeButton(), [this] { return _isUpgradePressed; });
    AreaPanelTable::ToggleUpgradeFree(false);
}

bool FtueModuleUpgradeSeating::HasDecor() const {
    // Relies on _tile from CanStart. A tile without a decor track counts as undecorated, like one
    // at level 0.
    const std::shared_ptr<CafeAreaUpgrade> decor = _tile->GetAreaUpgrade(GameDefines::EAreaUpgradeType::DECOR);
    return decor && decor->_pLevel() != 0;
}
