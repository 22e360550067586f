#include "tutorial/FtueModuleBase.h"

#include <utility>

#include "core/jobs/CorountineHelper.h"
#include "flow/camera/CameraController.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/ui/Button.h"
#include "screens/ScreenQueries.h"
#include "screens/hud/ScreenLayerMainHUD.h"
#include "screens/overlays/cafe/ScreenOverlayManager.h"
#include "tutorial/ScreenOverlayFtue.h"

void FtueModuleBase::BeginSteps(Routine steps) {
    // The steps run at once up to their first wait, and may finish the lesson before that.
    const std::shared_ptr<FtueModuleBase> self = shared_from_this();
    _steps = CorountineHelper::_pInstance()->BeginCoroutine(std::move(steps));
}

void FtueModuleBase::OnFinish() {
    CloseFtueScreen();
    CloseManagerScreen();
}

void FtueModuleBase::ForceFinish() {
    if (CorountineHelper::_pExists()) CorountineHelper::_pInstance()->EndCoroutine(_steps);
    for (const Ref<Button>& button : ObjectRegistry::FindAll<Button>()) button->SetInteractable(true);
    if (const Ref<CameraController> camera = CameraController::_pInstance()) {
        camera->ResetCameraPosition({});
        camera->ResetZoom();
    }
    if (const Ref<ScreenLayerMainHUD> hud = ScreenLayerMainHUD::_pInstance()) hud->EnableAllButtons();
    OnFinish();
}

void FtueModuleBase::ShowFtueScreenAndSetHandPosition(Vec3 position, bool isWorldSpace, bool showHighlighter) {
    const Ref<ScreenOverlayFtue> hand = ScreenOverlayFtue::_pInstance();
    TryShowOverlay<ScreenOverlayFtue>();
    if (isWorldSpace) {
        hand->ShowFtueHandAtWorldPosition(position, showHighlighter);
    } else {
        hand->ShowFtueHandAtUiPosition(position, showHighlighter);
    }
}

void FtueModuleBase::CloseFtueScreen() {
    if (IsScreenShowing<ScreenOverlayFtue>()) ScreenOverlayFtue::_pInstance()->EndFlowWithFade();
}

void FtueModuleBase::ShowManager() {
    const Ref<ScreenOverlayManager> manager = ScreenOverlayManager::_pInstance();
    if (_isManagerRequired && manager) manager->SetManagerTextAndShowScreen(_pManagerText());
}

void FtueModuleBase::CloseManagerScreen() {
    if (IsScreenShowing<ScreenOverlayManager>()) ScreenOverlayManager::_pInstance()->CloseScreen();
}
