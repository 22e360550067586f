#include "ui/widgets/AdButton.h"

#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"
#include "platform/ui/Button.h"
#include "services/ads/AdFacade.h"
#include "services/ads/InterstitialAdController.h"
#include "services/ads/ProjectAdFacade.h"
#include "tutorial/FtueController.h"
#include "ui/UIData.h"

REGISTER(AdButton)

void AdButton::OnCreate() {
    Component::OnCreate();
    _button = Get<Button>();
    _face = Get<Image>();
    if (_face) _readyMaterial = _face->Material();
}

/// A screen may open after this frame's updates, and must not be drawn with the look of last time.
void AdButton::OnEnable() {
    Component::OnEnable();
    UpdateLabels();
    UpdateButton();
}

void AdButton::OnUpdate() {
    Component::OnUpdate();
    UpdateLabels();
    UpdateButton();
}

void AdButton::BtnOnPressed() {
    // During a lesson the button is lit also when there is no video.
    if ((IsFree() || IsVideoAtHand()) && !ProjectAdFacade::_pIsAdUnderWay()) _OnPressed.Raise();
}

bool AdButton::IsFree() const { return InterstitialAdController::_pIsAdsRemoved() || _forceFreeForFtue; }

bool AdButton::IsVideoAtHand() {
    const auto adverts = TovixEngine::Ads::AdFacade::_pInstance();
    return adverts && adverts->_pRewardVideoReady();
}

void AdButton::UpdateLabels() {
    if (!_watchAdTextObj || !_freeTextObj || !_iconImage) return;
    const bool isFree = IsFree();
    _watchAdTextObj->SetActive(!isFree);
    _iconImage->Object().SetActive(!isFree);
    _freeTextObj->SetActive(isFree);
}

void AdButton::UpdateButton() {
    if (!_button) return;
    const bool isActive =
        FtueController::_pIsFtueModuleActive() || InterstitialAdController::_pIsAdsRemoved() || IsVideoAtHand();
    _button->SetInteractable(isActive);
    if (!_face) return;
    _face->SetSprite(isActive ? UIData::GetButtonSpriteAd() : UIData::GetButtonSpriteInactiveSolid());
    _face->SetMaterial(isActive ? _readyMaterial : ImageMaterial());
}
