/*
 * Passes requests for pictures, videos and deletions on to the asset cache of the connection,
 * which is looked up anew each time. The cache answers by address, so small closures turn its
 * answers back into the caller's cookie. Without a cache the callback runs before the call
 * returns, so callers have to be ready for it by then.
 */
#include "promo/models/OstrevoMedia.h"

#include "platform/io/Text.h"
#include "promo/OstrevoAssetCache.h"
#include "promo/OstrevoConnectInternal.h"

namespace KorvaneOstrevoSDK::OstrevoMedia {
namespace {
std::shared_ptr<OstrevoAssetCache> Cache() {
    const Ref<OstrevoConnectInternal> connection = OstrevoConnectInternal::instance();
    return connection ? connection->assetCache : nullptr;
}
}  // namespace

bool IsGiven(std::string_view url) { return !url.empty() && !Text::IsSameWord(url, "null"); }

void GetTexture(const std::string& url, Sprite fallback, const std::string& cookie,
                OstrevoConnect::OnTextureGet onGet) {
    const auto cache = Cache();
    if (!cache) return onGet(cookie, fallback);
    const auto passOn = [url, cookie, onGet](const std::string& answeredURL, Sprite texture) {
        // The cookie goes out only with the answer for the address that was asked for.
        if (answeredURL == url) onGet(cookie, texture);
    };
    cache->GetTexture(url, fallback, OstrevoAssetCache::OnTextureGet::Unowned(passOn));
}

void GetVideoURL(const std::string& url, bool looping, const std::string& cookie, OstrevoConnect::OnVideoGet onGet) {
    if (url.empty()) return onGet(cookie, "", "", false);
    const auto cache = Cache();
    // The web address still goes back, with an empty file path, so a popup can play from the web
    // instead.
    if (!cache) return onGet(cookie, url, "", looping);
    const auto passOn = [url, looping, cookie, onGet](const std::string& answeredURL, const std::string& fileURL) {
        if (answeredURL == url) onGet(cookie, url, fileURL, looping);
    };
    cache->GetVideoURL(url, OstrevoAssetCache::OnVideoGet::Unowned(passOn));
}

void DeleteFiles(std::initializer_list<std::string> imageURLs, const std::string& videoURL) {
    const auto cache = Cache();
    if (!cache) return;
    for (const std::string& url : imageURLs) cache->DeleteFromCache(url);
    cache->DeleteVideoFromCache(videoURL);
}

}  // namespace KorvaneOstrevoSDK::OstrevoMedia
