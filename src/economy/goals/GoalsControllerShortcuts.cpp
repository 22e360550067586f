/*
 * Takes the player from a pressed goal to the place where it can be worked on. ShortcutTo picks
 * one function by the goal's type, and both OnGoalPanelPressed and HasShortcut ask it, so what is
 * offered and what is done agree. Steps that press a tile go through WhenUnfocused, which runs
 * them at once or hands them to the camera as a callback.
 */
#include "cafe/CafeController.h"
#include "cafe/tables/TableZone.h"
#include "cafe/tables/Tile.h"
#include "economy/goals/GoalTables.h"
#include "economy/goals/GoalsController.h"
#include "flow/camera/CameraController.h"
#include "screens/ScreenQueries.h"
#include "screens/hud/ScreenLayerMainHUD.h"
#include "screens/hud/panels/AreaPanelTable.h"
#include "screens/hud/panels/ScreenOverlayAreas.h"
#include "screens/overlays/progression/ScreenOverlayResearch.h"

namespace {

void CloseAreaPanel() {
    if (IsScreenShowing<ScreenOverlayAreas>()) ScreenOverlayAreas::_pInstance()->ForceCloseImmediately();
}

/// At once, unless the camera has to come back from an area first.
template <class Action>
void WhenUnfocused(Action action) {
    const Ref<CameraController> camera = CameraController::_pInstance();
    if (camera && CameraController::_pIsFocused()) {
        camera->UnFocusCamera(Callback<>(*camera, action));
    } else {
        action();
    }
}

/// Interior design is the same on every table's panel.
bool IsForAnyTable(const Goal& goal) { return goal._pType() == Goal::EGoalType::UPGRADE_INTERIOR_DESIGN; }

void ShowPurchasePanel() {
    if (CameraController::_pIsFocused()) CloseAreaPanel();
    // Both lookups run inside the callback, so they see the café as it is by then. A tile for sale
    // comes before a locked zone, and with neither nothing is pressed.
    WhenUnfocused([] {
        if (const Ref<Tile> place = GoalTables::FirstForSale()) return place->OnPressed();
        if (const Ref<TableZone> zone = GoalTables::FirstLockedZone()) zone->OnPressed();
    });
}

void PressTableOf(const Goal& goal) {
    const Ref<Tile> table = IsForAnyTable(goal) ? GoalTables::FirstBought() : GoalTables::FindTableOf(goal);
    // Without a table that serves the goal, the player is sent to buy one instead.
    if (!table) return ShowPurchasePanel();
    table->OnPressed();
    AreaPanelTable::ForceTabSelectionFromGoalScreen(goal._pType());
}

void ShowTablePanel(Ref<Goal> goal) {
    const Ref<Tile> shown = IsScreenShowing<ScreenOverlayAreas>()
                                ? CafeController::_pInstance()->_pCurrentCafeArea().As<Tile>()
                                : Ref<Tile>();
    // A bought table that already fits the goal stays on screen: only its tab changes, and the
    // camera does not move.
    if (shown && shown->IsBought() && (IsForAnyTable(*goal) || GoalTables::IsTableOf(*goal, *shown)))
        return AreaPanelTable::ForceTabSelectionFromGoalScreen(goal->_pType());
    CloseAreaPanel();
    // The callback holds its own Ref, because it may run after this function has returned.
    WhenUnfocused([goal] { PressTableOf(*goal); });
}

void ShowWholeCafe() {
    CloseAreaPanel();
    if (const Ref<CameraController> camera = CameraController::_pInstance()) camera->UnFocusCamera();
}

void ShowResearchScreen() {
    // Away from the main HUD nothing happens at all, not even the closing of a panel, since the
    // HUD's own button is what gets pressed.
    if (!IsScreenShowing<ScreenLayerMainHUD>()) return;
    ShowWholeCafe();
    ScreenLayerMainHUD::_pInstance()->OnBtnResearchPressed();
}

using Shortcut = void (*)(Ref<Goal>);

/// None for a goal without a place of its own.
Shortcut ShortcutTo(const Goal& goal) {
    if (GoalTables::TrackOf(goal._pType())) return ShowTablePanel;
    if (goal._pType() == Goal::EGoalType::PURCHASE_TABLE) return [](Ref<Goal>) { ShowPurchasePanel(); };
    if (goal._pType() == Goal::EGoalType::RESEARCH) return [](Ref<Goal>) { ShowResearchScreen(); };
    return nullptr;
}

}  // namespace

void GoalsController::OnGoalPanelPressed(Ref<Goal> goal) {
    // An open research flow ends for every goal, even for one without a shortcut.
    if (IsScreenShowing<ScreenOverlayResearch>()) ScreenOverlayResearch::_pInstance()->EndFlow();
    if (const Shortcut show = ShortcutTo(*goal)) return show(goal);
    // What its text asks to tap is out of sight while a panel is open.
    if (CameraController::_pIsFocused()) ShowWholeCafe();
}

bool GoalsController::HasShortcut(const Goal& goal) { return ShortcutTo(goal) != nullptr; }
