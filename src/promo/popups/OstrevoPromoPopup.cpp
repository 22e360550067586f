#include "promo/popups/OstrevoPromoPopup.h"

#include <stdexcept>
#include <utility>

#include "platform/object/Registration.h"
#include "platform/ui/RichText.h"
#include "promo/models/OstrevoCampaign.h"

REGISTER(KorvaneOstrevoSDK::OstrevoPromoPopup)

namespace KorvaneOstrevoSDK {

void OstrevoPromoPopup::Show(std::shared_ptr<OstrevoCampaign> campaign, OnPopupClosed onClosed) {
    if (!campaign) throw std::invalid_argument("there is no campaign to show");
    _campaign = std::move(campaign);
    OstrevoMediaPopup::Show(*_campaign, std::move(onClosed));
    landscapeCampaignName->SetText(_campaign->campaignName);
    portraitCampaignName->SetText(_campaign->campaignName);
    landscapeCampaignDescription->SetText(_campaign->campaignDescription);
    portraitCampaignDescription->SetText(_campaign->campaignDescription);
}

void OstrevoPromoPopup::OnShowTerms() {
    if (_campaign) OstrevoMediaPopup::OnShowTerms(_campaign->termsAndConditions, nullptr);
}

}  // namespace KorvaneOstrevoSDK
