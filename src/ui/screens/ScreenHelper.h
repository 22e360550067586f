#pragma once

#include <string>

#include "core/singletons/TovixMonoSingleton.h"
#include "platform/object/Callback.h"

/// Covers the change to another scene with the loading screen.
class ScreenHelper final : public TovixMonoSingleton<ScreenHelper> {
public:
    static void ShowLoadingScreenAndLoadScene(const std::string& sceneToLoad);
    /// The callback comes when that screen has come in.
    static void ShowLoadingScreenLoadSceneAndShowScreen(const std::string& sceneToLoad,
                                                        const std::string& screenOnComplete,
                                                        Callback<> onScreenShown = {});

private:
    static constexpr const char* DEBUG_LOG_PREFIX = "ScreenManager - ";
    static void LoadBehindLoadingScreen(const std::string& sceneToLoad, Callback<> onComplete);
    void OnSceneLoadComplete();

    std::string _screenOnSceneLoadComplete;
    Callback<> _OnScreenShown;

    FIELDS(TovixMonoSingleton<ScreenHelper>)
};
