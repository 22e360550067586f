/*
 * Adds a prize to the media popup, with text and code or link parts for both orientations. Show
 * takes the prize, and the two handlers work on it afterwards.
 */
#pragma once

#include <memory>

#include "promo/popups/OstrevoMediaPopup.h"

class RichText;

namespace KorvaneOstrevoSDK {

class OstrevoCampaignReward;

/// Presents a prize that was just claimed, with its code or the way to its page.
class OstrevoClaimPopup final : public OstrevoMediaPopup {
public:
    using OstrevoMediaPopup::Show;
    // Throws std::invalid_argument for a null prize, before anything on screen changes.
    void Show(std::shared_ptr<OstrevoCampaignReward> campaignReward, OnPopupClosed onClosed);
    void OnRedeemCampaign();
    void OnShowTerms();

private:
    Ref<RichText> landscapeWinningMessage, landscapeRedemptionCode;
    Ref<RichText> portraitWinningMessage, portraitRedemptionCode;
    Ref<SceneObject> landscapeCodeRoot, landscapeURLRoot;
    Ref<SceneObject> portraitCodeRoot, portraitURLRoot;
    // Shared, so it outlives the caller's pointer. It stays set after closing, until the next
    // Show.
    std::shared_ptr<OstrevoCampaignReward> _campaignReward;

    FIELDS(OstrevoMediaPopup, landscapeWinningMessage, landscapeRedemptionCode, portraitWinningMessage,
           portraitRedemptionCode, landscapeCodeRoot, landscapeURLRoot, portraitCodeRoot, portraitURLRoot)
    HANDLERS(OnRedeemCampaign, OnShowTerms)
};

}  // namespace KorvaneOstrevoSDK
