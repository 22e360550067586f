#include "screens/hud/panels/PanelParts.h"

#include <fmt/format.h>

#include "cafe/CafeController.h"
#include "cafe/CafeSound.h"
#include "cafe/areas/CafeAreaBase.h"
#include "gamedata/GlobalDefines.h"
#include "platform/animation/ClipPlayer.h"
#include "platform/ui/Button.h"
#include "platform/ui/Image.h"
#include "platform/ui/RichText.h"
#include "ui/UIData.h"
#include "ui/localisation/LocalisationFacade.h"

namespace {
constexpr std::string_view LOCALISED_NODE_LEVEL = "SHARED_LEVEL";
constexpr float ADVERT_GLIMMER_SECONDS = 3;
}  // namespace

void Panels::SetText(const Ref<RichText>& text, std::string_view words) {
    if (text) text->SetText(words);
}

void Panels::SetSprite(const Ref<Image>& image, const Sprite& sprite) {
    if (image) image->SetSprite(sprite);
}

void Panels::Play(const Ref<ClipPlayer>& animation) {
    if (animation) animation->Play();
}

Sprite Panels::FaceFor(Price price, bool isAffordable) {
    if (!isAffordable) return UIData::GetButtonSpriteInactive();
    if (price == Price::ADVERT) return UIData::GetButtonSpriteAd();
    return price == Price::GOLD ? UIData::GetButtonSpritePurchase() : UIData::GetButtonSpriteUpgrade();
}

void Panels::SetFace(const Ref<Button>& button, Price price, bool isAffordable) {
    const Ref<Image> face = button ? button->Object().Get<Image>() : Ref<Image>();
    if (!face) return;
    face->SetSprite(FaceFor(price, isAffordable));
    if (price == Price::ADVERT) face->SetMaterial({.glimmer = isAffordable ? ADVERT_GLIMMER_SECONDS : 0});
}

void Panels::SetAffordable(const Ref<Button>& button, Price price, bool isAffordable) {
    SetFace(button, price, isAffordable);
    if (button) button->SetInteractable(isAffordable);
}

std::string Panels::AmountText(double amount, bool useShortFormat) {
    return GlobalDefines::DoubleToFormattedString(amount, Colour(), useShortFormat);
}

std::string Panels::LevelText(int level) { return fmt::format("{} {}", Localised(LOCALISED_NODE_LEVEL), level + 1); }

std::string Panels::Localised(std::string_view key) { return LocalisationFacade::Instance()->GetString(key); }

void Panels::PlayPressSound() { PlayCafeSound(GlobalDefines::AUDIOGROUP_SFX_INTERACT); }

Ref<CafeAreaBase> Panels::CurrentArea() {
    return CafeController::_pExists() ? CafeController::_pInstance()->_pCurrentCafeArea() : Ref<CafeAreaBase>();
}
