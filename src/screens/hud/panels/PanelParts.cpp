/*
 * Gives the panels a common look for priced buttons, along with the level text, the press sound
 * and access to the current area. SetAffordable builds on SetFace, which takes its sprite from
 * FaceFor, so a change to the choice of sprite reaches all three.
 */
#include "screens/hud/panels/PanelParts.h"

#include <fmt/format.h>

#include "cafe/CafeController.h"
#include "cafe/CafeSound.h"
#include "cafe/areas/CafeAreaBase.h"
#include "gamedata/GlobalDefines.h"
#include "platform/ui/Button.h"
#include "platform/ui/Image.h"
#include "screens/Elements.h"
#include "ui/UIData.h"

namespace {
constexpr std::string_view LOCALISED_NODE_LEVEL = "SHARED_LEVEL";
constexpr float ADVERT_GLIMMER_SECONDS = 3;
}  // namespace

Sprite Panels::FaceFor(Price price, bool isAffordable) {
    // This comes before the price: a button that cannot be afforded looks the same for money, gold
    // and adverts.
    if (!isAffordable) return UIData::GetButtonSpriteInactive();
    if (price == Price::ADVERT) return UIData::GetButtonSpriteAd();
    return price == Price::GOLD ? UIData::GetButtonSpritePurchase() : UIData::GetButtonSpriteUpgrade();
}

void Panels::SetFace(const Ref<Button>& button, Price price, bool isAffordable) {
    const Ref<Image> face = button ? button->Object().Get<Image>() : Ref<Image>();
    if (!face) return;
    face->SetSprite(FaceFor(price, isAffordable));
    // Only adverts touch the material, and zero seconds is passed for one that is not available.
    // Money and gold leave the material as it was.
    if (price == Price::ADVERT) face->SetMaterial({.glimmer = isAffordable ? ADVERT_GLIMMER_SECONDS : 0});
}

void Panels::SetAffordable(const Ref<Button>& button, Price price, bool isAffordable) {
    SetFace(button, price, isAffordable);
    if (button) button->SetInteractable(isAffordable);
}

std::string Panels::LevelText(int level) {
    // Levels count from zero, so level 4 reads as 5.
    return fmt::format("{} {}", Elements::Localised(LOCALISED_NODE_LEVEL), level + 1);
}

void Panels::PlayPressSound() { PlayCafeSound(GlobalDefines::AUDIOGROUP_SFX_INTERACT); }

Ref<CafeAreaBase> Panels::CurrentArea() {
    return CafeController::_pExists() ? CafeController::_pInstance()->_pCurrentCafeArea() : Ref<CafeAreaBase>();
}
