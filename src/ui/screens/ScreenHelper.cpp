#include "ui/screens/ScreenHelper.h"

#include "core/singletons/Facades.h"
#include "online/DefaultSceneLoader.h"
#include "platform/base/Log.h"
#include "platform/object/Registration.h"
#include "platform/scene/Scenes.h"
#include "ui/screens/ScreenFacade.h"

REGISTER(ScreenHelper)

namespace {
constexpr const char* LOADING_SCREEN = "ScreenLoadingGeneric";
}

void ScreenHelper::LoadBehindLoadingScreen(const std::string& sceneToLoad, Callback<> onComplete) {
    Facades<ScreenFacade>::Instance()->ShowScreen(LOADING_SCREEN, false, true);
    DefaultSceneLoader::LoadLevel(sceneToLoad, true, false, true, std::move(onComplete), true);
}

void ScreenHelper::ShowLoadingScreenAndLoadScene(const std::string& sceneToLoad) {
    const std::string prefix = DEBUG_LOG_PREFIX;
    Log::Info(prefix + "Request To Show Loading Screen and Load Scene Recieved: " + sceneToLoad +
              ", No screen on load defined.");
    if (!Facades<ScreenFacade>::Instance()) {
        Log::Error(prefix + "no screen facade, can not show loading screen to load level");
    } else if (!Scenes::CanLoad(sceneToLoad)) {
        Log::Error(prefix + "scene name invalid, Scene load request ignored");
    } else {
        LoadBehindLoadingScreen(sceneToLoad, {});
    }
}

void ScreenHelper::ShowLoadingScreenLoadSceneAndShowScreen(const std::string& sceneToLoad,
                                                           const std::string& screenOnComplete,
                                                           Callback<> onScreenShown) {
    const std::string prefix = DEBUG_LOG_PREFIX;
    Log::Info(prefix + "Request To Show Loading Screen and Load Scene Recieved: " + sceneToLoad +
              ", Screen on finish: " + screenOnComplete);
    const Ref<ScreenHelper> helper = _pInstance();
    const Ref<ScreenFacade> facade = Facades<ScreenFacade>::Instance();
    if (!helper) {
        Log::Error(prefix + "screen helper not initialised yet, cant complete request.");
    } else if (!facade) {
        Log::Error(prefix + "no screen facade, can not show loading screen to load level");
    } else if (!facade->FindScreen(screenOnComplete)) {
        Log::Error(prefix + "screen on complete not known by screen facade, Scene load request ignored");
    } else if (!Scenes::CanLoad(sceneToLoad)) {
        Log::Error(prefix + "scene name invalid, Scene load request ignored");
    } else {
        helper->_screenOnSceneLoadComplete = screenOnComplete;
        helper->_OnScreenShown = std::move(onScreenShown);
        LoadBehindLoadingScreen(sceneToLoad, Callback<>::To<&ScreenHelper::OnSceneLoadComplete>(*helper));
    }
}

void ScreenHelper::OnSceneLoadComplete() {
    Log::Info(DEBUG_LOG_PREFIX + ("Scene Load Complete, attempting to show screen: " + _screenOnSceneLoadComplete));
    if (const Ref<ScreenFacade> facade = Facades<ScreenFacade>::Instance()) {
        facade->ShowScreen(_screenOnSceneLoadComplete, false, true, _OnScreenShown);
    }
}
