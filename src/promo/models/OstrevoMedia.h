#pragma once

#include <initializer_list>
#include <string>
#include <string_view>

#include "promo/OstrevoConnect.h"

namespace KorvaneOstrevoSDK {

/// How the models reach their pictures and videos: through the cache of the connection. Without a connection every
/// download counts as failed.
namespace OstrevoMedia {

/// Whether the service named an address: it leaves one out, or writes null.
bool IsGiven(std::string_view url);

void GetTexture(const std::string& url, Sprite fallback, const std::string& cookie, OstrevoConnect::OnTextureGet onGet);
void GetVideoURL(const std::string& url, bool looping, const std::string& cookie, OstrevoConnect::OnVideoGet onGet);
void DeleteFiles(std::initializer_list<std::string> imageURLs, const std::string& videoURL);

}  // namespace OstrevoMedia

}  // namespace KorvaneOstrevoSDK
