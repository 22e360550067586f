#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "core/jobs/JobCounter.h"
#include "core/singletons/WithInstance.h"
#include "core/startup/InitialisationProxy.h"
#include "online/RemoteConfigSetters.h"
#include "platform/base/PerRun.h"
#include "platform/io/Json.h"
#include "platform/object/Component.h"
#include "platform/object/Event.h"

class DownloadRequest;
class ScreenBase;

namespace TovixEngine::BaaS {

/// The balancing values of the game: those shipped with it, or newer ones from a server, or the copy kept of those.
///
/// While the game starts it fetches a few short lists that tell which files are meant for this device, then the files
/// themselves. Whatever goes wrong, it becomes ready with the best there is. Readers take their section once it is
/// ready:
///
///     if (RemoteConfigFacade::_pIsConfigDataReady()) ReadConfig(); else
///     RemoteConfigFacade::_OnConfigDataReady->Add<...>(*this);
///
/// README.md tells how to try out changed files.
class RemoteConfigFacade final : public WithInstance<RemoteConfigFacade>,
                                 public InitialisationProxy::ITarget,
                                 public RemoteConfigSetters {
public:
    static constexpr std::string_view DEFAULT_STREAM_ID = "LIVE";
    static constexpr int DEFAULT_VERSION_ID = 0;
    static constexpr std::string_view DEFAULT_VERSION_NAME = "Zero";
    static constexpr std::string_view MISSING_VERSION_NAME = "<unnamed version>";
    static constexpr std::string_view DEFAULT_SEGMENT_ID = "DEFAULT";

    static constexpr char DEFAULT_STREAM_DATA_FILENAME[] = "streams.json";
    static constexpr char DEFAULT_STREAM_FILES_SUB_DIR[] = "streams/%STR%";
    static constexpr char DEFAULT_VERSION_DATA_FILENAME[] = "versions.json";
    static constexpr char DEFAULT_VERSION_FILES_SUB_DIR[] = "versions/v%VER%";
    static constexpr char DEFAULT_SEGMENT_DATA_FILENAME[] = "segments.json";
    static constexpr char DEFAULT_SEGMENT_FILES_SUB_DIR[] = "segments/%SEG%";
    static constexpr char DEFAULT_CONFIG_FILENAME[] = "balancing.json";
    static constexpr char DEFAULT_TEXT_FILENAME[] = "localisation.txt";

    struct StreamData {
        std::string _streamId;
    };
    struct VersionData {
        int _versionId;
        std::string _versionName;
        int _appVersionMin;
        bool _cleanInstallOnly;
        std::optional<int> _upgradeFromVersionId;
    };
    struct SegmentData {
        std::string _segmentId;
        float _chance;
    };

    static bool _pIsConfigDataReady();
    /// Once, when the configuration becomes ready.
    static inline PerRun<Event<>> _OnConfigDataReady;
    /// Shown to those whose game is too old.
    static inline PerRun<Ref<ScreenBase>> _pForceUpdatePopup;

    const Json& _pConfigData() const { return _configData; }
    const std::optional<std::string>& _pConfigVersion() const { return _configVersion; }
    /// No node when there is no such section, or no configuration at all.
    Json GetConfigDataSection(std::string_view sectionID) const;
    /// Tells all that decided about the present values, such as LIVE-3-B-1.4.
    std::string BuildFullConfigID() const;

    // ---- start-up

    InitialisationState _pInitialisationState() const override { return _initState; }
    void _pInitialisationState(InitialisationState state) override { _initState = state; }
    void OnStartInitialising() override;
    InitialisationState OnUpdateInitialising() override;
    void Init(std::function<void()> onInitComplete);

    /// Kept on the device. What is fetched changes with the next start.
    void SetUseRemoteConfig(bool value);
    void SetUseRemoteText(bool value);
    void SetUseSegmentation(bool value);

    // ---- files

    std::string _pStreamDataUrl() const { return GetRemoteFileUrl(_streamDataFileName, false, false, false); }
    std::string _pVersionDataUrl() const { return GetRemoteFileUrl(_versionDataFileName, false, true, false); }
    std::string _pSegmentDataUrl() const { return GetRemoteFileUrl(_segmentDataFileName, false, true, true); }
    std::string _pRemoteConfigUrl() const { return GetRemoteFileUrl(_remoteConfigFileName, true, true, true); }
    std::string _pRemoteTextUrl() const { return GetRemoteFileUrl(_remoteTextFileName, true, true, true); }
    /// Empty for a file without a name, which is not fetched.
    std::string GetRemoteFileUrl(std::string_view fileName, bool isSegmentable, bool isStreamable,
                                 bool isVersionable) const;

    /// Calls once, with the empty text when the file is neither to be had from the server nor from the copies.
    using DOnTextFile = std::function<void(const std::string& text)>;
    void DownloadTextFile(const std::string& fileUrl, DOnTextFile onComplete);
    void DownloadTextFile(const std::string& fileUrl, bool useCachedFile, DOnTextFile onComplete);
    static void SetUseCachedFile(DownloadRequest& request, bool useCachedConfig);

    // ---- which files: stream, version and segment

    void InitStreams();
    void InitVersions();
    void InitSegmentation();
    void ProcessStreamData(const Json& data);
    void ProcessVersionData(const Json& data);
    void ProcessSegmentData(const Json& data);
    void InitCurrentStream();
    void InitCurrentVersion();
    void InitCurrentSegment();

    /// A change is kept on the device. Nothing (or a negative version) forgets the choice.
    void SetCurrentStreamId(const std::string& id);
    void SetCurrentVersionId(int id);
    void SetCurrentSegmentId(const std::string& id);
    bool IsValidStreamId(const std::string& id) const;
    bool IsValidVersionId(int id) const;
    bool IsValidSegmentId(const std::string& id) const;

    /// Whether the list has been read in this run.
    bool _pHasValidStreamData() const { return _streamsDict.has_value(); }
    bool _pHasValidVersionData() const { return _versionsDict.has_value(); }
    bool _pHasValidSegmentData() const { return _segmentsDict.has_value(); }
    int _pSegmentCount() const { return _segmentsDict ? static_cast<int>(_segmentsDict->size()) : 0; }
    /// Other streams can be chosen, but nothing is fetched from them yet.
    std::string _pCurrentStreamId() const { return std::string(DEFAULT_STREAM_ID); }
    int _pCurrentVersionId() const { return _currentVersionId < 1 ? DEFAULT_VERSION_ID : _currentVersionId; }
    std::string _pCurrentSegmentId() const;
    std::vector<std::string> GetStreamIds() const;
    std::vector<int> GetVersionIds() const;
    std::vector<std::string> GetVersionNames() const;
    std::vector<std::string> GetSegmentIds() const;

    /// The highest version that this app, with the version it had so far, may take.
    int DetemineVersionId(int currVersionId) const;
    /// Draws by weight. Empty when there are no segments.
    std::string AssignSegmentId() const;

    void OnCreate() override;

private:
    /// One of the lists that decide which files are fetched.
    struct ListStep {
        std::string url;
        void (RemoteConfigFacade::*prepare)();
        void (RemoteConfigFacade::*process)(const Json&);
        void (RemoteConfigFacade::*after)();
        void (RemoteConfigFacade::*next)();
    };
    /// On its way from the server.
    struct ServerFetch {
        std::shared_ptr<DownloadRequest> request;
        int downloadId;
        std::string fileUrl;
        DOnTextFile onComplete;
    };

    void ReadShippedConfig();
    void DownloadStreamData();
    void DownloadVersionData();
    void DownloadSegmentData();
    void DownloadList(const ListStep& step);
    void DownloadRemoteFiles();
    void DownloadRemoteConfig() { DownloadRemoteFile(_pRemoteConfigUrl(), &RemoteConfigFacade::TakeConfig); }
    void DownloadRemoteText() { DownloadRemoteFile(_pRemoteTextUrl(), &RemoteConfigFacade::TakeText); }
    void DownloadRemoteFile(const std::string& fileUrl, void (RemoteConfigFacade::*take)(const Json&, bool isFresh));
    void TakeConfig(const Json& data, bool isFresh);
    void TakeText(const Json& data, bool /*isFresh*/) { _textData = data; }
    /// False, and nothing read, for anything but one whole JSON object that has members and a sensible length.
    static bool ReadJson(std::string_view text, const std::string& source, Json& data);
    static std::shared_ptr<DownloadRequest> MakeRequest(const std::string& fileUrl, bool useCachedFile);
    bool TakeServerFetch(const DownloadRequest& request);
    void StopWaitingForServer();
    void FetchLateFiles();

    void OnAllDataReady();
    bool CheckApiVersion();
    bool CheckMinVersion();
    bool AsksForNewerGame(const Json& data) const;
    void DoForceUpdate();
    void BuildDebugPage();

    void BuildStreamsDict();
    void BuildVersionsDict();
    void BuildSegmentsDict();
    bool IsVersionAllowed(const VersionData& version, int appVersion, int currVersionId) const;

    /// The configuration format that this game understands.
    int _clientApiVersion = 0;
    bool _useStaticConfig = false;
    /// The shipped configuration: the name of a text.
    std::string _staticConfigJson;
    /// When empty, ConfigServerAddress counts; without either nothing is fetched.
    std::string _remoteFilesServerRoot;
    /// How long, in seconds, start-up waits for the server before it goes on with what is on the device. 0 is without
    /// end.
    float _initWaitTimeout = 0;
    std::string _streamDataFileName = DEFAULT_STREAM_DATA_FILENAME;
    std::string _streamFilesSubDir = DEFAULT_STREAM_FILES_SUB_DIR;
    std::string _currentStreamId;
    std::string _versionDataFileName = DEFAULT_VERSION_DATA_FILENAME;
    std::string _versionFilesSubDir = DEFAULT_VERSION_FILES_SUB_DIR;
    int _currentVersionId = -1;
    /// For a scene editor; the running game always checks.
    bool _checkAppVersionInEditor = false;
    bool _useSegmentation = false;
    std::string _segmentDataFileName = DEFAULT_SEGMENT_DATA_FILENAME;
    std::string _segmentFilesSubDir = DEFAULT_SEGMENT_FILES_SUB_DIR;
    std::string _currentSegmentId;
    bool _useRemoteConfig = false;
    std::string _remoteConfigFileName = DEFAULT_CONFIG_FILENAME;
    bool _useRemoteText = false;
    std::string _remoteTextFileName = DEFAULT_TEXT_FILENAME;

    std::vector<StreamData> _streams;
    std::optional<std::map<std::string, StreamData>> _streamsDict;
    std::vector<VersionData> _versions;
    std::optional<std::map<int, VersionData>> _versionsDict;
    std::vector<SegmentData> _segments;
    std::optional<std::map<std::string, SegmentData>> _segmentsDict;

    Json _configData;
    /// It came from the server in this run. No other configuration can hold the start.
    bool _isConfigFresh = false;
    bool _isConfigDataReady = false;
    Json _textData;
    std::optional<std::string> _configVersion;
    bool _isBlockInitQueue = false;
    InitialisationState _initState = InitialisationState::WAITING_TO_START;

    std::shared_ptr<JobCounter> _jobs;
    std::vector<ServerFetch> _serverFetches;
    /// The addresses that the server has answered in this run.
    std::set<std::string> _freshFiles;
    bool _isServerTooSlow = false;
    /// Those that start-up had no time to ask for.
    std::vector<std::string> _lateFiles;
    double _initStartTime = 0;

    FIELDS(Component, _clientApiVersion, _useStaticConfig, _staticConfigJson, _remoteFilesServerRoot, _initWaitTimeout,
           _streamDataFileName, _streamFilesSubDir, _currentStreamId, _versionDataFileName, _versionFilesSubDir,
           _checkAppVersionInEditor, _useSegmentation, _segmentDataFileName, _segmentFilesSubDir, _currentSegmentId,
           _useRemoteConfig, _remoteConfigFileName, _useRemoteText, _remoteTextFileName)
};

}  // namespace TovixEngine::BaaS
