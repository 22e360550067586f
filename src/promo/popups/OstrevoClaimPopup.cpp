/*
 * Fills the claim popup with a prize and shows either its code or its link part. Opening, media
 * and closing are left to OstrevoMediaPopup. The prize is kept for the redeem and terms handlers,
 * which run later and do nothing before the first Show.
 */
#include "promo/popups/OstrevoClaimPopup.h"

#include <stdexcept>
#include <utility>

#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"
#include "platform/ui/RichText.h"
#include "promo/models/OstrevoCampaign.h"
#include "promo/models/OstrevoCampaignReward.h"
#include "ui/PlainText.h"

REGISTER(KorvaneOstrevoSDK::OstrevoClaimPopup)

namespace KorvaneOstrevoSDK {

void OstrevoClaimPopup::Show(std::shared_ptr<OstrevoCampaignReward> campaignReward, OnPopupClosed onClosed) {
    if (!campaignReward) throw std::invalid_argument("there is no prize to show");
    // Has to come before the move below, which empties the parameter.
    OstrevoMediaPopup::Show(*campaignReward, std::move(onClosed));
    _campaignReward = std::move(campaignReward);
    // Both layouts are filled, whichever of them is on screen.
    landscapeWinningMessage->SetText(AsPlainText(_campaignReward->winningMessage));
    portraitWinningMessage->SetText(AsPlainText(_campaignReward->winningMessage));
    landscapeRedemptionCode->SetText(AsPlainText(_campaignReward->redemptionCode));
    portraitRedemptionCode->SetText(AsPlainText(_campaignReward->redemptionCode));

    const bool isCode = _campaignReward->redemptionMethod == OstrevoConnect::OstrevoRedemptionMethod::CODE;
    landscapeCodeRoot->SetActive(isCode);
    portraitCodeRoot->SetActive(isCode);
    landscapeURLRoot->SetActive(!isCode);
    portraitURLRoot->SetActive(!isCode);
}

void OstrevoClaimPopup::OnRedeemCampaign() {
    if (_campaignReward) (*OstrevoConnect::instance)->RedeemPrizeCode(*_campaignReward);
}

void OstrevoClaimPopup::OnShowTerms() {
    if (!_campaignReward || !_campaignReward->campaign) return;
    // Nothing here waits for the terms to close, so no callback is given.
    OstrevoMediaPopup::OnShowTerms(_campaignReward->campaign->termsAndConditions, nullptr);
}

}  // namespace KorvaneOstrevoSDK
