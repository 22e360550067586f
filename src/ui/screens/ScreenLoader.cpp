#include "ui/screens/ScreenLoader.h"

#include "core/singletons/Facades.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/object/Registration.h"
#include "ui/screens/ScreenBase.h"
#include "ui/screens/ScreenFacade.h"

REGISTER(ScreenLoader)

void ScreenLoader::OnCreate() {
    if (dontDestroyOnLoad) ObjectRegistry::KeepForever(Object());
    InitialisationObject::OnCreate();
}

void ScreenLoader::OnDestroy() {
    if (_isLoading && _currentScreenLoad > 0) {
        if (const Ref<ScreenFacade> facade = Facades<ScreenFacade>::Instance()) facade->EndRegisteringScreens();
    }
    for (const Ref<ScreenBase>& screen : _made) {
        if (screen) SceneObject::Destroy(screen->Object());
    }
    InitialisationObject::OnDestroy();
}

void ScreenLoader::startInitialising() {
    _currentState = InitialisationState::INITIALISING;
    LoadScreens();
}

void ScreenLoader::LoadScreens() {
    _currentScreenLoad = 0;
    _numScreensToLoad = screensToLoad.size();
    _isLoading = true;
}

void ScreenLoader::OnUpdate() {
    InitialisationObject::OnUpdate();
    const Ref<ScreenFacade> facade = Facades<ScreenFacade>::Instance();
    if (!_isLoading || !facade) return;
    if (_currentScreenLoad == 0) facade->BeginRegisteringScreens();
    if (_currentScreenLoad < _numScreensToLoad) {
        const Ref<ScreenBase> prefab = screensToLoad[_currentScreenLoad++].screenBase;
        if (prefab) _made.push_back(facade->LoadScreenPrefab(*prefab));
        return;
    }
    _isLoading = false;
    facade->EndRegisteringScreens();
    for (const ScreenLoaderInfo& info : screensToLoad) {
        if (!info.screenBase || !info.immediatelyShowOnLoad) continue;
        const Ref<ScreenBase> screen = facade->FindScreen(info.screenBase->Name());
        if (!screen) continue;
        facade->ShowScreen(screen, false, true);
        break;
    }
    _currentState = InitialisationState::FINISHED;
}
