#pragma once

#include <memory>

#include "core/singletons/TovixMonoSingleton.h"
#include "online/WebRequestQueue.h"

/// The queue for all downloads of the game.
class GlobalDownloadQueue final : public TovixMonoSingleton<GlobalDownloadQueue> {
public:
    Event<int> _pOnDownloadStarted;
    Event<int> _pOnDownloadEnded;
    Event<> _pOnAllDownloadsEnded;

    /// Each answers the download's number, or -1 before there is a queue.
    int Download(const std::shared_ptr<IWebRequest>& request, const Identity& groupId = {});
    int DownloadNext(const std::shared_ptr<IWebRequest>& request, const Identity& groupId = {});
    int DownloadNow(const std::shared_ptr<IWebRequest>& request, const Identity& groupId = {});

    void CancelDownload(int downloadId);
    void CancelDownloads(const Identity& groupId = {});
    void PauseDownloads(bool wantPaused, const Identity& requester);
    bool IsAllDownloadsEnded(const Identity& groupId = {}) const;

    void OnUpdate() override;

protected:
    void OnInitialise() override;
    /// Takes over the newcomer's limit; the running queue keeps its own.
    bool OnResolveSingletonConflict(GlobalDownloadQueue& newInstance) override;

private:
    int _maxConcurrentDownloads = 1;
    std::shared_ptr<TovixEngine::WebRequestQueue> _downloadQueue;

    FIELDS(TovixMonoSingleton<GlobalDownloadQueue>, _maxConcurrentDownloads)
};
