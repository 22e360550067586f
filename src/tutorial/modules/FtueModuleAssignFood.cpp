/*
 * Leads the player from the table area's panel to the list of styles and back out again. FtueStage
 * runs the steps in order and hands the part inside the list to ChooseStyle, where the hand waits
 * until the assign event has set _isMenuItemAssigned.
 */
#include "tutorial/modules/FtueModuleAssignFood.h"

#include "cafe/tables/Tile.h"
#include "economy/inventory/ResearchController.h"
#include "screens/ScreenQueries.h"
#include "screens/hud/panels/ScreenOverlayAreas.h"
#include "screens/hud/panels/ScreenOverlayAssignTable.h"
#include "screens/hud/panels/TableAssignButton.h"
#include "tutorial/FtueConditions.h"

void FtueModuleAssignFood::Initialise() {
    BlockCafe();
    _blockTileTapsExceptFtue = _hideBottomPanel = true;
}

bool FtueModuleAssignFood::CanStart() {
    if (!FtueConditions::IsFirstCafeReady()) return false;
    _tile = FtueConditions::FindFtueTile();
    return _tile && _tile->IsBought() && ResearchController::_pExists() && FtueConditions::IsAreasOverlayIdle() &&
           ScreenOverlayAssignTable::_pInstance();
}

void FtueModuleAssignFood::OnStart() {
    SetFlagOn(*TableAssignButton::_OnAssigned, _isMenuItemAssigned);
    FtueAreaModule::OnStart();
}

Routine FtueModuleAssignFood::FtueStage() {
    co_await ReturnToCafe();
    ResetCamera();
    co_await MoveCameraToArea();
    co_await AskToOpenPanel();
    co_await WaitForPanel(Panel()._pAssignMenuItemButton());
    co_await PointOnlyAt(Panel()._pAssignMenuItemButton(), &IsScreenShowing<ScreenOverlayAssignTable>);
    co_await ChooseStyle();

    DisableAllButtons();
    co_await WaitSeconds(PAUSE);
    co_await AskToClosePanel();
    ResetCamera();
    co_await WaitSeconds(CAMERA_SECONDS);
    OnFinish();
}

Routine FtueModuleAssignFood::ChooseStyle() {
    const Ref<ScreenOverlayAssignTable> list = ScreenOverlayAssignTable::_pInstance();
    co_await EndOfFrame();
    // Cleared just before the hand appears, so that an assignment made earlier in the lesson does
    // not end this step at once.
    _isMenuItemAssigned = false;
    co_await PointOnlyAt(list->GetFtueMenuAssignButton()->_pButton(), [this] { return _isMenuItemAssigned; });
    // Saved before the list is closed, so the lesson counts even if the closing steps are never
    // reached.
    MarkCompleted();

    // PointOnlyAt has freed the buttons at its end, so they are locked again for the pause.
    DisableAllButtons();
    co_await WaitSeconds(SECONDS_TO_ADMIRE);
    co_await PointOnlyAt(list->_pBtnClose(), [list] { return !list->_pIsShowing(); });
}
