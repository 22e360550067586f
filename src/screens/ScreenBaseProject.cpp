#include "screens/ScreenBaseProject.h"

#include <algorithm>

#include "cafe/CafeController.h"
#include "core/pools/ObjectPoolProject.h"
#include "core/singletons/Facades.h"
#include "flow/camera/CameraController.h"
#include "platform/frame/Clock.h"
#include "platform/input/Pointers.h"
#include "platform/input/Screen.h"
#include "platform/object/Registration.h"
#include "platform/ui/Button.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Toggle.h"
#include "screens/hud/ScreenCafeRoot.h"
#include "screens/hud/ScreenLayerLaplandTab.h"
#include "screens/hud/ScreenLayerMainHUD.h"
#include "screens/hud/ScreenLayerTopMain.h"
#include "screens/overlays/cafe/ScreenOverlayManager.h"
#include "screens/overlays/settings/ScreenSettings.h"
#include "services/lifecycle/OnApplicationPauseManager.h"
#include "tutorial/ScreenOverlayFtue.h"
#include "ui/haptics/HapticManager.h"
#include "ui/screens/ScreenFacade.h"
#include "ui/sound/SoundFacade.h"

REGISTER(ScreenBaseProject)

namespace {
constexpr float SPINNER_DEGREES_PER_SECOND = -270;

void HearPress() {
    if (SoundFacade::_pExists()) SoundFacade::_pInstance()->TapIfSilent();
}

/// Comes after what the button does.
void FeelPress() {
    HapticManager::DoHaptic(eHapticType::SELECTION);
    HearPress();
}

/// Not locked, and not covered by anything that takes presses.
bool CanBePressed(Button& button) {
    if (!Pointers::IsEnabled() || !button.IsActiveAndEnabled() || !button.IsResponsive()) return false;
    const Rect rect = button.Rectangle().ScreenRect();
    const Ref<SceneObject> hit = Pointers::HitTest({rect.x + rect.width / 2, rect.y + rect.height / 2}).object;
    return hit && hit->GetAbove<Button>() == Ref(button);
}

/// Lies above all overlays and below the loading screens.
SceneObject& EffectsLayer(SceneObject& mainCanvas) {
    constexpr const char* NAME = "Effects";
    if (const Ref<SceneObject> layer = mainCanvas.Find(NAME)) return *layer;
    SceneObject& layer = SceneObject::Make(NAME, &mainCanvas);
    UiRect::Of(layer).Fill();
    Canvas& canvas = layer.Add<Canvas>();
    canvas.SetSorting(true);
    canvas.SetSortingLayer("Top");
    return layer;
}
}  // namespace

Ref<ScreenFacade> ScreenBaseProject::_screenFacade() { return Facades<ScreenFacade>::Instance(); }

void ScreenBaseProject::OnCreate() {
    ScreenBase::OnCreate();
    _allButtons = Object().GetAllBelow<Button>(SceneObject::Which::ALL);
    for (const Ref<Button>& button : _allButtons) button->_onClick.Add<&FeelPress>();
    for (const Ref<Toggle>& toggle : Object().GetAllBelow<Toggle>(SceneObject::Which::ALL))
        toggle->_onUp.Add<&HearPress>();
    if (_closeOnCafeExit) CafeController::_OnExitCafe->Add<&ScreenBaseProject::OnCafeExit>(*this);
    if (_closeOnPause) OnApplicationPauseManager::RegisterOnPauseCallBack<&ScreenBaseProject::CloseIfShowing>(*this);
    _pOnExitScreen.Add<&ScreenBaseProject::ReleaseRequests>(*this);
}

void ScreenBaseProject::OnDestroy() {
    ScreenBase::OnDestroy();
    ReleaseRequests();
}

void ScreenBaseProject::OnShowScreen() {
    ScreenBase::OnShowScreen();
    RefeshScreenSafe();
    _screenAlpha = 0;
    if (_screenFadeCanvasGroup) _screenFadeCanvasGroup->SetAlpha(0);
}

void ScreenBaseProject::OnUpdate() {
    ScreenBase::OnUpdate();
    RefeshScreenSafe();
    UpdateScreenFade();
}

void ScreenBaseProject::CloseIfShowing() {
    if (_pIsShowing()) EndFlow();
}

void ScreenBaseProject::OnDeviceBackButtonPressed(bool& isHandled) {
    const std::vector<Ref<Button>> buttons = Object().GetAllBelow<Button>();
    for (const std::string_view name : {"Back", "Close"}) {
        for (const Ref<Button>& button : buttons) {
            if (button->Name() != name) continue;
            isHandled = true;
            if (CanBePressed(*button)) return button->Click();
        }
    }
}

// ---- safe area and fade

Rect ScreenBaseProject::GetSafeArea() { return Screen::SafeArea(); }

void ScreenBaseProject::RefeshScreenSafe() {
    if (_pUseSafeArea()) ApplySafeArea(GetSafeArea());
}

void ScreenBaseProject::ApplySafeArea(const Rect& safeArea) {
    if (safeArea == _lastSafeArea) return;
    _lastSafeArea = safeArea;
    const Vec2 low(safeArea.x, safeArea.y), high = low + Vec2(safeArea.width, safeArea.height);
    _screenSafeRect->SetAnchors(low / Screen::Size(), high / Screen::Size());
}

void ScreenBaseProject::UpdateScreenFade() {
    _screenAlpha = _fadeInSpeed == 0 ? 1 : std::clamp(_screenAlpha + Clock::Delta() / _fadeInSpeed, 0.0f, 1.0f);
    if (_screenFadeCanvasGroup) _screenFadeCanvasGroup->SetAlpha(_screenAlpha);
}

// ---- for the screens below

void ScreenBaseProject::LockCamera(bool isLocked) { CameraController::RequestPanAndZoomLock(*this, isLocked); }

void ScreenBaseProject::LiftTopBar(bool isLifted) {
    if (const Ref<ScreenLayerTopMain> topBar = ScreenLayerTopMain::_pInstance()) topBar->RequestOnTop(*this, isLifted);
}

void ScreenBaseProject::ReleaseRequests() {
    LockCamera(false);
    LiftTopBar(false);
}

void ScreenBaseProject::PlaySound(std::string_view soundGroup) {
    if (SoundFacade::_pExists()) SoundFacade::_pInstance()->PlayOneShotSFX(soundGroup);
}

void ScreenBaseProject::TurnSpinner(const Ref<SceneObject>& spinner) {
    if (!spinner) return;
    const Quat step = FromEuler({0, 0, SPINNER_DEGREES_PER_SECOND * Clock::UnscaledDelta()});
    spinner->SetLocalRotation(spinner->LocalRotation() * step);
}

// ---- all screens

void ScreenBaseProject::OnInstantButtonAction() { CameraController::OnUIButtonPressed(); }

void ScreenBaseProject::OnBtnSettings() {
    if (const auto facade = _screenFacade()) facade->ShowPopupOverlay(ScreenSettings::_pInstance());
}

void ScreenBaseProject::CloseAllOverlayScreens(const Ref<ScreenBase>& screenException) {
    const auto facade = _screenFacade();
    if (!facade) return;
    const Ref<ScreenBase> kept[] = {screenException, ScreenCafeRoot::_pInstance(), ScreenLayerMainHUD::_pInstance(),
                                    ScreenLayerTopMain::_pInstance(), ScreenLayerLaplandTab::_pInstance()};
    facade->ForEachActiveScreen([&](ScreenBase& screen) {
        const bool isKept = std::ranges::find(kept, Ref<ScreenBase>(screen)) != std::end(kept);
        // Its layers went with the screen.
        if (!isKept && screen._pScreenFlow()) screen.EndFlow();
    });
}

bool ScreenBaseProject::IsBaseScreenOnTop() {
    const auto facade = _screenFacade();
    if (!facade) return false;
    const auto isOnTop = [&](const Ref<ScreenBase>& screen) { return screen && facade->IsScreenOnTop(*screen); };
    return isOnTop(ScreenCafeRoot::_pInstance()) || isOnTop(ScreenOverlayFtue::_pInstance()) ||
           isOnTop(ScreenOverlayManager::_pInstance());
}

void ScreenBaseProject::PlayButtonPfxFromPool(ePooledObjects pool, const SceneObject& node) {
    const auto facade = _screenFacade();
    if (!facade) return;
    const Ref<SceneObject> effect = ObjectPoolProject::GetObjectFromPool(pool);
    if (!effect) return;
    effect->SetParent(&EffectsLayer(facade->_pUIMainCanvas()->Object()));
    effect->SetPosition(node.Position());
    effect->SetLocalScale(Vec3(1));
}
