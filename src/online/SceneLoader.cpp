/*
 * Loads a scene from the game's own scenes or from a bundle file on the device, at once or over
 * several frames, and reports the result through a callback. AttemptLoadLevel picks the way, and
 * loads that run to their end meet in OnPostSceneLoad, which updates the list shared by all
 * loaders. Each attempt gets a number from _attempt; routines keep a copy and compare it after
 * waiting, so an overtaken load cannot answer for a newer one.
 */
#include "online/SceneLoader.h"

#include <algorithm>
#include <utility>

#include "core/helpers/FileHelper.h"
#include "online/AssetBundle.h"
#include "online/DownloadRequest.h"
#include "online/GlobalDownloadQueue.h"
#include "platform/io/Files.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/object/Registration.h"
#include "platform/world/WorldView.h"

REGISTER(SceneLoader)

namespace {
constexpr double SECONDS_AFTER_CLEARING = 0.1;

// The level "Harbour" gives <folder>/Android/Harbour.assetbundle. The path is made absolute
// because it is later turned into a file URL.
std::string BundlePath(const Files::Path& folder, const std::string& levelName) {
    return std::filesystem::absolute(folder / SceneLoader::GetPlatformFolder() / (levelName + ".assetbundle")).string();
}
}  // namespace

void SceneLoader::OnCreate() {
    Component::OnCreate();
    if (_dontDestroyOnLoad) ObjectRegistry::KeepForever(Object());
}

std::string SceneLoader::streamingFilePath() const { return BundlePath(Files::DataFolder(), levelName); }
std::string SceneLoader::persistantFilePath() const { return BundlePath(Files::PersistentFolder(), levelName); }

bool SceneLoader::AttemptLoadLevel(Callback<bool> onLoadComplete) {
    const int attempt = ++_attempt;
    _delayFrames = DELAY_FRAMES;
    // The new callback is stored before the old one hears false, as the old one may call this
    // method again. That inner call then finds the new callback here and answers it with false, so
    // nothing is left to answer below.
    std::exchange(_onLoadCompleteAction, std::move(onLoadComplete))(false);
    if (attempt != _attempt) return false;  // the overtaken caller has begun another load, which overtook this one
    if (!forceLoadIfAlreadyLoaded && IsSceneLoaded(levelName)) {
        // Success for the callback, yet false for the caller, because no load has begun.
        SafeCallOnLoadCompleteAction(true);
        return false;
    }
    if (!assetbundle) {
        LoadLevel();
        return true;
    }
    if (!Files::Exists(streamingFilePath()) && !Files::Exists(persistantFilePath())) {
        SafeCallOnLoadCompleteAction(false);
        return false;
    }
    StartRoutine(LoadSceneBundleAsync());
    return true;
}

void SceneLoader::LoadLevel() {
    if (loadAsync) {
        StartRoutine(LoadLevelAsync(nullptr));
    } else {
        LoadLevelBlocking();
    }
}

// Ignores the delay frames. The callback has already run when this returns.
void SceneLoader::LoadLevelBlocking() {
    const int attempt = _attempt;
    const std::string name = levelName;
    const bool isAdditive = loadAdditively;
    const bool isLoaded = Scenes::Load(name, Mode());
    if (_isClearResourcesOnLoadComplete) WorldView::UnloadUnusedModels();
    OnPostSceneLoad(name, isAdditive, isLoaded, attempt);
}

// The bundle is null for the game's own scenes. Holding it by value keeps it alive while the
// routine waits.
Routine SceneLoader::LoadLevelAsync(std::shared_ptr<AssetBundle> bundle) {
    const int attempt = _attempt;
    while (_delayFrames > 0) {
        --_delayFrames;
        co_await EndOfFrame();
        // The newer attempt has already answered this one's callback and reset _delayFrames, so
        // leave both alone.
        if (attempt != _attempt) co_return;
    }
    // Copied after the delay and before the load: the fields may change while the scene loads, but
    // the list must get the name that was really loaded.
    const std::string name = levelName;
    const bool isAdditive = loadAdditively;
    const auto loading = Scenes::LoadInBackground(name, Mode());
    levelLoader = loading;
    co_await WaitUntil([&loading] { return loading->IsDone(); });
    // The scene is read from the bundle, so it may be unloaded only once loading is done.
    if (bundle) {
        co_await EndOfFrame();
        bundle->Unload();
    }
    if (_isClearResourcesOnLoadComplete) {
        WorldView::UnloadUnusedModels();
        co_await WaitSeconds(SECONDS_AFTER_CLEARING);
    }
    OnPostSceneLoad(name, isAdditive, !loading->HasFailed(), attempt);
}

Routine SceneLoader::LoadSceneBundleAsync() {
    const int attempt = _attempt;
    const std::string path = Files::Exists(streamingFilePath()) ? streamingFilePath() : persistantFilePath();
    const auto request = std::make_shared<DownloadRequest_RemoteOnly>();
    request->requestUrl(FileHelper::AddLocalFileUrlScheme(path));
    request->SetAssetType(EDownloadAssetType::ASSET_BUNDLE);
    GlobalDownloadQueue::_pInstance()->Download(request);
    // Relies on the order of the enum: the states in which a download has ended must stand at
    // FAILED or after it.
    co_await WaitUntil([&request] { return request->_pCurrentStatus() >= DownloadStatus::FAILED; });

    if (attempt != _attempt) co_return;
    if (request->_pCurrentStatus() == DownloadStatus::SUCCEEDED && request->_pAssetBundle()) {
        const Routine load = LoadLevelAsync(request->_pAssetBundle());
        co_await load;
    } else {
        SafeCallOnLoadCompleteAction(false);
    }
}

void SceneLoader::OnPostSceneLoad(const std::string& name, bool isAdditive, bool isLoaded, int attempt) {
    // An overtaken load still updates the list, since its scene did get loaded. The callback and
    // levelLoader belong to the newest attempt, hence the check after this.
    if (isLoaded && isAdditive) AddLoadedScene(name);
    if (isLoaded && !isAdditive) SetLoadedScene(name);
    if (attempt != _attempt) return;
    // Cleared before the callback, which may itself start another load.
    levelLoader.reset();
    SafeCallOnLoadCompleteAction(isLoaded);
}

void SceneLoader::OnStartInitialising() {
    // Must come before the attempt, whose callback can run at once, for example when the scene is
    // already loaded; FINISHED would be overwritten otherwise. A failed load finishes the job too.
    _initialisationState = InitialisationState::INITIALISING;
    AttemptLoadLevel(Callback<bool>(*this, [this](bool) { _initialisationState = InitialisationState::FINISHED; }));
}

// ---- loaded scenes

std::string SceneLoader::_pLastLoadedSceneName() {
    return _sLoadedSceneNames->empty() ? "" : _sLoadedSceneNames->back();
}
bool SceneLoader::IsSceneLoaded(std::string_view name) { return std::ranges::count(*_sLoadedSceneNames, name) > 0; }
bool SceneLoader::IsSceneLoadedLast(std::string_view name) {
    return !_sLoadedSceneNames->empty() && _sLoadedSceneNames->back() == name;
}
void SceneLoader::SetLoadedScene(const std::string& name) { *_sLoadedSceneNames = {name}; }
void SceneLoader::AddLoadedScene(const std::string& name) {
    // Keeps names unique and the newest last: adding A to [A, B] gives [B, A].
    std::erase(*_sLoadedSceneNames, name);
    _sLoadedSceneNames->push_back(name);
}
