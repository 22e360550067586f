#include "screens/ScreenBaseProject.h"

#include <algorithm>

#include "core/pools/ObjectPoolProject.h"
#include "core/singletons/Facades.h"
#include "platform/frame/App.h"
#include "platform/frame/Clock.h"
#include "platform/input/Screen.h"
#include "platform/object/Registration.h"
#include "platform/ui/Button.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/CanvasGroup.h"
#include "screens/hud/ScreenCafeRoot.h"
#include "screens/hud/ScreenLayerMainHUD.h"
#include "screens/hud/ScreenLayerTopMain.h"
#include "screens/overlays/settings/ScreenSettings.h"
#include "ui/haptics/HapticManager.h"
#include "ui/screens/ScreenFacade.h"
#include "ui/sound/SoundFacade.h"

REGISTER(ScreenBaseProject)

namespace {
constexpr float SPINNER_DEGREES_PER_SECOND = -270;

void FeelPress() { HapticManager::DoHaptic(eHapticType::SELECTION); }
}  // namespace

Ref<ScreenFacade> ScreenBaseProject::_screenFacade() { return Facades<ScreenFacade>::Instance(); }

void ScreenBaseProject::OnCreate() {
    ScreenBase::OnCreate();
    _allButtons = Object().GetAllBelow<Button>(SceneObject::Which::ALL);
    for (const Ref<Button>& button : _allButtons) button->_onClick.Add<&FeelPress>();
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

void ScreenBaseProject::OnAppPause(bool isPaused) {
    ScreenBase::OnAppPause(isPaused);
    // An advert or the store over the game is no reason: the screen may wait for its answer.
    if (isPaused && _closeOnPause && _pIsShowing() && !App::Current().IsModalOpen()) EndFlow();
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

void ScreenBaseProject::PlaySound(std::string_view soundGroup) {
    if (SoundFacade::_pExists()) SoundFacade::_pInstance()->PlayOneShotSFX(soundGroup);
}

void ScreenBaseProject::TurnSpinner(const Ref<SceneObject>& spinner) {
    if (!spinner) return;
    const Quat step = FromEuler({0, 0, SPINNER_DEGREES_PER_SECOND * Clock::UnscaledDelta()});
    spinner->SetLocalRotation(spinner->LocalRotation() * step);
}

// ---- all screens

void ScreenBaseProject::OnBtnSettings() {
    if (const auto facade = _screenFacade()) facade->ShowPopupOverlay(ScreenSettings::_pInstance());
}

void ScreenBaseProject::CloseAllOverlayScreens(const Ref<ScreenBase>& screenException) {
    const auto facade = _screenFacade();
    if (!facade) return;
    const Ref<ScreenBase> kept[] = {screenException, ScreenCafeRoot::_pInstance(), ScreenLayerMainHUD::_pInstance(),
                                    ScreenLayerTopMain::_pInstance()};
    facade->ForEachActiveScreen([&](ScreenBase& screen) {
        const bool isKept = std::ranges::find(kept, Ref<ScreenBase>(screen)) != std::end(kept);
        // Its layers went with the screen.
        if (!isKept && screen._pScreenFlow()) screen.EndFlow();
    });
}

bool ScreenBaseProject::IsBaseScreenOnTop() {
    const auto facade = _screenFacade();
    const Ref<ScreenCafeRoot> cafe = ScreenCafeRoot::_pInstance();
    return facade && cafe && facade->IsScreenOnTop(*cafe);
}

void ScreenBaseProject::PlayButtonPfxFromPool(ePooledObjects pool, const SceneObject& node) {
    const auto facade = _screenFacade();
    if (!facade) return;
    const Ref<SceneObject> effect = ObjectPoolProject::GetObjectFromPool(pool);
    if (!effect) return;
    effect->SetPosition(node.Position());
    effect->SetParent(&facade->_pUIMainCanvas()->Object());
    effect->SetLocalScale(Vec3(1));
}
