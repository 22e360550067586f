#include "online/DownloadRequest.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "core/helpers/FileHelper.h"
#include "core/helpers/ReplaceAll.h"
#include "core/jobs/UpdateForwarder.h"
#include "platform/base/Log.h"
#include "platform/frame/Clock.h"
#include "platform/io/Files.h"
#include "platform/io/NumberText.h"
#include "platform/io/Text.h"
#include "platform/object/SceneObject.h"
#include "platform/render/Display.h"

namespace {
/// Stands for the data folder in addresses of shipped files.
constexpr std::string_view PACKAGE_FOLDER = "!/assets/";
constexpr int PARTIAL_CONTENT = 206;
/// A download has stalled while it stays within one of these.
constexpr int PROGRESS_STEPS = 100000;

int ProgressOf(const EngineWebRequest& request) { return static_cast<int>(request.Progress() * PROGRESS_STEPS); }

std::string WithSlash(std::string folder) {
    if (!folder.ends_with('/')) folder += '/';
    return folder;
}

bool IsFile(const Files::Path& path) {
    std::error_code error;
    return std::filesystem::is_regular_file(path, error);
}
}  // namespace

DownloadRequest::DownloadRequest()
    : _dataPath(WithSlash(std::filesystem::absolute(Files::PersistentFolder()).string())),
      _streamingPath(std::filesystem::absolute(Files::DataFolder()).string().append(PACKAGE_FOLDER)) {}

// ---- address and copies

void DownloadRequest::requestUrl(const std::string& url) {
    if (url == _rawURL) return;
    _rawURL = url;
    ProcessUrl();
}

void DownloadRequest::dataPath(const std::string& path) {
    if (path == _dataPath) return;
    _dataPath = WithSlash(path);
    ProcessUrl();
}

void DownloadRequest::ProcessUrl() {
    _requestURL = _rawURL;
    _pOnParseUrl.Raise(_requestURL);
    _requestURL = ReplaceAll(_requestURL, ASSET_BUNDLE_DEFAULT_FILETYPE, ASSET_BUNDLE_MOBILE_FILETYPE);
    fileName = GenerateFileNameFromURL(_requestURL);
    localFilePath = _dataPath + fileName;
    streamingFilePath = _streamingPath + fileName;
    _persistantHeaderInfoFilePath = makeLocalHeaderFilePath(localFilePath);
    _streamingHeaderInfoFilePath = makeLocalHeaderFilePath(streamingFilePath);
    InferAssetType();
}

/// By the address: the name of the copy has lost its ending.
void DownloadRequest::InferAssetType() {
    if (_assetTypeExpected != EDownloadAssetType::NONE) return;
    const std::string_view path = std::string_view(_requestURL).substr(0, _requestURL.find_first_of("?#"));
    const auto isEnding = [ending = Text::Split(path, '.').back()](std::string_view extension) {
        return Text::IsSameWord(ending, extension);
    };
    if (std::ranges::any_of(IMAGE_FILE_EXTENSIONS, isEnding)) _assetTypeExpected = EDownloadAssetType::TEXTURE;
}

std::string DownloadRequest::GenerateFileNameFromURL(std::string url) {
    for (const std::string_view part : URL_FILENAME_PARTS_TO_REPLACE) {
        url = ReplaceAll(url, part, URL_FILENAME_REPLACEMENT);
    }
    return url;
}

std::string DownloadRequest::makeLocalHeaderFilePath(std::string_view downloadPath) {
    const auto dot = downloadPath.rfind('.');
    const auto slash = downloadPath.rfind('/');
    if (dot != downloadPath.npos && (slash == downloadPath.npos || dot > slash))
        downloadPath = downloadPath.substr(0, dot);
    return std::string(downloadPath) + "_headerInfo.txt";
}

bool DownloadRequest::hasLocalFile() const { return IsFile(localFilePath); }
bool DownloadRequest::hasLocalHeaderFile() const { return IsFile(_persistantHeaderInfoFilePath); }
bool DownloadRequest::hasLocalStreamingFile() const { return IsFile(Files::DataFolder() / fileName); }
bool DownloadRequest::hasLocalStreamingHeaderFile() const {
    return IsFile(Files::DataFolder() / Files::Path(_streamingHeaderInfoFilePath).filename());
}

void DownloadRequest::SetAssetType(EDownloadAssetType type) {
    Log::Info("[DownloadRequest] Asset type expected: " + EnumText(type));
    _assetTypeExpected = type;
}

// ---- one run

void DownloadRequest::_pOnResult(const Owner& owner, std::function<void()> action) {
    for (Event<DownloadRequest&>* report : {&onSuccessCallBack, &onFailCallback}) {
        report->Add(owner, [action](DownloadRequest&) { action(); });
    }
}

void DownloadRequest::ClearDownload() {
    destroyUpdateObject();
    _hasEncounteredFatalError = false;
    hasTriedStreamingAssets = false;
    _hasPreprocessed = false;
    _hasCacheTimeoutBeenSet = false;
    _hasDLDateBeenSet = false;
    _hasBeenDownloaded = false;
}

void DownloadRequest::onPreProcessComplete() {
    _hasPreprocessed = true;
    download();
}

void DownloadRequest::download() {
    if (!_hasPreprocessed) return preProcessRequest();
    numAttempts = 0;
    Log("Starting download...");
    if (doLocalDownload && hasLocalFile()) {
        Log("Downloading local file.");
        startLocalDownload();
    } else if (doLocalDownload && !hasTriedStreamingAssets) {
        Log("Downloading local file from streaming assets");
        startLocalDownload();
    } else if (!doRemoteDownload) {
        if (_downloadLocation == DownloadLocation::REMOTE) _downloadLocation = DownloadLocation::LOCAL_PERSISTANT;
        Log("Unable to download local file.");
        fail();
    } else {
        if (doLocalDownload) {
            Log(fmt::format("File locations [{}] and [{}] were checked for existing asset and none were found.",
                            localFilePath, streamingFilePath));
            Log(fmt::format("No local copy of asset [{}] exists. Starting download from [{}]", requestName,
                            _requestURL));
        } else {
            Log("Forcing new download from [" + _requestURL + "]");
        }
        startRemoteDownload();
    }
}

void DownloadRequest::BeginAttempt(DownloadLocation location) {
    _currentStatus = DownloadStatus::DOWNLOADING;
    _lastBytes = 0;
    _timeoutTimer = 0;
    _downloadLocation = location;
    _downloadLibraryUsed = EDownloadLibrary::ENGINE_WEBREQUEST;
    ensureUpdateObject();
}

void DownloadRequest::startLocalDownload() {
    const bool isKept = hasLocalFile();
    BeginAttempt(isKept ? DownloadLocation::LOCAL_PERSISTANT : DownloadLocation::LOCAL_STREAMING);
    const std::string url = isKept ? FileHelper::AddLocalFileUrlScheme(localFilePath)
                                   : "jar:" + FileHelper::AddLocalFileUrlScheme(streamingFilePath);
    Log("Downloading from Local file path [" + url + "]");
    _engineWebRequest = CreateAndSendEngineWebRequest(url, _assetTypeExpected, doCacheDownload);
}

void DownloadRequest::startRemoteDownload() {
    BeginAttempt(DownloadLocation::REMOTE);
    _engineWebRequest = CreateAndSendEngineWebRequest(_requestURL, _assetTypeExpected, doCacheDownload, formData,
                                                      _postData, "application/json", formHeaders);
    if (maxBytes) _engineWebRequest->LimitBody(*maxBytes);
    Log("Request sent [" + _requestURL + "]");
}

void DownloadRequest::ensureUpdateObject() {
    const std::string name = "Download [" + fileName + "]";
    if (_updateObject) {
        _updateObject->SetName(name);
        return;
    }
    _updateObject = SceneObject::Make(name);
    // Nobody else needs to hold the request while it works.
    _updateObject->Add<UpdateForwarder>().OnUpdateFunction = [self = shared_from_this()] { self->Update(); };
}

void DownloadRequest::destroyUpdateObject() {
    if (_updateObject) SceneObject::Destroy(*_updateObject);
    _updateObject = {};
}

void DownloadRequest::Update() {
    if (doVerboseDebug) {
        Log(fmt::format("Updating [{}] download using [{}]. Current status [{}]", EnumText(_downloadLocation),
                        EnumText(_downloadLibraryUsed), EnumText(_currentStatus)));
    }
    if (_localHeaderInfoDownload_EngineWebRequest) updateLocalHeaderDownload_EngineWebRequest();
    if (_currentStatus != DownloadStatus::DOWNLOADING) return;
    UpdateEngineWebRequestDownload();
    _pOnUpdateDownload.Raise();
}

void DownloadRequest::UpdateEngineWebRequestDownload() {
    if (!_engineWebRequest) return Fail("Download became null.");
    const std::string& error = _engineWebRequest->Error();
    if (updateTimeout(ProgressOf(*_engineWebRequest))) {
        FailAttempt("Timed out after [" + NumberText::Of(_requestTimeout) + "] seconds.");
    } else if (!error.empty()) {
        FailAttempt("Error [" + error + "]");
    } else if (_engineWebRequest->IsDone()) {
        OnAttemptDone();
    }
}

void DownloadRequest::OnAttemptDone() {
    const int code = _engineWebRequest->Status();
    _hasBeenDownloaded = true;
    Log(fmt::format("Download complete. Response code [{}]", code));
    processResponseHeaders(*_engineWebRequest);
    if (_assetTypeExpected == EDownloadAssetType::ASSET_BUNDLE) {
        _assetBundleFromEngineWebRequest = _engineWebRequest->MakeAssetBundle();
    }
    if (code == PARTIAL_CONTENT) return FailAttempt("Download had response code 206 ( partial content )");
    if (doFail8x8Textures) {
        const auto texture = _engineWebRequest->Texture();
        if (texture && texture->width == 8 && texture->height == 8) {
            return FailAttempt("Download had 8x8 pixel texture. Assuming failed/corrupt download.");
        }
    }
    if (isTextGood && !isTextGood(_engineWebRequest->Text())) return FailedExternalVarification();
    const bool isKept = _engineWebRequest->DownloadHandler() == EDownloadHandler::ASSET_BUNDLE ||
                        cacheDownload(_engineWebRequest->Body());
    if (!isKept || !cacheHeaderInfo()) {
        _currentStatus = DownloadStatus::ERROR;
        _hasEncounteredFatalError = true;
        return fail();
    }
    _currentStatus = DownloadStatus::SUCCEEDED;
    postProcessResponse();
}

void DownloadRequest::FailAttempt(const std::string& why) {
    if (numAttempts >= maxAttempts) return Fail(why);
    Log(why);
    retry();
}

void DownloadRequest::Fail(const std::string& why) {
    Log(why);
    _currentStatus = DownloadStatus::FAILED;
    fail();
}

void DownloadRequest::FailedExternalVarification() { FailAttempt("Download has failed external verification."); }

bool DownloadRequest::updateTimeout(int progress) {
    if (progress == _lastBytes) {
        _timeoutTimer += Clock::UnscaledDelta();
        if (doVerboseDebug) {
            Log(fmt::format("Updating timeout [{}/{}]", NumberText::Of(std::trunc(_timeoutTimer * 10) / 10),
                            NumberText::Of(_requestTimeout)));
        }
    } else {
        _timeoutTimer = 0;
        if (doVerboseDebug) Log(fmt::format("Updating progress [{}%]", progress * 100 / PROGRESS_STEPS));
    }
    _lastBytes = progress;
    return _requestTimeout >= 0 && _timeoutTimer > _requestTimeout;
}

void DownloadRequest::retry() {
    Log("Retrying download...");
    ++numAttempts;
    if (_downloadLocation == DownloadLocation::REMOTE) {
        startRemoteDownload();
    } else {
        startLocalDownload();
    }
}

void DownloadRequest::success() {
    const bool isRemote = _downloadLocation == DownloadLocation::REMOTE;
    if (doLocalHeaderInfo && !_hasCheckedForLocalHeaderInfo && !isRemote) return fetchLocalHeaderInfo();
    parseDownloadTime();
    if (!isRemote && doUseCacheTimeout && !_pIsCacheInDate()) {
        const bool isShipped = _downloadLocation == DownloadLocation::LOCAL_STREAMING;
        Log(isShipped ? "Streaming assets copy was out of date. Checking persistant location"
                      : "Locally cached copy was out of date. Downloading remotely");
        ClearDownload();
        hasTriedStreamingAssets = isShipped;
        if (!isShipped) doLocalDownload = doLocalHeaderInfo = false;
        return download();
    }
    destroyUpdateObject();
    onSuccessCallBack.Raise(*this);
}

void DownloadRequest::fail() {
    if (!hasTriedStreamingAssets && _downloadLocation == DownloadLocation::LOCAL_STREAMING) {
        hasTriedStreamingAssets = true;
        return download();
    }
    Log("Request failed [" + _pErrorString().value_or("") + "]");
    destroyUpdateObject();
    onFailCallback.Raise(*this);
}

// ---- what the server said about a copy

void DownloadRequest::fetchLocalHeaderInfo() {
    _hasCheckedForLocalHeaderInfo = true;
    _lastBytes = 0;
    _timeoutTimer = 0;
    ensureUpdateObject();
    const std::string url = _downloadLocation == DownloadLocation::LOCAL_STREAMING
                                ? "jar:" + FileHelper::AddLocalFileUrlScheme(_streamingHeaderInfoFilePath)
                                : FileHelper::AddLocalFileUrlScheme(_persistantHeaderInfoFilePath);
    Log("Fetching local header info from [" + url + "]");
    _localHeaderInfoDownload_EngineWebRequest = CreateAndSendEngineWebRequest(url, EDownloadAssetType::NONE, false);
}

void DownloadRequest::updateLocalHeaderDownload_EngineWebRequest() {
    const EngineWebRequest& read = *_localHeaderInfoDownload_EngineWebRequest;
    if (!read.Error().empty()) {
        Log("local header file download failed. Error [" + read.Error() + "]");
        localHeaderInfoDownloadFail();
    } else if (read.IsDone()) {
        localHeaderInfoDownloadSuccess();
    } else if (updateTimeout(ProgressOf(read))) {
        Log("local header file download failed. Timed out.");
        localHeaderInfoDownloadFail();
    }
}

/// A copy without them is taken as it is.
void DownloadRequest::localHeaderInfoDownloadFail() {
    _localHeaderInfoDownload_EngineWebRequest.reset();
    destroyUpdateObject();
    success();
}

void DownloadRequest::localHeaderInfoDownloadSuccess() {
    const std::string text(_localHeaderInfoDownload_EngineWebRequest->Text());
    if (text.empty()) {
        Log("local header file download succeeded but was empty!");
        return localHeaderInfoDownloadFail();
    }
    Log("Local header file downloaded. [" + HeaderInfo::WithoutLayout(text) + "]");
    _responseHeaders.AddFrom(text);
    _localHeaderInfoDownload_EngineWebRequest.reset();
    destroyUpdateObject();
    success();
}

void DownloadRequest::processResponseHeaders(const EngineWebRequest& request) {
    if (!request.Headers()) return OnNoResponseHeaders();
    _responseHeaders = {};
    for (const auto& [name, value] : *request.Headers()) _responseHeaders.Add(name, value);
}

void DownloadRequest::parseDownloadTime() {
    if (_currentStatus != DownloadStatus::SUCCEEDED) return;
    _downloadTime = _responseHeaders.DownloadDate();
    _hasDLDateBeenSet = true;
    const auto timeout = _responseHeaders.CacheTimeout();
    if (!timeout) doUseCacheTimeout = false;
    _cacheTimeout = timeout.value_or(TimeSpan());
    _hasCacheTimeoutBeenSet = true;
}

DateTime DownloadRequest::_pDownloadDate() {
    if (!_hasDLDateBeenSet) parseDownloadTime();
    return _downloadTime;
}

TimeSpan DownloadRequest::_pCacheTimeout() {
    if (!_hasCacheTimeoutBeenSet) parseDownloadTime();
    return _cacheTimeout;
}

bool DownloadRequest::_pIsCacheInDate() {
    const TimeSpan timeout = _pCacheTimeout();
    return timeout > TimeSpan() && DateTime::Now() < _pDownloadDate() + timeout;
}

// ---- keeping a copy

bool DownloadRequest::MakeDataFolder() const {
    if (Files::Exists(_dataPath)) return true;
    Log("Directory [" + _dataPath + "] did not exist, attempting to Create.");
    std::error_code error;
    std::filesystem::create_directories(_dataPath, error);
    if (!error) return true;
    Log::Error("Failed to Create directory, EXEPTION: " + error.message(), _dataPath);
    return false;
}

bool DownloadRequest::cacheDownload(const std::string& bytes) const {
    if (!doCacheDownload || _downloadLocation != DownloadLocation::REMOTE) return true;
    Log("Download complete. Writing download to file [" + localFilePath + "]");
    if (!MakeDataFolder()) return false;
    if (Files::Write(localFilePath, bytes)) return true;
    Log::Error(
        fmt::format("Failed to write download [{}] to file! Error [{} cannot be written]", requestName, localFilePath));
    return false;
}

bool DownloadRequest::cacheHeaderInfo() const {
    if (!doCacheHeaderInfo || _downloadLocation != DownloadLocation::REMOTE) return true;
    Log("Header info save location [" + _persistantHeaderInfoFilePath + "]");
    if (!MakeDataFolder()) return false;
    if (Files::Write(_persistantHeaderInfoFilePath, _responseHeaders.ToText())) return true;
    Log::Error(fmt::format("Failed to write header info to file! Error [{} cannot be written]",
                           _persistantHeaderInfoFilePath));
    return false;
}

// ---- results

std::optional<std::string> DownloadRequest::_pResponseString() const {
    if (!_pHasResponse()) return {};
    const bool hasBody =
        _engineWebRequest->IsDone() && _engineWebRequest->DownloadHandler() && _engineWebRequest->Error().empty();
    return hasBody ? std::string(_engineWebRequest->Text()) : "";
}

std::shared_ptr<const Picture> DownloadRequest::_pResponseTexture() const {
    return _engineWebRequest ? _engineWebRequest->Texture() : nullptr;
}

std::shared_ptr<AssetBundle> DownloadRequest::_pAssetBundle() const {
    return _pHasResponse() ? _assetBundleFromEngineWebRequest : nullptr;
}

std::optional<std::string> DownloadRequest::_pErrorString() const {
    if (_requestTimeout >= 0 && _timeoutTimer > _requestTimeout) return "Download request timed out";
    return _engineWebRequest ? std::optional(_engineWebRequest->Error()) : std::nullopt;
}

std::string DownloadRequest::_pRequestURLWithFormData() const {
    std::string url = _requestURL;
    char mark = '?';
    for (const FormDataEntry& entry : formData) {
        url.append(1, mark).append(entry.key).append("=").append(entry.value);
        mark = '&';
    }
    return url;
}

std::string DownloadRequest::FindFormData(std::string_view key, std::string_view defaultValue) const {
    const auto found = std::ranges::find(formData, key, &FormDataEntry::key);
    return found == formData.end() ? std::string(defaultValue) : found->value;
}

int DownloadRequest::parseResponseCode(std::string_view statusLine) const {
    const auto pieces = Text::Split(statusLine, ' ');
    if (pieces.size() < 3) {
        Log("invalid response status: " + std::string(statusLine));
        return 0;
    }
    const auto code = NumberText::ToInt(pieces[1]);
    if (!code) Log("invalid response code: " + std::string(pieces[1]));
    return code.value_or(0);
}

// ---- putting requests together

EngineWebRequest DownloadRequest::CreateAndSendEngineWebRequest(
    const std::string& url, EDownloadAssetType assetTypeExpected, bool cacheDownload,
    const std::vector<FormDataEntry>& form, const std::string& postData, const std::string& postDataContentType,
    const std::map<std::string, std::string>& requestHeaders) {
    EngineWebRequest request = CreateEngineWebRequest(url, form, postData, postDataContentType);
    SendEngineWebRequest(request, assetTypeExpected, cacheDownload, requestHeaders);
    return request;
}

EngineWebRequest DownloadRequest::CreateEngineWebRequest(const std::string& url, const std::vector<FormDataEntry>& form,
                                                         const std::string& postData,
                                                         const std::string& postDataContentType) {
    if (!form.empty()) return EngineWebRequest::PostForm(url, form);
    if (postData.empty()) return EngineWebRequest::Get(url);
    return EngineWebRequest::Post(url, postData, postDataContentType);
}

void DownloadRequest::SendEngineWebRequest(EngineWebRequest& request, EDownloadAssetType assetTypeExpected,
                                           bool cacheDownload,
                                           const std::map<std::string, std::string>& requestHeaders) {
    for (const auto& [name, value] : requestHeaders) request.SetRequestHeader(name, value);
    CreateDownloadHandler(request, assetTypeExpected, cacheDownload);
    request.Send();
}

void DownloadRequest::CreateDownloadHandler(EngineWebRequest& request, EDownloadAssetType assetTypeExpected,
                                            bool cacheDownload) {
    const bool isBundle = assetTypeExpected == EDownloadAssetType::ASSET_BUNDLE && !cacheDownload;
    request.SetDownloadHandler(isBundle                                           ? EDownloadHandler::ASSET_BUNDLE
                               : assetTypeExpected == EDownloadAssetType::TEXTURE ? EDownloadHandler::TEXTURE
                                                                                  : EDownloadHandler::BUFFER);
}

void DownloadRequest::CreateDownloadHandler() {
    if (_engineWebRequest) {
        CreateDownloadHandler(*_engineWebRequest, _assetTypeExpected, doCacheDownload);
    } else {
        Log::Error("[DownloadRequest] _engineWebRequest is null");
    }
}

void DownloadRequest::Log(std::string_view message) const {
    if (doDebug || doVerboseDebug) Log::Info("DownloadRequest: " + std::string(message));
}
