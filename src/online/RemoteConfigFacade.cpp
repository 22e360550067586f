#include "online/RemoteConfigFacade.h"

#include <fmt/format.h>

#include <algorithm>
#include <functional>
#include <utility>

#include "core/helpers/FileHelper.h"
#include "core/helpers/ReplaceAll.h"
#include "core/json/JsonExtensions.h"
#include "core/json/JsonMapperLite.h"
#include "core/singletons/Facades.h"
#include "debug/menu/TovixDebugMenuManager.h"
#include "online/ConfigServerAddress.h"
#include "online/DownloadRequest.h"
#include "online/GlobalDownloadQueue.h"
#include "online/InternetCheckFacade.h"
#include "online/TruskBuildInfo.h"
#include "platform/base/Log.h"
#include "platform/frame/App.h"
#include "platform/frame/Clock.h"
#include "platform/io/Files.h"
#include "platform/io/NumberText.h"
#include "platform/io/Preferences.h"
#include "platform/io/Text.h"
#include "platform/object/Errors.h"
#include "platform/object/Registration.h"
#include "platform/scene/Resources.h"
#include "ui/localisation/LocalisationFacade.h"
#include "ui/screens/ScreenFacade.h"

REGISTER(TovixEngine::BaaS::RemoteConfigFacade)

namespace TovixEngine::BaaS {

namespace {
constexpr std::string_view STREAM_ID_WILDCARD = "%STR%";
constexpr std::string_view VERSION_ID_WILDCARD = "%VER%";
constexpr std::string_view SEGMENT_ID_WILDCARD = "%SEG%";
/// A document takes some fifty times its length in memory.
constexpr std::size_t MAX_FILE_BYTES = 2 << 20;
/// Once nobody waits for a file, the server may take its time.
constexpr float NO_TIMEOUT = -1;
/// Files with a mistake. Each is read again for every attempt to fetch it, and one error line is enough.
PerRun<std::set<std::string>> badFiles;

void Warn(std::string_view text) { Log::Warning("[RemoteConfigFacade] " + std::string(text)); }

std::string Join(std::initializer_list<std::string_view> parts) {
    std::string path = FileHelper::CombinePaths(parts);
    std::ranges::replace(path, '\\', '/');
    return path;
}

int GetInt(const Json& data, std::string_view key, int defaultValue) {
    int value = 0;
    return Extensions::TryGetIntChildValue(data, key, value, true, false, false) ? value : defaultValue;
}

/// The dates of seasonal events are not written in the file: each build brings its own.
std::string WithSeasonEnd(std::string_view text) {
    return ReplaceAll(text, "${SEASON_END}", TruskBuildInfo::GetVar("SEASON_END", ""));
}

/// One whole object that has members. Throws JsonError for anything else.
Json ParseConfig(std::string_view text, JsonComments comments) {
    const std::string completed = WithSeasonEnd(text);
    JsonReader beginning(completed, comments);
    if (!beginning.Read() || beginning.Token() != JsonToken::ObjectStart) beginning.Fail("an object is wanted");
    JsonReader reader(completed, comments);
    const Json data = JsonMapperLite::ToObject(reader);
    if (!reader.IsComplete()) reader.Fail("the text ends too early");
    if (data.Size() == 0) reader.Fail("the object is empty");
    return data;
}

/// The oldest game that a configuration allows, beside this one. A negative minimum allows all.
struct MinVersionCheck {
    explicit MinVersionCheck(const Json& data)
        : minVersion(GetInt(data, "AndroidMinVersion", -1)), minBuild(GetInt(data, "AndroidMinBuild", -1)) {}
    bool IsMet() const { return (minVersion < 0 || version >= minVersion) && (minBuild < 0 || build >= minBuild); }

    int minVersion, minBuild;
    int version = NumberText::ToInt(TruskBuildInfo::_pVersion()).value_or(0);
    int build = NumberText::ToInt(TruskBuildInfo::_pBambooVersion()).value_or(0);
};

int ApiVersionOf(const Json& data) { return GetInt(data, "APIVersion", 1); }
}  // namespace

void RemoteConfigFacade::OnCreate() {
    WithInstance::OnCreate();
    if (!IsInstance()) {
        Log::Error("[RemoteConfigFacade] Singleton instance already exists", Description());
        SceneObject::Destroy(Object());
        return;
    }
    BuildDebugPage();
}

bool RemoteConfigFacade::_pIsConfigDataReady() {
    const Ref<RemoteConfigFacade> instance = _pInstance();
    return instance && instance->_isConfigDataReady;
}

Json RemoteConfigFacade::GetConfigDataSection(std::string_view sectionID) const {
    return _configData.IsObject() ? _configData[sectionID] : Json();
}

std::string RemoteConfigFacade::BuildFullConfigID() const {
    std::string id = fmt::format("{}-{}", _pCurrentStreamId(), _pCurrentVersionId());
    for (const std::string& part : {_pCurrentSegmentId(), _configVersion.value_or("")}) {
        if (!part.empty()) id += "-" + part;
    }
    return id;
}

// ---- start-up

void RemoteConfigFacade::OnStartInitialising() {
    _initState = InitialisationState::INITIALISING;
    _initStartTime = Clock::RealTime();
    Init([this] {
        if (!_isBlockInitQueue) _initState = InitialisationState::FINISHED;
    });
}

InitialisationState RemoteConfigFacade::OnUpdateInitialising() {
    const bool isTooLong = _initWaitTimeout > 0 && Clock::RealTime() - _initStartTime > _initWaitTimeout;
    if (isTooLong && !_serverFetches.empty()) StopWaitingForServer();
    return _initState;
}

void RemoteConfigFacade::Init(std::function<void()> onInitComplete) {
    _jobs = std::make_shared<JobCounter>([this, onInitComplete = std::move(onInitComplete)] {
        Guarded("the remote configuration", [this] { OnAllDataReady(); });
        FetchLateFiles();
        if (onInitComplete) onInitComplete();
    });
    _jobs->BeginJob();
    if (_useStaticConfig && !_staticConfigJson.empty()) ReadShippedConfig();
    _useRemoteConfig = Preferences::GetInt("RCM_URC", _useRemoteConfig) != 0;
    _useRemoteText = Preferences::GetInt("RCM_URT", _useRemoteText) != 0;
    _useSegmentation = Preferences::GetInt("RCM_USG", _useSegmentation) != 0;
    if (_remoteFilesServerRoot.empty()) _remoteFilesServerRoot = *ConfigServerAddress::root;
    if ((_useRemoteConfig || _useRemoteText) && !_remoteFilesServerRoot.empty()) DownloadStreamData();
    _jobs->EndJob();
}

void RemoteConfigFacade::ReadShippedConfig() {
    const auto file = Resources::File(Resources::Kind::TEXT, _staticConfigJson);
    const auto text = file ? Files::Read(*file) : std::nullopt;
    if (!text) return Log::Error("The shipped configuration is missing", _staticConfigJson);
    try {
        _configData = ParseConfig(*text, JsonComments::ALLOWED);
    } catch (const JsonError& error) {
        Log::Error(error.what(), file->string());
    }
}

void RemoteConfigFacade::SetUseRemoteConfig(bool value) { Preferences::SetInt("RCM_URC", _useRemoteConfig = value); }
void RemoteConfigFacade::SetUseRemoteText(bool value) { Preferences::SetInt("RCM_URT", _useRemoteText = value); }
void RemoteConfigFacade::SetUseSegmentation(bool value) { Preferences::SetInt("RCM_USG", _useSegmentation = value); }

void RemoteConfigFacade::DownloadStreamData() {
    using Self = RemoteConfigFacade;
    DownloadList({_pStreamDataUrl(), &Self::InitStreams, &Self::ProcessStreamData, &Self::InitCurrentStream,
                  &Self::DownloadVersionData});
}

void RemoteConfigFacade::DownloadVersionData() {
    using Self = RemoteConfigFacade;
    DownloadList({_pVersionDataUrl(), &Self::InitVersions, &Self::ProcessVersionData, &Self::InitCurrentVersion,
                  &Self::DownloadSegmentData});
}

void RemoteConfigFacade::DownloadSegmentData() {
    using Self = RemoteConfigFacade;
    DownloadList({_pSegmentDataUrl(), &Self::InitSegmentation, &Self::ProcessSegmentData, &Self::InitCurrentSegment,
                  &Self::DownloadRemoteFiles});
}

void RemoteConfigFacade::DownloadList(const ListStep& step) {
    if (step.url.empty()) return (this->*step.next)();
    (this->*step.prepare)();
    _jobs->BeginJob();
    DownloadTextFile(step.url, [this, step](const std::string& text) {
        Guarded("the remote configuration", [&] {
            Json data;
            if (ReadJson(text, step.url, data)) (this->*step.process)(data);
            (this->*step.after)();
        });
        // The next step begins its job before this one ends: start-up is over when none is left.
        (this->*step.next)();
        _jobs->EndJob();
    });
}

void RemoteConfigFacade::DownloadRemoteFiles() {
    if (_useRemoteConfig) DownloadRemoteConfig();
    if (_useRemoteText) DownloadRemoteText();
}

void RemoteConfigFacade::DownloadRemoteFile(const std::string& fileUrl,
                                            void (RemoteConfigFacade::*take)(const Json&, bool isFresh)) {
    if (fileUrl.empty()) return;
    _jobs->BeginJob();
    DownloadTextFile(fileUrl, [this, fileUrl, take](const std::string& text) {
        Json read;
        if (ReadJson(text, fileUrl, read)) (this->*take)(read, _freshFiles.contains(fileUrl));
        _jobs->EndJob();
    });
}

void RemoteConfigFacade::TakeConfig(const Json& data, bool isFresh) {
    // The server may have changed its mind since, and a copy would lock the player out for good.
    if (!isFresh && AsksForNewerGame(data)) return Warn("Passed over a cached file that asks for a newer game");
    _configData = data;
    _isConfigFresh = isFresh;
}

bool RemoteConfigFacade::ReadJson(std::string_view text, const std::string& source, Json& data) {
    if (text.empty()) return false;
    if (text.size() > MAX_FILE_BYTES) {
        Warn("Passed over a file that is too long: " + source);
        return false;
    }
    try {
        data = ParseConfig(text, JsonComments::REFUSED);
        return true;
    } catch (const JsonError& error) {
        if (badFiles->insert(source).second)
            Log::Error(fmt::format("[RemoteConfigFacade] Passed over a file: {}", error.what()), source);
        return false;
    }
}

void RemoteConfigFacade::OnAllDataReady() {
    bool isUsable = true;
    if (_configData) {
        _configVersion = fmt::format("{}.{}", GetInt(_configData, "ConfigMajorVersion", 0),
                                     GetInt(_configData, "ConfigMinorVersion", 0));
        isUsable = CheckApiVersion() && CheckMinVersion();
    }
    if (isUsable) {
        _isConfigDataReady = true;
        _OnConfigDataReady->Raise();
    }
    if (_textData) LocalisationFacade::Instance()->ApplyPatch(_textData);
}

bool RemoteConfigFacade::CheckApiVersion() {
    const int dataVersion = ApiVersionOf(_configData);
    if (dataVersion == _clientApiVersion) return true;
    Warn(fmt::format("OnApiVersionMismatch: client={}, data={}", _clientApiVersion, dataVersion));
    if (_clientApiVersion < dataVersion && _isConfigFresh) DoForceUpdate();
    return false;
}

bool RemoteConfigFacade::CheckMinVersion() {
    const MinVersionCheck check(_configData);
    if (check.IsMet()) return true;
    Warn(fmt::format("OnMinVersionViolation: version={}, minVersion={}, build={}, minBuild={}", check.version,
                     check.minVersion, check.build, check.minBuild));
    if (_isConfigFresh) DoForceUpdate();
    return false;
}

bool RemoteConfigFacade::AsksForNewerGame(const Json& data) const {
    return ApiVersionOf(data) > _clientApiVersion || !MinVersionCheck(data).IsMet();
}

void RemoteConfigFacade::DoForceUpdate() {
    const Ref<ScreenBase> popup = _pForceUpdatePopup;
    const Ref<ScreenFacade> screens = Facades<ScreenFacade>::Instance();
    if (popup && screens) {
        screens->ShowPopupOverlay(popup, {}, Callback<>::Unowned([] { App::Current().Quit(); }));
    } else {
        Warn("No force update popup set");
    }
    _isBlockInitQueue = true;
}

// ---- files

std::string RemoteConfigFacade::GetRemoteFileUrl(std::string_view fileName, bool isSegmentable, bool isStreamable,
                                                 bool isVersionable) const {
    if (fileName.empty()) return {};
    std::string path = _remoteFilesServerRoot;
    if (isStreamable && _pCurrentStreamId() != DEFAULT_STREAM_ID) {
        path = Join({path, ReplaceAll(_streamFilesSubDir, STREAM_ID_WILDCARD, _pCurrentStreamId())});
    }
    if (isVersionable && _currentVersionId > 0) {
        path = Join({path, ReplaceAll(_versionFilesSubDir, VERSION_ID_WILDCARD, std::to_string(_currentVersionId))});
    }
    if (_useSegmentation && isSegmentable && _pCurrentSegmentId() != DEFAULT_SEGMENT_ID) {
        return Join({path, ReplaceAll(_segmentFilesSubDir, SEGMENT_ID_WILDCARD, _pCurrentSegmentId()), fileName});
    }
    return Join({path, fileName});
}

void RemoteConfigFacade::DownloadTextFile(const std::string& fileUrl, DOnTextFile onComplete) {
    const bool isOnline = InternetCheckFacade::_pIsOnline();
    if (!isOnline) Warn("Offline, so not trying download");
    // A server that is slow to answer looks as if there were none.
    const bool isLate = !isOnline || _isServerTooSlow;
    if (isLate) _lateFiles.push_back(fileUrl);
    DownloadTextFile(fileUrl, isLate, std::move(onComplete));
}

std::shared_ptr<DownloadRequest> RemoteConfigFacade::MakeRequest(const std::string& fileUrl, bool useCachedFile) {
    const auto request = std::make_shared<DownloadRequest>();
    SetUseCachedFile(*request, useCachedFile);
    request->requestUrl(fileUrl);
    request->SetAssetType(EDownloadAssetType::TEXT);
    request->maxBytes = MAX_FILE_BYTES;
    request->isTextGood = [fileUrl](std::string_view text) {
        Json data;
        return ReadJson(text, fileUrl, data);
    };
    return request;
}

void RemoteConfigFacade::DownloadTextFile(const std::string& fileUrl, bool useCachedFile, DOnTextFile onComplete) {
    const auto request = MakeRequest(fileUrl, useCachedFile);
    request->onFailCallback.Add(*this, [=, this](DownloadRequest& failed) {
        if (!useCachedFile && !TakeServerFetch(failed)) return;
        Warn("Failed to download file: " + fileUrl);
        if (useCachedFile) {
            Warn("...And failed to load cached file");
            onComplete({});
        } else {
            Warn("...Trying cached file");
            DownloadTextFile(fileUrl, true, onComplete);
        }
    });
    request->onSuccessCallBack.Add(*this, [=, this](DownloadRequest& done) {
        if (!useCachedFile && !TakeServerFetch(done)) return;
        if (!useCachedFile) _freshFiles.insert(fileUrl);
        onComplete(done._pResponseString().value_or(""));
    });
    const int id = GlobalDownloadQueue::_pInstance()->Download(request);
    if (!useCachedFile) _serverFetches.push_back({request, id, fileUrl, std::move(onComplete)});
}

void RemoteConfigFacade::SetUseCachedFile(DownloadRequest& request, bool useCachedConfig) {
    request.doRemoteDownload = request.doCacheDownload = request.doCacheHeaderInfo = !useCachedConfig;
    request.doLocalDownload = request.doLocalHeaderInfo = useCachedConfig;
}

/// False when nobody waits for it any more.
bool RemoteConfigFacade::TakeServerFetch(const DownloadRequest& request) {
    return std::erase_if(_serverFetches, [&](const ServerFetch& fetch) { return fetch.request.get() == &request; }) > 0;
}

/// What is on its way still ends as a copy on the device, for the next start.
void RemoteConfigFacade::StopWaitingForServer() {
    Warn("The server takes longer than " + NumberText::Of(_initWaitTimeout) + " seconds, so cached files are used");
    _isServerTooSlow = true;
    for (const ServerFetch& fetch : std::exchange(_serverFetches, {})) {
        fetch.request->_requestTimeout = NO_TIMEOUT;
        GlobalDownloadQueue::_pInstance()->CancelDownload(fetch.downloadId);
        DownloadTextFile(fetch.fileUrl, true, fetch.onComplete);
    }
}

/// Only into the cache, for the next start. Not before start-up is over, whose reads would queue behind them.
void RemoteConfigFacade::FetchLateFiles() {
    for (const std::string& fileUrl : std::exchange(_lateFiles, {})) {
        const auto request = MakeRequest(fileUrl, false);
        request->_requestTimeout = NO_TIMEOUT;
        GlobalDownloadQueue::_pInstance()->Download(request);
    }
}

// ---- debug page

void RemoteConfigFacade::BuildDebugPage() {
    constexpr const char* TITLE = "REMOTE CONFIG";
    TovixDebugMenuManager::UnregisterRootDebugMenu(TITLE);
    const auto page = std::make_shared<TovixDebugMenu>(TITLE);
    page->_pIsSingleColumn(true);
    const Ref<RemoteConfigFacade> self = *this;
    const auto choices = [self] {
        return fmt::format(
            "Current stream ID: '{0}'\r\nCurrent version ID: {1} ({2})\r\nCurrent segment ID: '{3}' ('{4}')",
            self->_pCurrentStreamId(), self->_currentVersionId, self->_pCurrentVersionId(), self->_currentSegmentId,
            self->_pCurrentSegmentId());
    };
    page->AddInfoTextFunction(choices, true);
    const auto addToggle = [&](const char* turnOff, const char* turnOn, bool RemoteConfigFacade::*isOn,
                               void (RemoteConfigFacade::*set)(bool)) {
        const auto isOnNow = [=] { return std::invoke(isOn, *self); };
        page->AddButton([=] { return isOnNow() ? turnOff : turnOn; }, [=] { std::invoke(set, *self, !isOnNow()); });
    };
    page->AddButton("ForceUpdate", [self] { self->DoForceUpdate(); });
    addToggle("Disable config download", "Enable config download", &RemoteConfigFacade::_useRemoteConfig,
              &RemoteConfigFacade::SetUseRemoteConfig);
    addToggle("Disable text download", "Enable text download", &RemoteConfigFacade::_useRemoteText,
              &RemoteConfigFacade::SetUseRemoteText);
    addToggle("Disable segmentation", "Enable segmentation", &RemoteConfigFacade::_useSegmentation,
              &RemoteConfigFacade::SetUseSegmentation);
    page->AddButton("Forget segment", [self] { self->SetCurrentSegmentId({}); });
    for (const std::string& id : GetSegmentIds())
        page->AddButton("Set segment: " + id, [self, id] { self->SetCurrentSegmentId(id); });
    if (_streamsDict) {
        for (const std::string& id : GetStreamIds())
            page->AddButton("Set stream: " + id, [self, id] { self->SetCurrentStreamId(id); });
    }
    TovixDebugMenuManager::RegisterRootDebugMenu(page);
}

}  // namespace TovixEngine::BaaS
