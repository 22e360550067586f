#pragma once

#include <array>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "online/EngineWebRequest.h"
#include "online/HeaderInfo.h"
#include "online/IWebRequest.h"
#include "platform/base/Enum.h"
#include "platform/object/Event.h"
#include "platform/object/Ref.h"

class SceneObject;

ENUM(DownloadStatus, NOT_DOWNLOADING, DOWNLOADING, FAILED, SUCCEEDED, ERROR)
/// The server, the copy kept from an earlier download, or the copy shipped with the game.
ENUM(DownloadLocation, REMOTE, LOCAL_PERSISTANT, LOCAL_STREAMING)
ENUM(EDownloadLibrary, ENGINE, WEB_PLUGIN, ENGINE_WEBREQUEST)
ENUM(EDownloadAssetType, NONE, TEXT, TEXTURE, ASSET_BUNDLE)

/// Fetches one file, from the server or from a copy on this device, and keeps what it downloads for later.
///
/// Each Send ends with exactly one report, to the success or to the failure listeners. The request keeps itself alive
/// until then; make it with std::make_shared.
class DownloadRequest : public IWebRequest, public std::enable_shared_from_this<DownloadRequest> {
public:
    static constexpr int MAX_RETRYS = 3;
    static constexpr float DEFAULT_TIMEOUT = 2.5f;
    static constexpr std::string_view ASSET_BUNDLE_DEFAULT_FILETYPE = ".engine3d";
    static constexpr std::string_view ASSET_BUNDLE_MOBILE_FILETYPE = ".assetbundle";
    static constexpr std::array<std::string_view, 6> URL_FILENAME_PARTS_TO_REPLACE = {"://", ".", "/", "?", "&", "="};
    static constexpr std::string_view URL_FILENAME_REPLACEMENT = "_";
    static constexpr std::array<std::string_view, 10> IMAGE_FILE_EXTENSIONS = {"png",  "jpeg", "jpg", "bmp", "gif",
                                                                               "tiff", "ppm",  "pgm", "pbm", "pnm"};

    using DOnParseUrl = Event<std::string&>;

    DownloadRequest();

    // ---- set before it is sent

    const std::string& requestUrl() const { return _requestURL; }
    void requestUrl(const std::string& url);
    /// Where copies are kept.
    const std::string& dataPath() const { return _dataPath; }
    void dataPath(const std::string& path);
    /// Without one, the address of a picture asks for a texture.
    void SetAssetType(EDownloadAssetType type);

    /// For logs.
    std::string requestName;
    /// Sent as a form when there is any; otherwise the post data is sent, as JSON, when that is not empty.
    std::vector<FormDataEntry> formData;
    std::string _postData;
    std::map<std::string, std::string> formHeaders;
    bool doDebug = false;
    bool doVerboseDebug = false;
    /// An attempt fails after so many seconds without any progress. Negative ones switch that off.
    float _requestTimeout = DEFAULT_TIMEOUT;
    int maxAttempts = MAX_RETRYS;
    /// In bytes, for the caller's own books.
    int downloadSize = 0;

    bool doRemoteDownload = true;
    bool doLocalDownload = true;
    /// Reads, after a copy, what the server once said about it.
    bool doLocalHeaderInfo = true;
    bool doCacheDownload = true;
    bool doCacheHeaderInfo = true;
    /// Refuses copies that are out of date.
    bool doUseCacheTimeout = true;
    /// Some servers send a tiny picture in place of a missing one.
    bool doFail8x8Textures = false;
    /// A longer answer from the server counts as a failed attempt.
    std::optional<std::size_t> maxBytes;
    /// What it refuses counts as a failed attempt, and so never takes the place of a good copy.
    std::function<bool(std::string_view text)> isTextGood;

    Event<DownloadRequest&> onSuccessCallBack;
    Event<DownloadRequest&> onFailCallback;
    /// May rewrite the address.
    DOnParseUrl _pOnParseUrl;
    /// Every frame while it downloads.
    Event<> _pOnUpdateDownload;

    // ---- running

    void Send() override { download(); }
    void _pOnResult(const Owner& owner, std::function<void()> action) override;
    std::string ToString() const override { return "DownloadRequest"; }
    /// Makes it ready for another Send.
    void ClearDownload();

    // ---- results

    DownloadStatus _pCurrentStatus() const { return _currentStatus; }
    DownloadLocation _pDownloadLocation() const { return _downloadLocation; }
    /// An answer came, good or bad.
    bool _pHasBeenDownloaded() const { return _hasBeenDownloaded; }
    /// What was downloaded could not be kept.
    bool _pHasEncounteredFatalError() const { return _hasEncounteredFatalError; }
    bool _pHasResponse() const {
        return _engineWebRequest && _downloadLibraryUsed == EDownloadLibrary::ENGINE_WEBREQUEST;
    }
    /// None before the first attempt, and empty until one has succeeded.
    std::optional<std::string> _pResponseString() const;
    std::shared_ptr<const Picture> _pResponseTexture() const;
    std::shared_ptr<AssetBundle> _pAssetBundle() const;
    std::optional<std::string> _pErrorString() const;
    float _pDecimalProgress() const { return _engineWebRequest ? _engineWebRequest->Progress() : 0; }
    std::string _pRequestURLWithFormData() const;
    std::string FindFormData(std::string_view key, std::string_view defaultValue) const;
    /// 0, and a line in the debug log, for what is no status line.
    int parseResponseCode(std::string_view statusLine) const;

    // ---- the copies of this file

    static std::string GenerateFileNameFromURL(std::string url);
    static std::string makeLocalHeaderFilePath(std::string_view downloadPath);
    const std::string& LocalFilePath() const { return localFilePath; }
    bool hasLocalFile() const;
    bool hasLocalHeaderFile() const;
    bool hasLocalStreamingFile() const;
    bool hasLocalStreamingHeaderFile() const;
    DateTime _pDownloadDate();
    TimeSpan _pCacheTimeout();
    bool _pIsCacheInDate();

    // ---- how requests are put together

    static EngineWebRequest CreateAndSendEngineWebRequest(
        const std::string& url, EDownloadAssetType assetTypeExpected, bool cacheDownload,
        const std::vector<FormDataEntry>& form = {}, const std::string& postData = {},
        const std::string& postDataContentType = {}, const std::map<std::string, std::string>& requestHeaders = {});
    static EngineWebRequest CreateEngineWebRequest(const std::string& url, const std::vector<FormDataEntry>& form,
                                                   const std::string& postData, const std::string& postDataContentType);
    static void SendEngineWebRequest(EngineWebRequest& request, EDownloadAssetType assetTypeExpected,
                                     bool cacheDownload, const std::map<std::string, std::string>& requestHeaders);
    static void CreateDownloadHandler(EngineWebRequest& request, EDownloadAssetType assetTypeExpected,
                                      bool cacheDownload);
    /// Gives the present request a fresh one.
    void CreateDownloadHandler();

protected:
    /// Before a run. An override that needs time calls onPreProcessComplete when it is ready.
    virtual void preProcessRequest() { onPreProcessComplete(); }
    void onPreProcessComplete();
    /// After a good answer. An override that needs time calls onPostProcessComplete.
    virtual void postProcessResponse() { success(); }
    void onPostProcessComplete() { success(); }
    /// In place of that, when what came turns out to be bad: tries again while it may.
    void FailedExternalVarification();

private:
    void ProcessUrl();
    void InferAssetType();
    void download();
    void startLocalDownload();
    void startRemoteDownload();
    void BeginAttempt(DownloadLocation location);
    void Update();
    void UpdateEngineWebRequestDownload();
    void OnAttemptDone();
    void FailAttempt(const std::string& why);
    void Fail(const std::string& why);
    bool updateTimeout(int progress);
    void retry();
    void success();
    void fail();

    void fetchLocalHeaderInfo();
    void updateLocalHeaderDownload_EngineWebRequest();
    void localHeaderInfoDownloadSuccess();
    void localHeaderInfoDownloadFail();

    bool cacheDownload(const std::string& bytes) const;
    bool cacheHeaderInfo() const;
    bool MakeDataFolder() const;
    void processResponseHeaders(const EngineWebRequest& request);
    void OnNoResponseHeaders() { _responseHeaders = {}; }
    void parseDownloadTime();

    void ensureUpdateObject();
    void destroyUpdateObject();
    void Log(std::string_view message) const;

    std::string _rawURL;
    std::string _requestURL;
    std::string _dataPath;
    std::string _streamingPath;
    std::string fileName;
    std::string localFilePath;
    std::string streamingFilePath;
    std::string _persistantHeaderInfoFilePath;
    std::string _streamingHeaderInfoFilePath;

    EDownloadAssetType _assetTypeExpected = EDownloadAssetType::NONE;
    /// ENGINE until the first attempt.
    EDownloadLibrary _downloadLibraryUsed = EDownloadLibrary::ENGINE;
    DownloadLocation _downloadLocation = DownloadLocation::REMOTE;
    DownloadStatus _currentStatus = DownloadStatus::NOT_DOWNLOADING;
    std::optional<EngineWebRequest> _engineWebRequest;
    std::optional<EngineWebRequest> _localHeaderInfoDownload_EngineWebRequest;
    std::shared_ptr<AssetBundle> _assetBundleFromEngineWebRequest;
    Ref<SceneObject> _updateObject;

    int numAttempts = 0;
    int _lastBytes = 0;
    float _timeoutTimer = 0;
    bool hasTriedStreamingAssets = false;
    bool _hasPreprocessed = false;
    bool _hasBeenDownloaded = false;
    bool _hasEncounteredFatalError = false;
    /// Never cleared: one look at what the server said is enough.
    bool _hasCheckedForLocalHeaderInfo = false;

    HeaderInfo _responseHeaders;
    DateTime _downloadTime;
    TimeSpan _cacheTimeout;
    bool _hasDLDateBeenSet = false;
    bool _hasCacheTimeoutBeenSet = false;
};

/// Only from a copy on this device, and only when that is up to date.
class DownloadRequest_LocalOnly : public DownloadRequest {
public:
    DownloadRequest_LocalOnly() { doRemoteDownload = doCacheDownload = doCacheHeaderInfo = false; }
};

/// Only from the server, keeping nothing.
class DownloadRequest_RemoteOnly : public DownloadRequest {
public:
    DownloadRequest_RemoteOnly() { doLocalDownload = doLocalHeaderInfo = doCacheDownload = doCacheHeaderInfo = false; }
};

/// Only from the server, keeping a copy.
class DownloadRequest_RemoteWCaching : public DownloadRequest {
public:
    DownloadRequest_RemoteWCaching() { doLocalDownload = doLocalHeaderInfo = false; }
};
