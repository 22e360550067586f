#pragma once

#include <string>
#include <string_view>
#include <type_traits>

#include "platform/object/SceneObject.h"
#include "platform/ui/Sprite.h"

class Button;
class CafeAreaBase;
class ClipPlayer;
class Image;
class RichText;

/// A panel's template may leave out most of its parts: these do nothing for one that is not there.
namespace Panels {

/// An object, or the object of a component.
template <class Part>
void SetActive(const Ref<Part>& part, bool isActive) {
    if (!part) return;
    if constexpr (std::is_same_v<Part, SceneObject>) {
        part->SetActive(isActive);
    } else {
        part->Object().SetActive(isActive);
    }
}

void SetText(const Ref<RichText>& text, std::string_view words);
void SetSprite(const Ref<Image>& image, const Sprite& sprite);
void Play(const Ref<ClipPlayer>& animation);

/// A button that can be used takes its colour from what it costs.
enum class Price { MONEY, GOLD, ADVERT };
Sprite FaceFor(Price price, bool isAffordable);
/// Only its look.
void SetFace(const Ref<Button>& button, Price price, bool isAffordable);
/// Its look, and whether it responds.
void SetAffordable(const Ref<Button>& button, Price price, bool isAffordable);

/// "18,400" or "1.84M", all in white.
std::string AmountText(double amount, bool useShortFormat = false);
/// "Level 1" for level 0.
std::string LevelText(int level);
std::string Localised(std::string_view key);
void PlayPressSound();

/// None without a café, too.
Ref<CafeAreaBase> CurrentArea();

}  // namespace Panels
