#pragma once

#include <string>

#include "platform/base/PerRun.h"
#include "platform/object/Callback.h"
#include "platform/object/Ref.h"

class SceneLoader;

/// Loads the scenes of the game, through one loader that it makes itself and that outlives them.
class DefaultSceneLoader {
public:
    /// Answers whether a load has begun. The callback comes once, also when the scene could not be loaded; never for an
    /// empty name. It can wait until the start-up jobs of the new scene have finished.
    static bool LoadLevel(const std::string& sceneName, bool isAsync, bool isAdditive, bool isReload,
                          Callback<> onComplete = {}, bool isWaitForSceneInit = false);
    static bool ClearScene(bool isAsync, Callback<> onComplete = {});
    static bool ReloadLevel(Callback<> onComplete = {}, bool isWaitForSceneInit = false);

private:
    static void CheckCreateInstance();

    static inline PerRun<Ref<SceneLoader>> _instance;
};
