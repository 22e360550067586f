#include "online/DefaultSceneLoader.h"

#include "core/startup/InitialisationFacade.h"
#include "online/SceneLoader.h"
#include "platform/object/SceneObject.h"

void DefaultSceneLoader::CheckCreateInstance() {
    // It keeps itself across scenes.
    if (!*_instance) _instance = Ref(SceneObject::Make("DefaultSceneLoader").Add<SceneLoader>());
}

bool DefaultSceneLoader::LoadLevel(const std::string& sceneName, bool isAsync, bool isAdditive, bool isReload,
                                   Callback<> onComplete, bool isWaitForSceneInit) {
    if (sceneName.empty()) return false;
    CheckCreateInstance();
    SceneLoader& loader = **_instance;
    loader.levelName = sceneName;
    loader.assetbundle = false;
    loader.forceLoadIfAlreadyLoaded = isReload;
    loader.loadAdditively = isAdditive;
    loader.loadAsync = isAsync;
    return loader.AttemptLoadLevel(Callback<bool>::Unowned([=](bool isSuccess) {
        const bool isInitialising =
            InitialisationFacade::_pExists() && !InitialisationFacade::_pInstance()->_pHasFinished();
        if (isWaitForSceneInit && isSuccess && isInitialising) {
            InitialisationFacade::_pInstance()->_pOnFinished().Add({}, [onComplete] { onComplete(); });
        } else {
            onComplete();
        }
    }));
}

bool DefaultSceneLoader::ClearScene(bool isAsync, Callback<> onComplete) {
    return LoadLevel("Empty", isAsync, false, false, std::move(onComplete));
}

bool DefaultSceneLoader::ReloadLevel(Callback<> onComplete, bool isWaitForSceneInit) {
    return LoadLevel(SceneLoader::_pLastLoadedSceneName(), true, false, true, std::move(onComplete),
                     isWaitForSceneInit);
}
