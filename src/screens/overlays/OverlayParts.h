#pragma once

#include <string>
#include <string_view>

#include "platform/object/Callback.h"
#include "platform/object/Ref.h"

class Button;
class CafeMenuItem;
class Image;
class RichText;
class SceneObject;
class ScreenBase;
class ScreenInOutAnimation;
class Sprite;

/// What several overlays do alike. A template may leave out any element: these functions then pass it over.
namespace OverlayParts {

/// For a text whose neighbours or background follow its width.
void SetTextAndLayOut(const Ref<RichText>& label, std::string_view text);
/// A hidden item shows as a dark shape.
void SetIconHidden(const Ref<Image>& icon, bool isHidden);
/// A button that cannot be pressed gets the oat face, and else the honey one.
void SetGoldButtonUsable(const Ref<Button>& button, bool isUsable);

/// The open café's name and pictures.
void ShowCafe(const Ref<RichText>& name, const Ref<Image>& flag, const Ref<Image>& picture);
/// Without groups, suffix or trailing zeros.
std::string ShortestNumber(double value);

/// Fills and shows the page on which a cloche lifts from a dish that was won, the template "dish-reveal".
void RevealDish(const CafeMenuItem& dish, const Ref<SceneObject>& page, const Ref<RichText>& name,
                const Ref<RichText>& buff, const Ref<Image>& picture);

/// A list's card follows the sheet into place, a moment after the one before it. All that is seen of it is in its
/// children.
void RaiseCard(SceneObject& card, int place);
/// Ends the screen's flow when it has faded, or at once without a fade.
void FadeOutAndEnd(ScreenBase& screen, const Ref<ScreenInOutAnimation>& fade);

/// The shine over a button that plays a video is on while one is ready.
void UpdateVideoShine(const Ref<SceneObject>& shine);
/// Asks for a rewarded video. The callback hears false at most once, also when the video is refused, which logs the
/// given error line. It hears true at most once, and that may come after false: the reward is then still due.
void WatchVideo(const std::string& placement, const std::string& refusalError, Callback<bool> onOver);

}  // namespace OverlayParts
