#include "screens/hud/ScreenLayerMainHUD.h"

#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"
#include "screens/overlays/settings/ScreenOverlaySettings.h"
#include "ui/haptics/HapticManager.h"
#include "ui/screens/ScreenAnimation.h"
#include "ui/screens/ScreenFacade.h"

REGISTER(ScreenLayerMainHUD)

void ScreenLayerMainHUD::OnCreate() {
    ScreenBaseProject::OnCreate();
    if (!_pInstance()) _instance = this;
    ScreenAnimation::_OnStart->Add<&ScreenLayerMainHUD::OnSlideStart>(*this);
    ScreenAnimation::_OnFinish->Add<&ScreenLayerMainHUD::OnSlideFinish>(*this);
}

void ScreenLayerMainHUD::OnBtnSettingsPressed() {
    const Ref<ScreenOverlaySettings> settings = ScreenOverlaySettings::_pInstance();
    if (_isDisabled || !settings || settings->_pIsShowing()) return;
    if (const auto facade = _screenFacade()) facade->ShowPopupOverlay(settings);
}

void ScreenLayerMainHUD::PlayHapticAndAudio() {
    HapticManager::DoHaptic(eHapticType::SELECTION);
    PlaySound("INTERACT");
}
