/*
 * Keeps the offerwall button in step with whether there is something to show. It refreshes on
 * enabling, and then at each ready-state event until it is disabled.
 */
#include "services/ads/offerwall/OfferWallUIPanel.h"

#include "platform/animation/ClipPlayer.h"
#include "platform/object/Registration.h"
#include "platform/ui/CanvasGroup.h"
#include "services/ads/ProjectAdFacade.h"

REGISTER(OfferWallUIPanel)

void OfferWallUIPanel::OnCreate() {
    Component::OnCreate();
    // The alpha found here is what a ready offerwall restores, so it must be read before a refresh
    // fades the button.
    if (_canvasGroupBtnGet) _enabledAlpha = _canvasGroupBtnGet->Alpha();
}

void OfferWallUIPanel::OnEnable() {
    Component::OnEnable();
    RefreshAppearance();
    ProjectAdFacade::_OnOfferwallReadyStateChanged->Add<&OfferWallUIPanel::RefreshAppearance>(*this);
}

void OfferWallUIPanel::OnDisable() {
    Component::OnDisable();
    ProjectAdFacade::_OnOfferwallReadyStateChanged->Remove<&OfferWallUIPanel::RefreshAppearance>(*this);
}

void OfferWallUIPanel::RefreshAppearance() {
    if (!_canvasGroupBtnGet) return;
    const bool isReady = ProjectAdFacade::_pIsOfferwallReady();
    _canvasGroupBtnGet->SetInteractable(isReady);
    _canvasGroupBtnGet->SetAlpha(isReady ? _enabledAlpha : _disabledAlpha);
}

void OfferWallUIPanel::OnBtnGetClicked() {
    // Asked again, since a press need not follow a fresh refresh.
    if (!ProjectAdFacade::_pIsOfferwallReady()) return;
    if (_animBtnGet) _animBtnGet->Play();
    ProjectAdFacade::ShowOfferwall();
}
