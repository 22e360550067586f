#pragma once

#include <concepts>
#include <string>
#include <string_view>

#include "platform/object/Component.h"
#include "platform/object/Ref.h"
#include "platform/object/SceneObject.h"

class ClipPlayer;
class Image;
class RichText;
class Sprite;

/// A screen's template may leave out most of its elements: these do nothing for one that is not there.
namespace Elements {

void SetActive(const Ref<SceneObject>& object, bool isActive);
/// The object that the component is on.
template <std::derived_from<Component> Part>
void SetActive(const Ref<Part>& part, bool isActive) {
    if (part) part->Object().SetActive(isActive);
}
void SetText(const Ref<RichText>& label, std::string_view text);
void SetSprite(const Ref<Image>& image, const Sprite& sprite);
void Play(const Ref<ClipPlayer>& animation);

/// In the player's language. Empty when there is no such text.
std::string Localised(std::string_view key);

}  // namespace Elements
