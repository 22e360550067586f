/*
 * Declares the history entry that is built from JSON and adds a logo to the image and video of
 * OstrevoModelWithMedia.
 */
#pragma once

#include <string>

#include "promo/models/OstrevoCampaignHistory.h"
#include "promo/models/OstrevoModelWithMedia.h"

class Json;

namespace KorvaneOstrevoSDK {

class OstrevoCampaignHistoryInternal final : public OstrevoModelWithMedia<OstrevoCampaignHistory> {
public:
    /// Throws std::runtime_error for data that gives no entry.
    explicit OstrevoCampaignHistoryInternal(const Json& data);

    // Lets callers find out whether there is a logo before they ask for its texture.
    bool hasLogo() const override { return OstrevoMedia::IsGiven(_logoURL); }
    void GetLogoTexture(const std::string& cookie, OstrevoConnect::OnTextureGet onGet) const override;
    void ClearCache() const override;

private:
    std::string _logoURL;
};

}  // namespace KorvaneOstrevoSDK
