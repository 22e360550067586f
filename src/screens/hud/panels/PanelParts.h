#pragma once

#include <string>

#include "platform/object/Ref.h"
#include "platform/ui/Sprite.h"

class Button;
class CafeAreaBase;

/// What the panels' buttons and texts share.
namespace Panels {

/// A button that can be used takes its colour from what it costs.
enum class Price { MONEY, GOLD, ADVERT };
Sprite FaceFor(Price price, bool isAffordable);
/// Only its look.
void SetFace(const Ref<Button>& button, Price price, bool isAffordable);
/// Its look, and whether it responds.
void SetAffordable(const Ref<Button>& button, Price price, bool isAffordable);

/// "Level 1" for level 0.
std::string LevelText(int level);
void PlayPressSound();

/// None without a café, too.
Ref<CafeAreaBase> CurrentArea();

}  // namespace Panels
