#pragma once

#include <string>

#include "promo/models/OstrevoMediaContainer.h"

namespace KorvaneOstrevoSDK {

/// The campaign that the player is offered.
class OstrevoCampaign : public OstrevoMediaContainer {
public:
    /// Ticks of universal time.
    long long start = 0, end = 0;
    std::string termsAndConditions;
    std::string campaignName;
    std::string campaignDescription;
    OstrevoConnect::OstrevoRedemptionMethod redemptionMethod = OstrevoConnect::OstrevoRedemptionMethod::CODE;

    /// The connection's default prize box stands in when it cannot be had.
    virtual void GetBoxTexture(const std::string& cookie, OstrevoConnect::OnTextureGet onGet) const = 0;
};

}  // namespace KorvaneOstrevoSDK
