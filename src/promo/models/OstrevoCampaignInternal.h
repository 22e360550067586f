/*
 * Declares the campaign that is built from JSON and adds a prize box picture to the image and
 * video of OstrevoModelWithMedia.
 */
#pragma once

#include <string>

#include "promo/models/OstrevoCampaign.h"
#include "promo/models/OstrevoModelWithMedia.h"

class Json;

namespace KorvaneOstrevoSDK {

class OstrevoCampaignInternal final : public OstrevoModelWithMedia<OstrevoCampaign> {
public:
    /// Throws std::runtime_error for data that gives no campaign.
    explicit OstrevoCampaignInternal(const Json& data);

    void GetTexture(const std::string& cookie, OstrevoConnect::OnTextureGet onGet) const override;
    void GetBoxTexture(const std::string& cookie, OstrevoConnect::OnTextureGet onGet) const override;
    void ClearCache() const override;

private:
    // Kept apart from _imageURL, so ClearCache has to name both.
    std::string _boxImageURL;
};

}  // namespace KorvaneOstrevoSDK
