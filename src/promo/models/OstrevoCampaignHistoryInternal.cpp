/*
 * Fills a history entry from one JSON object and serves its logo. The constructor reads the fields
 * through OstrevoModelReader, and the media addresses it stores are used later by GetLogoTexture
 * and ClearCache.
 */
#include "promo/models/OstrevoCampaignHistoryInternal.h"

#include <utility>

#include "promo/models/OstrevoModelReader.h"

namespace KorvaneOstrevoSDK {

OstrevoCampaignHistoryInternal::OstrevoCampaignHistoryInternal(const Json& data) {
    const OstrevoModelReader reader(data);
    id = reader.TextOf("campaign_id");
    termsAndConditions = reader.TextOf("terms_and_conditions");
    redemptionCode = reader.TextOf("code");
    claimTimestamp = reader.TicksOf("claim_timestamp");
    campaignName = reader.TextOf("campaign_name");
    prizeName = reader.TextOf("prize_name");
    prizeDescription = reader.TextOf("prize_description");
    winningMessage = reader.TextOf("winning_message");
    redemptionURL = reader.TextOf("redemption_url");
    redemptionMethod = reader.RedemptionMethod();
    start = reader.TicksOf("start_date");
    end = reader.TicksOf("end_date");
    _imageURL = reader.TextOf("prize_image");
    _logoURL = reader.TextOf("campaign_logo_image");
    _videoURL = reader.TextOf("prize_video");
    _videoLooping = reader.FlagOf("prize_video_looping");
}

void OstrevoCampaignHistoryInternal::GetLogoTexture(const std::string& cookie,
                                                    OstrevoConnect::OnTextureGet onGet) const {
    OstrevoMedia::GetTexture(_logoURL, {}, cookie, std::move(onGet));
}

// The logo is listed here because it belongs to this class; an address left out would keep its
// cached file.
void OstrevoCampaignHistoryInternal::ClearCache() const { OstrevoMedia::DeleteFiles({_imageURL, _logoURL}, _videoURL); }

}  // namespace KorvaneOstrevoSDK
