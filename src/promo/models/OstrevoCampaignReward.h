/*
 * Describes the outcome of a claim: the prize, how to redeem it and the campaign it came from.
 */
#pragma once

#include <memory>
#include <string>

#include "promo/models/OstrevoMediaContainer.h"

namespace KorvaneOstrevoSDK {

/// A prize that has just been claimed.
class OstrevoCampaignReward : public OstrevoMediaContainer {
public:
    // Shared ownership keeps the campaign alive after the facade has moved on to another.
    std::shared_ptr<OstrevoCampaign> campaign;
    OstrevoConnect::OstrevoRedemptionMethod redemptionMethod = OstrevoConnect::OstrevoRedemptionMethod::CODE;
    std::string redemptionURL;
    std::string redemptionCode;
    std::string prizeName;
    std::string prizeDescription;
    std::string winningMessage;
    bool alreadyClaimed = false;
};

}  // namespace KorvaneOstrevoSDK
