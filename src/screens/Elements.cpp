#include "screens/Elements.h"

#include "platform/animation/ClipPlayer.h"
#include "platform/ui/Image.h"
#include "platform/ui/RichText.h"
#include "ui/localisation/LocalisationFacade.h"

namespace Elements {

void SetActive(const Ref<SceneObject>& object, bool isActive) {
    if (object) object->SetActive(isActive);
}

void SetText(const Ref<RichText>& label, std::string_view text) {
    if (label) label->SetText(text);
}

void SetSprite(const Ref<Image>& image, const Sprite& sprite) {
    if (image) image->SetSprite(sprite);
}

void Play(const Ref<ClipPlayer>& animation) {
    if (animation) animation->Play();
}

std::string Localised(std::string_view key) { return LocalisationFacade::Instance()->GetString(key); }

}  // namespace Elements
