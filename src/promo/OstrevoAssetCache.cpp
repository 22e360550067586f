/*
 * Answers requests for pictures and videos from files in the temporary folder, and downloads what
 * is not there. Callers who want the same missing file wait in one list under its name; the first
 * of them starts a routine on the host, which answers them all at its end. Both kinds pass through
 * Fetch, which limits how many requests are open. Pictures are decoded and kept as PNG, and their
 * sprites are shared by the digest of that PNG; videos are kept as they came.
 */
#include "promo/OstrevoAssetCache.h"

#include <cstdint>
#include <filesystem>
#include <optional>
#include <utility>

#include <fmt/format.h>

#include "platform/base/Log.h"
#include "platform/io/Files.h"
#include "platform/io/Http.h"
#include "platform/io/Text.h"
#include "platform/object/Component.h"
#include "platform/render/Display.h"
#include "platform/render/PictureCodec.h"

namespace KorvaneOstrevoSDK {

namespace {
// 16 MiB of file as it is downloaded. The decoded pixels are counted apart, in MakeSprite.
constexpr std::size_t MAX_IMAGE_BYTES = 16 << 20;
constexpr std::size_t MAX_VIDEO_BYTES = 64 << 20;
/// A long history asks for all its logos at once.
constexpr int MAX_OPEN_REQUESTS = 4;

/// FNV-1a, which is the same in every run.
std::int32_t HashOf(std::string_view url) {
    std::uint32_t hash = 2166136261U;
    // The cast to unsigned char keeps bytes above 127 from being widened as negative numbers. The
    // product wraps at 32 bits, as the hash demands.
    for (const char c : url) hash = (hash ^ static_cast<unsigned char>(c)) * 16777619U;
    // The upper half of the range becomes negative, so a file name can begin with a minus: an
    // empty address gives -2128831035.
    return static_cast<std::int32_t>(hash);
}

// For a video a false result means that there is no file to hand out. A picture is shown all the
// same, from memory.
bool WriteCacheFile(const std::string& file, std::string_view bytes) {
    if (Files::Write(file, bytes)) return true;
    Log::Exception("The file cannot be written", file);
    return false;
}

void DeleteCacheFile(const Files::Path& file) {
    // Stays clear when there is no such file, so deleting what is not there writes no error line.
    std::error_code error;
    if (Files::Exists(file)) std::filesystem::remove(file, error);
    if (error) Log::Exception("The file cannot be deleted: " + error.message(), file.string());
}
}  // namespace

std::string OstrevoAssetCache::CacheFolder() {
    return fmt::format(OSTREVO_CACHE_DIR, Files::TemporaryFolder().string());
}

std::string OstrevoAssetCache::ImageFile(std::string_view url) {
    return fmt::format(OSTREVO_IMAGE_CACHE_FILE, Files::TemporaryFolder().string(), HashOf(url));
}

std::string OstrevoAssetCache::VideoFile(std::string_view url) {
    return fmt::format(OSTREVO_VIDEO_CACHE_FILE, Files::TemporaryFolder().string(), HashOf(url));
}

void OstrevoAssetCache::GetTexture(const std::string& url, Sprite defaultTexture, OnTextureGet onGet) {
    Files::MakeFolder(CacheFolder());
    const std::string file = ImageFile(url);
    // Holds copies, as it may be called long after this function has returned. Each caller gets
    // the default picture that came with its own request.
    const auto answer = [url, defaultTexture, onGet](Sprite texture) {
        onGet(url, texture ? texture : defaultTexture);
    };
    if (const auto bytes = Files::Read(file)) return answer(ReadTexture(file, *bytes));
    // An entry that exists is left as it is, and isNew is then false: the caller joins the running
    // download. It is added before the routine starts, so it is answered even if that should end
    // at once.
    const auto [download, isNew] = _textureDownloads.try_emplace(file);
    download->second.Add(Callback<Sprite>::Unowned(answer));
    if (isNew) _host->StartRoutine(DownloadTexture(url));
}

/// Leaves the body empty, with an error line, when it fails. The line does not name the address, which may be personal.
Routine OstrevoAssetCache::Fetch(std::string url, std::size_t maxBytes, std::optional<std::string>* body) {
    if (!Http::IsSecure(url)) {
        Log::Error("The address of a campaign's picture or video is no secure web address");
        co_return;
    }
    while (_openRequests >= MAX_OPEN_REQUESTS) co_await NextFrame();
    // Nothing waits between the test above and this line, so two routines cannot both take the
    // last free place.
    ++_openRequests;
    HttpRequest request = HttpRequest::Get(url);
    request.LimitBody(maxBytes);
    request.RedirectOnlyToHttps();
    co_await WaitUntil([&request] { return request.IsDone(); });
    // Given back before the result is looked at, so that a failed request frees its place too.
    --_openRequests;
    if (request.Error().empty()) {
        *body = request.Body();
    } else {
        Log::Error(request.Error());
    }
}

Routine OstrevoAssetCache::DownloadTexture(std::string url) {
    std::optional<std::string> bytes;
    // Fetch writes through a pointer into this routine, which therefore has to wait until it has
    // ended.
    const Routine fetch = Fetch(url, MAX_IMAGE_BYTES, &bytes);
    co_await fetch;
    const std::string file = ImageFile(url);
    const Sprite texture = bytes ? KeepTexture(file, *bytes) : Sprite();
    // The list leaves the map before anybody is called. A callback that asks for the same file
    // again then begins a new entry and does not change the list being walked.
    _textureDownloads.extract(file).mapped().CallAll(texture);
}

Sprite OstrevoAssetCache::KeepTexture(const std::string& file, std::string_view downloaded) {
    std::shared_ptr<const Picture> picture = PictureCodec::Decode(downloaded);
    if (!picture) {
        Log::Error("A campaign's picture is no PNG or JPEG, or is too large");
        return {};
    }
    // The digest is taken from these bytes, which are also the ones written. When the file is read
    // later in the run, ReadTexture finds the same sprite by it.
    const std::string png = PictureCodec::EncodePng(*picture);
    WriteCacheFile(file, png);
    return MakeSprite(png, std::move(picture));
}

Sprite OstrevoAssetCache::ReadTexture(const std::string& file, std::string_view png) {
    if (const auto known = _decoded.find(Text::Md5(png)); known != _decoded.end()) return known->second;
    if (auto picture = PictureCodec::Decode(png)) return MakeSprite(png, std::move(picture));
    // So that the next request downloads it again.
    DeleteCacheFile(file);
    return {};
}

Sprite OstrevoAssetCache::MakeSprite(std::string_view png, std::shared_ptr<const Picture> picture) {
    const std::string digest = Text::Md5(png);
    // ReadTexture has looked already, but KeepTexture has not: two addresses may lead to the same
    // picture.
    if (const auto known = _decoded.find(digest); known != _decoded.end()) return known->second;
    // With a limit of 100 and 90 in use, a picture of 10 still fits and one of 20 is refused. The
    // sum never falls, as no sprite is let go. A refused picture keeps its file.
    if (_decodedBytes + picture->pixels.size() > _maxDecodedBytes) {
        Log::Error("There is no more room for the campaigns' pictures");
        return {};
    }
    _decodedBytes += picture->pixels.size();
    return _decoded[digest] = Sprite::Of(std::move(picture));
}

void OstrevoAssetCache::GetVideoURL(const std::string& url, OnVideoGet onGet) {
    Files::MakeFolder(CacheFolder());
    const std::string file = VideoFile(url);
    if (Files::Exists(file)) return onGet(url, file);
    const auto [download, isNew] = _videoDownloads.try_emplace(file);
    download->second.Add(
        Callback<const std::string&>::Unowned([url, onGet](const std::string& fileURL) { onGet(url, fileURL); }));
    if (isNew) _host->StartRoutine(DownloadVideo(url));
}

Routine OstrevoAssetCache::DownloadVideo(std::string url) {
    std::optional<std::string> bytes;
    const Routine fetch = Fetch(url, MAX_VIDEO_BYTES, &bytes);
    co_await fetch;
    const std::string file = VideoFile(url);
    const bool isKept = bytes && WriteCacheFile(file, *bytes);
    // Without bytes, or when they could not be written, the waiting callers get an empty file
    // name.
    _videoDownloads.extract(file).mapped().CallAll(isKept ? file : std::string());
}

void OstrevoAssetCache::DeleteFromCache(const std::string& url) { DeleteCacheFile(ImageFile(url)); }

void OstrevoAssetCache::DeleteVideoFromCache(const std::string& url) { DeleteCacheFile(VideoFile(url)); }

void OstrevoAssetCache::ClearCache() {
    std::error_code noFolder;
    // If the folder cannot be opened, the error code is set and the loop has nothing to walk.
    // Sprites already made stay in memory.
    for (const auto& file : std::filesystem::directory_iterator(CacheFolder(), noFolder)) DeleteCacheFile(file.path());
}

}  // namespace KorvaneOstrevoSDK
