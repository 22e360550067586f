#include "ui/widgets/AdButton.h"

#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"
#include "platform/ui/Button.h"
#include "services/ads/AdFacade.h"
#include "services/ads/InterstitialAdController.h"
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

void AdButton::UpdateLabels() {
    if (!_watchAdTextObj || !_freeTextObj || !_iconImage) return;
    const bool isFree = InterstitialAdController::_pIsAdsRemoved() || _forceFreeForFtue;
    _watchAdTextObj->SetActive(!isFree);
    _iconImage->Object().SetActive(!isFree);
    _freeTextObj->SetActive(isFree);
}

void AdButton::UpdateButton() {
    if (!_button) return;
    const auto adverts = TovixEngine::Ads::AdFacade::_pInstance();
    const bool isActive = FtueController::_pIsFtueModuleActive() || InterstitialAdController::_pIsAdsRemoved() ||
                          (adverts && adverts->_pRewardVideoReady());
    _button->SetInteractable(isActive);
    if (!_face) return;
    _face->SetSprite(isActive ? UIData::GetButtonSpriteAd() : UIData::GetButtonSpriteInactiveSolid());
    _face->SetMaterial(isActive ? _readyMaterial : ImageMaterial());
}
