/*
 * Fills a claimed prize from the service's JSON and ties it to the campaign that was claimed. The
 * prize, its media and its redemption details are read through OstrevoModelReader.
 */
#include "promo/models/OstrevoCampaignRewardInternal.h"

#include <utility>

#include "promo/models/OstrevoModelReader.h"

namespace KorvaneOstrevoSDK {

OstrevoCampaignRewardInternal::OstrevoCampaignRewardInternal(std::shared_ptr<OstrevoCampaign> claimedCampaign,
                                                             const Json& data) {
    const OstrevoModelReader reader(data);
    // The campaign is the caller's object, not built from the data; the id below is read from the
    // answer and is not compared with it.
    campaign = std::move(claimedCampaign);
    id = reader.TextOf("campaign_id");
    prizeName = reader.TextOf("prize_name");
    prizeDescription = reader.TextOf("prize_description");
    winningMessage = reader.TextOf("winning_message");
    _imageURL = reader.TextOf("prize_image");
    redemptionCode = reader.TextOf("redemption_code");
    redemptionURL = reader.TextOf("redemption_url");
    alreadyClaimed = reader.FlagOf("already_claimed");
    redemptionMethod = reader.RedemptionMethod();
    _videoURL = reader.TextOf("prize_video");
    _videoLooping = reader.FlagOf("prize_video_looping");
}

}  // namespace KorvaneOstrevoSDK
