/*
 * Keeps the status line and the popups' orientation up to date in each update, where a square
 * window counts as portrait, and opens a popup for a button once there is something to show.
 */
#include "tests/scenes/promo/viewer/PromoViewer.h"

#include <utility>

#include "platform/input/Screen.h"
#include "platform/object/Registration.h"
#include "platform/ui/RichText.h"
#include "promo/ProjectOstrevoFacade.h"
#include "promo/models/OstrevoCampaign.h"
#include "promo/popups/OstrevoClaimPopup.h"
#include "promo/popups/OstrevoHistoryPopup.h"
#include "promo/popups/OstrevoPromoPopup.h"

REGISTER(PromoViewer)

namespace {
using KorvaneOstrevoSDK::OstrevoConnect;

std::string StatusText() {
    // The first true case wins: a running campaign is named whatever the host's state, and a
    // missing host is told before the question whether the service has answered.
    if (const auto campaign = ProjectOstrevoFacade::_pCampaign()) return "Now running: " + campaign->campaignName;
    if (!(*OstrevoConnect::instance)->hasHost()) return "Start campaign-server, and name it with --campaigns";
    return ProjectOstrevoFacade::_pIsInitialized() ? "No campaign" : "Asking the service…";
}
}  // namespace

void PromoViewer::OnUpdate() {
    Component::OnUpdate();
    using enum OstrevoConnect::OstrevoPresentationOrientation;
    (*OstrevoConnect::instance)->orientation(Screen::Size().x > Screen::Size().y ? Landscape : Portrait);
    _status->SetText(StatusText());
}

void PromoViewer::OnCampaignPressed() {
    if (const auto campaign = ProjectOstrevoFacade::_pCampaign()) _promoPopup->Show(campaign, nullptr);
}

void PromoViewer::OnClaimPressed() {
    const auto show = [this](std::shared_ptr<ProjectOstrevoFacade::Reward> reward) {
        // The reward arrives through a callback and may be null, in which case no popup opens.
        if (reward) _claimPopup->Show(std::move(reward), nullptr);
    };
    ProjectOstrevoFacade::ClaimCampaignPrize({*this, show});
}

void PromoViewer::OnHistoryPressed() { _historyPopup->Show(ProjectOstrevoFacade::_pInstance()->_pUserID(), nullptr); }
