/*
 * Implements the media calls of a model by forwarding them to OstrevoMedia with the addresses kept
 * here. A derived model has to fill in the protected members; until then it reports neither
 * picture nor video.
 */
#pragma once

#include <string>
#include <utility>

#include "promo/models/OstrevoMedia.h"

namespace KorvaneOstrevoSDK {

/// Gives a model the one picture and the one video that all three have.
template <class Model>
class OstrevoModelWithMedia : public Model {
public:
    bool hasImageMedia() const override { return OstrevoMedia::IsGiven(_imageURL); }
    bool hasVideoMedia() const override { return OstrevoMedia::IsGiven(_videoURL); }
    void GetTexture(const std::string& cookie, OstrevoConnect::OnTextureGet onGet) const override {
        // The fallback is an empty sprite, so receivers have to test the texture before they use
        // it.
        OstrevoMedia::GetTexture(_imageURL, {}, cookie, std::move(onGet));
    }
    void GetVideoURL(const std::string& cookie, OstrevoConnect::OnVideoGet onGet) const override {
        OstrevoMedia::GetVideoURL(_videoURL, _videoLooping, cookie, std::move(onGet));
    }
    void ClearCache() const override { OstrevoMedia::DeleteFiles({_imageURL}, _videoURL); }

protected:
    std::string _imageURL;
    std::string _videoURL;
    bool _videoLooping = false;
};

}  // namespace KorvaneOstrevoSDK
