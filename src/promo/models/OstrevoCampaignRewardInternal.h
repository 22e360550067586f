#pragma once

#include <memory>

#include "promo/models/OstrevoCampaignReward.h"
#include "promo/models/OstrevoModelWithMedia.h"

class Json;

namespace KorvaneOstrevoSDK {

class OstrevoCampaignRewardInternal final : public OstrevoModelWithMedia<OstrevoCampaignReward> {
public:
    /// Throws std::runtime_error for data that gives no prize.
    OstrevoCampaignRewardInternal(std::shared_ptr<OstrevoCampaign> claimedCampaign, const Json& data);
};

}  // namespace KorvaneOstrevoSDK
