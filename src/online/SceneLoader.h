#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/startup/InitialisationProxy.h"
#include "platform/base/PerRun.h"
#include "platform/frame/Routine.h"
#include "platform/object/Callback.h"
#include "platform/object/Component.h"
#include "platform/scene/Scenes.h"

class AssetBundle;

/// Loads one scene, told by a caller or, as a start-up job, by its fields. All loaders share the list of loaded scenes.
class SceneLoader final : public Component, public InitialisationProxy::ITarget {
public:
    /// So that a loading screen is seen before the work begins.
    static constexpr int DELAY_FRAMES = 2;

    std::string levelName;
    /// Reads the scene from a file of its own instead of from those of the game.
    bool assetbundle = false;
    bool forceLoadIfAlreadyLoaded = false;
    bool loadAdditively = false;
    bool loadAsync = true;
    /// Frees the models that nothing shows after the load.
    bool _isClearResourcesOnLoadComplete = false;

    /// Answers whether a load has begun. The callback is told whether this very scene is loaded in the end; a load that
    /// another one overtakes counts as failed.
    bool AttemptLoadLevel(Callback<bool> onLoadComplete);
    /// From the game's own scenes, whether it is loaded already or not.
    void LoadLevel();
    bool isLoading() const { return levelLoader && !levelLoader->IsDone(); }
    float _pLoadingProgress() const { return levelLoader ? levelLoader->Progress() : 0; }

    /// Empty when none was loaded through a loader.
    static std::string _pLastLoadedSceneName();
    static bool IsSceneLoaded(std::string_view name);
    static bool IsSceneLoadedLast(std::string_view name);
    static void SetLoadedScene(const std::string& name);
    static void AddLoadedScene(const std::string& name);

    /// The folder in which the files of single scenes lie.
    static std::string GetPlatformFolder() { return "Android"; }
    std::string streamingFilePath() const;
    std::string persistantFilePath() const;

    InitialisationState _pInitialisationState() const override { return _initialisationState; }
    void _pInitialisationState(InitialisationState state) override { _initialisationState = state; }
    void OnStartInitialising() override;
    InitialisationState OnUpdateInitialising() override { return _initialisationState; }

    void OnCreate() override;

private:
    void LoadLevelBlocking();
    Routine LoadLevelAsync(std::shared_ptr<AssetBundle> bundle);
    Routine LoadSceneBundleAsync();
    void OnPostSceneLoad(const std::string& name, bool isAdditive, bool isLoaded, int attempt);
    void SafeCallOnLoadCompleteAction(bool isSuccess) { _onLoadCompleteAction.CallOnce(isSuccess); }
    Scenes::Mode Mode() const { return loadAdditively ? Scenes::Mode::ADDED : Scenes::Mode::ALONE; }

    static inline PerRun<std::vector<std::string>> _sLoadedSceneNames;

    bool _dontDestroyOnLoad = true;
    std::shared_ptr<const SceneLoading> levelLoader;
    int _delayFrames = DELAY_FRAMES;
    Callback<bool> _onLoadCompleteAction;
    /// Tells the present attempt from those that it has overtaken.
    int _attempt = 0;
    InitialisationState _initialisationState = InitialisationState::WAITING_TO_START;

    FIELDS(Component, levelName, assetbundle, forceLoadIfAlreadyLoaded, loadAdditively, loadAsync,
           _isClearResourcesOnLoadComplete, _dontDestroyOnLoad)
};
