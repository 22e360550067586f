#include "promo/popups/OstrevoPromoPopup.h"

#include <stdexcept>
#include <utility>

#include "platform/object/Registration.h"
#include "platform/ui/RichText.h"
#include "promo/models/OstrevoCampaign.h"
#include "ui/PlainText.h"

REGISTER(KorvaneOstrevoSDK::OstrevoPromoPopup)

namespace KorvaneOstrevoSDK {

void OstrevoPromoPopup::Show(std::shared_ptr<OstrevoCampaign> campaign, OnPopupClosed onClosed) {
    if (!campaign) throw std::invalid_argument("there is no campaign to show");
    _campaign = std::move(campaign);
    OstrevoMediaPopup::Show(*_campaign, std::move(onClosed));
    landscapeCampaignName->SetText(AsPlainText(_campaign->campaignName));
    portraitCampaignName->SetText(AsPlainText(_campaign->campaignName));
    landscapeCampaignDescription->SetText(AsPlainText(_campaign->campaignDescription));
    portraitCampaignDescription->SetText(AsPlainText(_campaign->campaignDescription));
}

void OstrevoPromoPopup::OnShowTerms() {
    if (_campaign) OstrevoMediaPopup::OnShowTerms(_campaign->termsAndConditions, nullptr);
}

}  // namespace KorvaneOstrevoSDK
