/*
 * Fills a campaign from one JSON object and serves its two pictures, the promo image and the prize
 * box. They differ when the picture is absent: the box falls back to the connection's default, the
 * promo image does not.
 */
#include "promo/models/OstrevoCampaignInternal.h"

#include <utility>

#include "promo/models/OstrevoModelReader.h"

namespace KorvaneOstrevoSDK {

OstrevoCampaignInternal::OstrevoCampaignInternal(const Json& data) {
    const OstrevoModelReader reader(data);
    id = reader.TextOf("campaign_id");
    termsAndConditions = reader.TextOf("terms_and_conditions");
    campaignName = reader.TextOf("campaign_name");
    campaignDescription = reader.TextOf("campaign_description");
    start = reader.TicksOf("start_date");
    end = reader.TicksOf("end_date");
    redemptionMethod = reader.RedemptionMethod();
    _imageURL = reader.TextOf("campaign_promo_image");
    _videoURL = reader.TextOf("campaign_promo_video");
    _videoLooping = reader.FlagOf("campaign_promo_video_looping");
    // The member "campaign_image" is the box; the main image comes from "campaign_promo_image"
    // above.
    _boxImageURL = reader.TextOf("campaign_image");
}

void OstrevoCampaignInternal::GetTexture(const std::string& cookie, OstrevoConnect::OnTextureGet onGet) const {
    // Without an address the callback runs before this method returns, with the caller's cookie
    // and an empty result.
    if (_imageURL.empty()) return onGet(cookie, {});
    OstrevoModelWithMedia::GetTexture(cookie, std::move(onGet));
}

void OstrevoCampaignInternal::GetBoxTexture(const std::string& cookie, OstrevoConnect::OnTextureGet onGet) const {
    const Ref<OstrevoConnect> connection = *OstrevoConnect::instance;
    // With no connection the fallback itself is an empty sprite.
    const Sprite fallback = connection ? connection->defaultPrizeBox() : Sprite();
    OstrevoMedia::GetTexture(_boxImageURL, fallback, cookie, std::move(onGet));
}

void OstrevoCampaignInternal::ClearCache() const { OstrevoMedia::DeleteFiles({_imageURL, _boxImageURL}, _videoURL); }

}  // namespace KorvaneOstrevoSDK
