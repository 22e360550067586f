#include "online/SceneLoader.h"

#include <algorithm>

#include "core/helpers/FileHelper.h"
#include "online/AssetBundle.h"
#include "online/DownloadRequest.h"
#include "online/GlobalDownloadQueue.h"
#include "platform/io/Files.h"
#include "platform/object/Registration.h"
#include "platform/object/ObjectRegistry.h"

REGISTER(SceneLoader)

namespace {
std::string BundlePath(const Files::Path& folder, const std::string& levelName) {
    return std::filesystem::absolute(folder / "Android" / (levelName + ".assetbundle")).string();
}
}  // namespace

void SceneLoader::OnCreate() {
    Component::OnCreate();
    if (_dontDestroyOnLoad) ObjectRegistry::KeepForever(Object());
}

std::string SceneLoader::streamingFilePath() const { return BundlePath(Files::DataFolder(), levelName); }
std::string SceneLoader::persistantFilePath() const { return BundlePath(Files::PersistentFolder(), levelName); }

bool SceneLoader::AttemptLoadLevel(Callback<bool> onLoadComplete) {
    ++_attempt;
    _onLoadCompleteAction.CallOnce(false);
    _onLoadCompleteAction = std::move(onLoadComplete);
    if (!forceLoadIfAlreadyLoaded && IsSceneLoaded(levelName)) {
        _onLoadCompleteAction.CallOnce(true);
        return false;
    }
    if (!assetbundle) {
        LoadLevel();
        return true;
    }
    if (!Files::Exists(streamingFilePath()) && !Files::Exists(persistantFilePath())) {
        _onLoadCompleteAction.CallOnce(false);
        return false;
    }
    StartRoutine(LoadSceneBundleAsync());
    return true;
}

void SceneLoader::LoadLevel() {
    if (loadAsync) {
        StartRoutine(LoadLevelAsync(nullptr));
        return;
    }
    const int attempt = _attempt;
    const std::string name = levelName;
    const bool isAdditive = loadAdditively;
    const bool isLoaded = Scenes::Load(name, Mode());
    OnPostSceneLoad(name, isAdditive, isLoaded, attempt);
}

Routine SceneLoader::LoadLevelAsync(std::shared_ptr<AssetBundle> bundle) {
    const int attempt = _attempt;
    for (int i = 0; i < DELAY_FRAMES; ++i) {
        co_await EndOfFrame();
        if (attempt != _attempt) co_return;
    }
    const std::string name = levelName;
    const bool isAdditive = loadAdditively;
    const auto loading = Scenes::LoadInBackground(name, Mode());
    levelLoader = loading;
    co_await WaitUntil([&loading] { return loading->IsDone(); });
    if (bundle) {
        co_await EndOfFrame();
        bundle->Unload();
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
    co_await WaitUntil([&request] { return request->_pCurrentStatus() >= DownloadStatus::FAILED; });

    if (attempt != _attempt) co_return;
    if (request->_pCurrentStatus() == DownloadStatus::SUCCEEDED && request->_pAssetBundle()) {
        const Routine load = LoadLevelAsync(request->_pAssetBundle());
        co_await load;
    } else {
        _onLoadCompleteAction.CallOnce(false);
    }
}

void SceneLoader::OnPostSceneLoad(const std::string& name, bool isAdditive, bool isLoaded, int attempt) {
    if (isLoaded && isAdditive) AddLoadedScene(name);
    if (isLoaded && !isAdditive) SetLoadedScene(name);
    if (attempt != _attempt) return;
    levelLoader.reset();
    _onLoadCompleteAction.CallOnce(isLoaded);
}

void SceneLoader::OnStartInitialising() {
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
    std::erase(*_sLoadedSceneNames, name);
    _sLoadedSceneNames->push_back(name);
}
