#include "online/DownloadManager.h"

#include <fmt/format.h>

#include <algorithm>
#include <utility>

#include "platform/base/Log.h"

DownloadManager::DownloadItem::DownloadItem(int id, std::string url, DResultCallback onResult,
                                            DProgressCallback onProgress, bool isStart)
    : _id(id), _url(std::move(url)), _onResult(std::move(onResult)), _onProgress(std::move(onProgress)) {
    if (isStart) Start();
}

void DownloadManager::DownloadItem::Start() {
    _www = EngineWebRequest::Get(_url);
    // The body stays readable as a text, and only becomes a picture for who asks.
    _www->SetDownloadHandler(EDownloadHandler::TEXTURE);
    _www->Send();
}

std::optional<std::string> DownloadManager::DownloadItem::_pText() const {
    return _www ? std::optional<std::string>(_www->Text()) : std::nullopt;
}

int DownloadManager::BeginDownload(std::string url, DResultCallback onResult, DProgressCallback onProgress) {
    return CreateDownload(std::move(url), std::move(onResult), std::move(onProgress), _isAllowAsync);
}

int DownloadManager::QueueDownload(std::string url, DResultCallback onResult, DProgressCallback onProgress) {
    return CreateDownload(std::move(url), std::move(onResult), std::move(onProgress), false);
}

int DownloadManager::CreateDownload(std::string url, DResultCallback onResult, DProgressCallback onProgress,
                                    bool isBegin) {
    const int id = _newDownloadId();
    _downloads.push_back(
        std::make_shared<DownloadItem>(id, std::move(url), std::move(onResult), std::move(onProgress), isBegin));
    return id;
}

std::shared_ptr<DownloadManager::DownloadItem> DownloadManager::FindDownload(int id) const {
    const auto found = std::ranges::find(_downloads, id, &DownloadItem::Id);
    return found == _downloads.end() ? nullptr : *found;
}

void DownloadManager::Update() {
    StartQueuedDownload();
    for (std::size_t i = 0; i < _downloads.size(); ++i) UpdateDownload(_downloads[i]);
    CleanDownloads();
}

void DownloadManager::StartQueuedDownload() {
    if (std::ranges::any_of(_downloads, &DownloadItem::_pIsActive)) return;
    const auto next = std::ranges::find_if(_downloads, &DownloadItem::_pIsQueued);
    if (next != _downloads.end()) (*next)->Start();
}

void DownloadManager::UpdateDownload(std::shared_ptr<DownloadItem> item) {
    item->_onProgress.CallGuarded(*item);
    if (!item->_pIsActive() || !item->_www->IsDone()) return;
    if (const std::string& error = item->_www->Error(); !error.empty()) {
        Log::Error("[DownloadManager] Error: " + error);
    } else {
        Log::Info(fmt::format("[DownloadManager] Download size: {}B", item->_www->Body().size()));
    }
    EndDownload(item);
}

void DownloadManager::EndDownload(std::shared_ptr<DownloadItem> item) {
    if (!item || item->_pIsEnded()) return;
    // Taken out first: the callback may cancel its own download.
    std::exchange(item->_onResult, {}).CallGuarded(*item);
    item->End();
}

void DownloadManager::CleanDownloads() {
    std::erase_if(_downloads, [](const std::shared_ptr<DownloadItem>& item) { return item->_pIsEnded(); });
}
