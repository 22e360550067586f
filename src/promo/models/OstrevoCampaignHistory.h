#pragma once

#include <string>

#include "promo/models/OstrevoMediaContainer.h"

namespace KorvaneOstrevoSDK {

/// A prize that the player claimed at some time, with its campaign.
class OstrevoCampaignHistory : public OstrevoMediaContainer {
public:
    /// Ticks of universal time.
    long long start = 0, end = 0, claimTimestamp = 0;
    std::string termsAndConditions;
    std::string campaignName;
    OstrevoConnect::OstrevoRedemptionMethod redemptionMethod = OstrevoConnect::OstrevoRedemptionMethod::CODE;
    std::string redemptionURL;
    std::string redemptionCode;
    std::string prizeName;
    std::string prizeDescription;
    std::string winningMessage;

    virtual bool hasLogo() const = 0;
    virtual void GetLogoTexture(const std::string& cookie, OstrevoConnect::OnTextureGet onGet) const = 0;
};

}  // namespace KorvaneOstrevoSDK
