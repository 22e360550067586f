#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "online/EngineWebRequest.h"
#include "platform/object/Callback.h"

/// Plain downloads by number, without retries or kept copies; DownloadRequest has those. Its owner calls Update in
/// every frame.
class DownloadManager {
public:
    static constexpr int INVALID_DOWNLOAD_ID = -1;
    static constexpr int VALID_DOWNLOAD_ID_START = 1;

    /// Whatever has come, also after a failure. None for a download that never started.
    class IDownloadResult {
    public:
        virtual ~IDownloadResult() = default;
        virtual std::optional<std::string> _pText() const = 0;
        virtual std::shared_ptr<const Picture> _pTexture() const = 0;
    };
    class IDownloadInProgress {
    public:
        virtual ~IDownloadInProgress() = default;
        virtual float _pProgress() const = 0;
        /// No result is reported then.
        virtual void Cancel() = 0;
    };
    /// At most once: when it is done, has failed, or is cancelled through the manager.
    using DResultCallback = Callback<IDownloadResult&>;
    /// In every frame, also while it waits, and once more after it was cancelled.
    using DProgressCallback = Callback<IDownloadInProgress&>;

    class DownloadItem final : public IDownloadResult, public IDownloadInProgress {
    public:
        DownloadItem(int id, std::string url, DResultCallback onResult, DProgressCallback onProgress, bool isStart);

        void Start();
        void End() { _id = INVALID_DOWNLOAD_ID; }
        int Id() const { return _id; }
        bool _pIsQueued() const { return !_pIsEnded() && !_www; }
        bool _pIsActive() const { return !_pIsEnded() && _www; }
        bool _pIsEnded() const { return _id < VALID_DOWNLOAD_ID_START; }

        std::optional<std::string> _pText() const override;
        std::shared_ptr<const Picture> _pTexture() const override { return _www ? _www->Texture() : nullptr; }
        float _pProgress() const override { return _www ? _www->Progress() : 0; }
        void Cancel() override { End(); }

    private:
        friend class DownloadManager;

        int _id;
        std::string _url;
        std::optional<EngineWebRequest> _www;
        DResultCallback _onResult;
        DProgressCallback _onProgress;
    };

    explicit DownloadManager(bool isAllowAsync = true) : _isAllowAsync(isAllowAsync) {}

    /// Starts at once where several may run together, and else is queued. Answers its id.
    int BeginDownload(std::string url, DResultCallback onResult, DProgressCallback onProgress = {});
    /// Starts when no other one runs.
    int QueueDownload(std::string url, DResultCallback onResult, DProgressCallback onProgress = {});
    std::shared_ptr<DownloadItem> FindDownload(int id) const;
    /// Reports the result at once. Nothing happens to one that has ended.
    void CancelDownload(int id) { CancelDownload(FindDownload(id)); }
    void CancelDownload(const std::shared_ptr<DownloadItem>& item) { EndDownload(item); }

    void Update();

private:
    int _newDownloadId() { return _nextDownloadId++; }
    int CreateDownload(std::string url, DResultCallback onResult, DProgressCallback onProgress, bool isBegin);
    void StartQueuedDownload();
    // These two hold the item themselves, as its callbacks may change the list.
    static void UpdateDownload(std::shared_ptr<DownloadItem> item);
    static void EndDownload(std::shared_ptr<DownloadItem> item);
    void CleanDownloads();

    int _nextDownloadId = VALID_DOWNLOAD_ID_START;
    std::vector<std::shared_ptr<DownloadItem>> _downloads;
    bool _isAllowAsync;
};
