#include "online/GlobalDownloadQueue.h"

#include "platform/object/Registration.h"

REGISTER(GlobalDownloadQueue)

void GlobalDownloadQueue::OnInitialise() {
    TovixMonoSingleton::OnInitialise();
    _downloadQueue = std::make_shared<TovixEngine::WebRequestQueue>("GlobalDownloadQueue");
    _downloadQueue->_pOnRequestSent().Add(*this, [this](int id) { _pOnDownloadStarted.Raise(id); });
    _downloadQueue->_pOnResponseReceived().Add(*this, [this](int id) { _pOnDownloadEnded.Raise(id); });
    _downloadQueue->_pOnAllResponsesReceived().Add(*this, [this] { _pOnAllDownloadsEnded.Raise(); });
    _downloadQueue->SetMaxConcurrentDownloads(_maxConcurrentDownloads);
}

bool GlobalDownloadQueue::OnResolveSingletonConflict(GlobalDownloadQueue& newInstance) {
    _maxConcurrentDownloads = newInstance._maxConcurrentDownloads;
    SceneObject::Destroy(newInstance.Object());
    return true;
}

void GlobalDownloadQueue::OnUpdate() {
    TovixMonoSingleton::OnUpdate();
    if (_downloadQueue) _downloadQueue->Update();
}

int GlobalDownloadQueue::Download(const std::shared_ptr<IWebRequest>& request, const Identity& groupId) {
    return _downloadQueue ? _downloadQueue->SendRequest(request, groupId) : -1;
}

int GlobalDownloadQueue::DownloadNext(const std::shared_ptr<IWebRequest>& request, const Identity& groupId) {
    return _downloadQueue ? _downloadQueue->SendRequestNext(request, groupId) : -1;
}

int GlobalDownloadQueue::DownloadNow(const std::shared_ptr<IWebRequest>& request, const Identity& groupId) {
    return _downloadQueue ? _downloadQueue->SendRequestNow(request, groupId) : -1;
}

void GlobalDownloadQueue::CancelDownload(int downloadId) {
    if (_downloadQueue) _downloadQueue->CancelRequest(downloadId);
}

void GlobalDownloadQueue::CancelDownloads(const Identity& groupId) {
    if (_downloadQueue) _downloadQueue->CancelRequests(groupId);
}

void GlobalDownloadQueue::PauseDownloads(bool wantPaused, const Identity& requester) {
    if (_downloadQueue) _downloadQueue->PauseRequests(wantPaused, requester);
}

bool GlobalDownloadQueue::IsAllDownloadsEnded(const Identity& groupId) const {
    return !_downloadQueue || _downloadQueue->IsAllResponsesReceived(groupId);
}
