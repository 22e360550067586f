#include "screens/hud/panels/HoldRing.h"

#include "platform/animation/ClipPlayer.h"
#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"
#include "platform/ui/Image.h"

REGISTER(HoldRing)

void HoldRing::Show(bool canHold, bool isHeld, float share) {
    constexpr float SHARE_AT_REST = 0.7f;
    _disc->SetActive(canHold && (isHeld || _isHint));
    _ring->SetFillAmount(isHeld ? share : SHARE_AT_REST);
}

void HoldRing::OnLevelBought() {
    _levelUpAnimation->Object().SetActive(true);
    // Repeats come faster than the words fly, and would keep them from ever leaving the button.
    if (!_levelUpAnimation->IsPlaying()) _levelUpAnimation->Play();
}

void HoldRing::OnDisable() {
    _levelUpAnimation->Object().SetActive(false);
    Component::OnDisable();
}
