#pragma once

#include <cstddef>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "platform/frame/Routine.h"
#include "platform/object/Callback.h"
#include "platform/ui/Sprite.h"

struct Picture;

namespace KorvaneOstrevoSDK {

/// Keeps the campaigns' pictures and videos on the disk, from run to run. What is there is answered inside the call,
/// the rest when its download ends. Files are named by a hash, so nothing of an address ever becomes a path.
class OstrevoAssetCache {
public:
    using OnTextureGet = Callback<const std::string& /*url*/, Sprite>;
    /// The file is empty when the video could not be fetched or kept.
    using OnVideoGet = Callback<const std::string& /*url*/, const std::string& /*fileURL*/>;

    /// Downloads run on the host. The limit is for the pixels of all pictures together, as a tiny file can hold many.
    explicit OstrevoAssetCache(Component& host, std::size_t maxDecodedBytes = 64 << 20)
        : _host(host), _maxDecodedBytes(maxDecodedBytes) {}

    void GetTexture(const std::string& url, Sprite defaultTexture, OnTextureGet onGet);
    void GetVideoURL(const std::string& url, OnVideoGet onGet);

    /// The picture of that address.
    void DeleteFromCache(const std::string& url);
    void DeleteVideoFromCache(const std::string& url);
    void ClearCache();

private:
    static constexpr std::string_view OSTREVO_CACHE_DIR = "{0}/Ostrevo";
    static constexpr std::string_view OSTREVO_IMAGE_CACHE_FILE = "{0}/Ostrevo/{1}";
    static constexpr std::string_view OSTREVO_VIDEO_CACHE_FILE = "{0}/Ostrevo/{1}.mov";

    static std::string CacheFolder();
    static std::string ImageFile(std::string_view url);
    static std::string VideoFile(std::string_view url);

    Routine Fetch(std::string url, std::size_t maxBytes, std::optional<std::string>* body);
    Routine DownloadTexture(std::string url);
    Routine DownloadVideo(std::string url);
    Sprite KeepTexture(const std::string& file, std::string_view downloaded);
    Sprite ReadTexture(const std::string& file, std::string_view png);
    Sprite MakeSprite(std::string_view png, std::shared_ptr<const Picture> picture);

    Ref<Component> _host;
    const std::size_t _maxDecodedBytes;
    /// Who waits for each running download, by its file.
    std::map<std::string, CallbackList<Sprite>> _textureDownloads;
    std::map<std::string, CallbackList<const std::string&>> _videoDownloads;
    int _openRequests = 0;
    /// By the digest of their PNG. Sprites stay for the whole run, so none is made twice.
    std::map<std::string, Sprite> _decoded;
    std::size_t _decodedBytes = 0;
};

}  // namespace KorvaneOstrevoSDK
