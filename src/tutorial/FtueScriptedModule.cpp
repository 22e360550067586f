#include "tutorial/FtueScriptedModule.h"

#include <utility>

#include "cafe/CafeController.h"
#include "economy/goals/GoalsController.h"
#include "flow/camera/CameraController.h"
#include "gamedata/LocalisedNode.h"
#include "platform/frame/Tween.h"
#include "platform/input/Pointers.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/ui/Button.h"
#include "platform/ui/ButtonLook.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/UiRect.h"
#include "platform/world/Camera.h"
#include "screens/ScreenQueries.h"
#include "screens/hud/ScreenLayerMainHUD.h"
#include "screens/hud/panels/CafeUpgradePanel.h"
#include "screens/hud/panels/ScreenOverlayAreas.h"
#include "screens/overlays/cafe/ScreenOverlayManager.h"
#include "screens/overlays/progression/ScreenOverlayCompletedGoal.h"
#include "screens/overlays/progression/ScreenOverlayGoals.h"
#include "tutorial/FtueConditions.h"
#include "tutorial/FtueController.h"

namespace {
ScreenFacade& Screens() { return *Facades<ScreenFacade>::Instance(); }

bool IsNeverLocked(const Button& button) {
    return button.Object().GetAbove<ScreenOverlayManager>() || button.Object().GetAbove<ScreenOverlayCompletedGoal>();
}

bool IsClaimWaiting() { return GoalsController::_pCompletedGoal() && IsScreenShowing<ScreenOverlayCompletedGoal>(); }
}  // namespace

// ---- beginning and end

void FtueScriptedModule::BlockCafe() {
    _blockAllTileTaps = _blockAllPopupTaps = _blockExpansionTap = true;
    _blockAttractTap = _blockSeatingTap = _blockBarTap = _blockKitchenTap = _blockManagementTap = true;
    _blockCameraMovement = _blockSpeedMeter = _blockAdsAndBoosts = _blockCloseTableUpgradePanel = true;
    _isManagerRequired = true;
}

bool FtueScriptedModule::SkipAsNotNeeded() {
    MarkCompleted();
    return false;
}

void FtueScriptedModule::MarkCompleted() { FtueController::_pInstance()->ForceModuleCompleted(_type); }

void FtueScriptedModule::OnStart() {
    SetFlagOn(*ScreenOverlayManager::_OnCloseScreen, _isManagerScreenClosed);
    // The scene lives on for some frames, with its screens closing: the script must not take that for progress.
    Listen(*CafeController::_OnExitCafe, [this](GameDefines::ECafe) { _stage.Stop(); });
    _stage = FtueStage();
    BeginSteps(_stage);
}

void FtueScriptedModule::OnUpdate() {
    if (_usesGoalsList || !IsScreenShowing<ScreenOverlayGoals>()) return;
    ScreenOverlayGoals& list = *ScreenOverlayGoals::_pInstance();
    if (!list._pIsTweening()) list.EndFlow();
}

void FtueScriptedModule::OnFinish() {
    CleanUp();
    FtueController::_pInstance()->OnModuleFinish();
}

void FtueScriptedModule::CleanUp() {
    FtueModuleBase::OnFinish();
    EnableAllButtons();
    for (const auto& end : std::exchange(_subscriptions, {})) end();
}

// ---- screens and camera

void FtueScriptedModule::ClosePanels() {
    if (const Ref<CafeUpgradePanel> panel = CafeUpgradePanel::_pInstance()) panel->ClosePanel();
    if (const Ref<ScreenOverlayAreas> areas = ScreenOverlayAreas::_pInstance()) areas->ClosePanel();
}

Routine FtueScriptedModule::ReturnToCafe() {
    ClosePanels();
    co_await WaitUntil(&FtueConditions::IsCafeInView);
}

void FtueScriptedModule::MoveCamera(Vec3 position) { CameraController::_pInstance()->AutoMoveCamera(position); }

void FtueScriptedModule::ZoomTo(float fieldOfView) {
    Tween::To<&Camera::FieldOfView, &Camera::SetFieldOfView>(*Camera::Main(), fieldOfView, CAMERA_SECONDS);
}

void FtueScriptedModule::ResetZoom() { CameraController::_pInstance()->ResetZoom(); }

void FtueScriptedModule::ResetCamera() {
    CameraController::_pInstance()->ResetCameraPosition();
    ResetZoom();
}

Routine FtueScriptedModule::FocusCamera(FtueData::CameraData focus) {
    MoveCamera(focus._cameraPosition);
    ZoomTo(focus._cameraFov);
    co_await WaitSeconds(CAMERA_SECONDS);
}

// ---- the manager

std::string FtueScriptedModule::_pManagerText() const {
    return _managerNode.empty() ? std::string() : LocalisedNodeText(std::string(_managerNode));
}

void FtueScriptedModule::ShowLine(std::string_view node) {
    _managerNode = node;
    ShowManager();
    _isManagerScreenClosed = false;
}

Routine FtueScriptedModule::WaitForDismissal() {
    while (!_isManagerScreenClosed) {
        // Some screens close all others when they open.
        if (!IsScreenShowing<ScreenOverlayManager>()) ShowManager();
        co_await NextFrame();
    }
}

Routine FtueScriptedModule::Say(std::string_view node) {
    ShowLine(node);
    co_await WaitForDismissal();
}

// ---- the hand

FtueScriptedModule::Target FtueScriptedModule::TargetOf(const UiRect& rect) {
    // On a wide button there is room to point beside the words.
    constexpr float WIDE = 600;
    constexpr Vec2 MIDDLE{0.5f}, BESIDE_WORDS{0.76f, 0.72f};
    const Vec2 share = rect.Width() >= WIDE ? BESIDE_WORDS : MIDDLE;
    const Rect place = rect.ScreenRect();
    Target target{rect.Position(), rect.Object().GetAbove<ScreenBase>()};
    Screens().ScreenToCanvasWorldPoint(Vec2(place.x, place.y) + Vec2(place.width, place.height) * share,
                                       target.position);
    return target;
}

FtueScriptedModule::Target FtueScriptedModule::TargetOf(Button& button) { return TargetOf(button.Rectangle()); }

bool FtueScriptedModule::IsThere(Ref<Button> button) { return button && button->IsActiveAndEnabled(); }

bool FtueScriptedModule::IsUnderOtherOverlay(const Target& target) {
    const Vec3 pixels = target.screen ? Screens()._pUIMainCanvas()->ToPixels(target.position)
                                      : Camera::Main()->ToScreen(target.position);
    const Ref<SceneObject> hit = Pointers::HitTest(pixels).object;
    const Ref<ScreenBase> screen = hit ? hit->GetAbove<ScreenBase>() : Ref<ScreenBase>();
    return screen && screen != target.screen && screen->_pScreenFlow() != Screens()._pMainScreenFlow();
}

/// Popups open by themselves, also during a lesson. The hand leads through a claim, and waits for the others to go.
void FtueScriptedModule::ShowHand(Target target) {
    if (IsClaimWaiting()) target = TargetOf(*ScreenOverlayCompletedGoal::_pInstance()->_pClaimBtnRect());
    if (IsUnderOtherOverlay(target)) return CloseFtueScreen();
    ShowFtueScreenAndSetHandPosition(target.position, !target.screen, true);
}

Routine FtueScriptedModule::AskForPress(Ref<Button> button) {
    _isButtonPressed = false;
    button->_onClick.Add(*this, [this] { _isButtonPressed = true; });
    co_await PointOnlyAt(button, [this] { return _isButtonPressed; });
    if (button) button->_onClick.RemoveAll(*this);
}

// ---- buttons

void FtueScriptedModule::DisableAllButtonsExcept(Ref<Button> focused) {
    EnableAllButtons();
    for (const Ref<Button>& button : ObjectRegistry::FindAll<Button>()) {
        if (button == focused || IsNeverLocked(*button)) continue;
        ButtonLook::SetLocked(*button, true);
        _buttonsToDisable.push_back(button);
    }
    if (focused) ButtonLook::SetLocked(*focused, false);
}

void FtueScriptedModule::EnableAllButtons() {
    for (const Ref<Button>& button : std::exchange(_buttonsToDisable, {})) {
        if (button) ButtonLook::SetLocked(*button, false);
    }
}

void FtueScriptedModule::DisableHudExcept(Ref<Button> exception) {
    ScreenLayerMainHUD::_pInstance()->DisableAllButtonsExcept(exception);
}

void FtueScriptedModule::EnableHud() { ScreenLayerMainHUD::_pInstance()->EnableAllButtons(); }
