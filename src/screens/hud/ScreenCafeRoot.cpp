#include "screens/hud/ScreenCafeRoot.h"

#include "online/TruskBuildInfo.h"
#include "platform/frame/Clock.h"
#include "platform/object/Registration.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Image.h"
#include "platform/ui/RichText.h"
#include "screens/hud/ScreenLayerMainHUD.h"
#include "screens/hud/ScreenLayerTopMain.h"
#include "ui/UIData.h"

REGISTER(ScreenCafeRoot)

bool ScreenCafeRoot::_pIsShowingLoadingScreen() const { return _splashLoadCanvasGroup->Object().IsActive(); }

void ScreenCafeRoot::OnCreate() {
    ScreenBaseProject::OnCreate();
    if (!_pInstance()) _instance = this;
    _splashLoadCanvasGroup->Object().SetActive(true);
    if (_imgLogo) _imgLogo->SetSprite(UIData::GetLogoSprite());
    if (_imgLoadingBg) _imgLoadingBg->SetSprite(UIData::GetLoadingBackgroundSprite());
    if (_versionText) _versionText->SetText("v. " + TruskBuildInfo::_pBundleVersion());
}

void ScreenCafeRoot::OnNewScreensRegistered() {
    ScreenBaseProject::OnNewScreensRegistered();
    AddLayer(ScreenLayerTopMain::_pInstance());
    AddLayer(ScreenLayerMainHUD::_pInstance());
}

void ScreenCafeRoot::OnShowScreen() {
    ScreenBaseProject::OnShowScreen();
    _splashLoadCanvasGroup->Object().SetActive(true);
    _loadingScreenStartShowTime = 0;
}

void ScreenCafeRoot::OnExitScreen() {
    ScreenBaseProject::OnExitScreen();
    _splashLoadCanvasGroup->Object().SetActive(true);
}

void ScreenCafeRoot::OnUpdate() {
    ScreenBaseProject::OnUpdate();
    if (_pIsShowingLoadingScreen()) UpdateLoadingScreen();
}

void ScreenCafeRoot::UpdateLoadingScreen() {
    TurnSpinner(_spinner);
    _loadingScreenStartShowTime += Clock::Delta();
    if (_loadingScreenStartShowTime >= LOADING_SCREEN_DISPLAY_TIME) _splashLoadCanvasGroup->Object().SetActive(false);
}
