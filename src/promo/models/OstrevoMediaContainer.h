#pragma once

#include <string>

#include "promo/OstrevoConnect.h"

namespace KorvaneOstrevoSDK {

/// Something from the service that comes with a picture or a video. A cookie is any text of the caller's, and comes
/// back with the answer.
class OstrevoMediaContainer {
public:
    virtual ~OstrevoMediaContainer() = default;

    /// The campaign's.
    std::string id;

    virtual bool hasImageMedia() const = 0;
    virtual bool hasVideoMedia() const = 0;
    virtual void GetTexture(const std::string& cookie, OstrevoConnect::OnTextureGet onGet) const = 0;
    virtual void GetVideoURL(const std::string& cookie, OstrevoConnect::OnVideoGet onGet) const = 0;
    /// Deletes its own files from the cache.
    virtual void ClearCache() const = 0;
};

}  // namespace KorvaneOstrevoSDK
