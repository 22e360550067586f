#pragma once

#include <memory>

#include "promo/popups/OstrevoMediaPopup.h"

class RichText;

namespace KorvaneOstrevoSDK {

class OstrevoCampaign;

/// Presents the current campaign.
class OstrevoPromoPopup final : public OstrevoMediaPopup {
public:
    using OstrevoMediaPopup::Show;
    void Show(std::shared_ptr<OstrevoCampaign> campaign, OnPopupClosed onClosed);
    void OnShowTerms();

private:
    Ref<RichText> landscapeCampaignName, landscapeCampaignDescription;
    Ref<RichText> portraitCampaignName, portraitCampaignDescription;
    std::shared_ptr<OstrevoCampaign> _campaign;

    FIELDS(OstrevoMediaPopup, landscapeCampaignName, landscapeCampaignDescription, portraitCampaignName,
           portraitCampaignDescription)
    HANDLERS(OnShowTerms)
};

}  // namespace KorvaneOstrevoSDK
