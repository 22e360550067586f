/*
 * Watches the Image on its own object and, when the sprite differs from the last one seen, colours
 * words and tags by the last word of its name. Locking puts an oat face over the real one, which
 * is kept for unlocking. Apart from that, presses squash the pictures, and refused clicks start a
 * routine that shakes the rectangle.
 */
#include "platform/ui/ButtonLook.h"

#include <utility>

#include "platform/frame/Clock.h"
#include "platform/frame/Routine.h"
#include "platform/object/Registration.h"
#include "platform/scene/Resources.h"
#include "platform/ui/Control.h"
#include "platform/ui/Image.h"

REGISTER(ButtonWords)
REGISTER(ButtonLook)

void ButtonLook::OnEnable() {
    UiPart::OnEnable();
    Follow();
}

void ButtonLook::OnDisable() {
    // Takes back what a shake has added, or a button switched off midway would stay beside its
    // place.
    SetShift(0);
    UiPart::OnDisable();
}

void ButtonLook::OnLateUpdate() {
    UiPart::OnLateUpdate();
    Follow();
    if (!_pictures.empty()) Squash();
}

void ButtonLook::SetLocked(Control& button, bool isLocked) {
    button.SetInteractable(!isLocked);
    if (const Ref<ButtonLook> look = button.Object().Get<ButtonLook>()) look->SetCovered(isLocked);
}

void ButtonLook::SetCovered(bool isCovered) {
    if (_isCovered == isCovered) return;
    _isCovered = isCovered;
    const Ref<Image> face = Object().Get<Image>();
    // Filled only while a face is covered, so this puts the real one back on unlocking and does
    // nothing on locking.
    if (face && _coveredFace) face->SetSprite(std::exchange(_coveredFace, {}));
    // Locking alone does not change the sprite; without forgetting it, Follow would return before
    // covering it.
    _seen = {};
    Follow();
}

/// Only the kit's own faces come in all colours.
void ButtonLook::CoverFace(Image& face) {
    // "button red" gives "button"; a name without a space is taken whole.
    const std::string kind = face.GetSprite().Name().substr(0, face.GetSprite().Name().rfind(' '));
    if (kind != "button" && kind != "round") return;
    _coveredFace = face.GetSprite();
    face.SetSprite(Sprite::Named(kind + " oat"));
}

void ButtonLook::Follow() {
    const Ref<Image> face = Object().Get<Image>();
    if (!face || face->GetSprite() == _seen) return;
    if (_isCovered) CoverFace(*face);
    // Read again after covering. With the real face noted here, the next frame would find the oat
    // one new, cover it again and lose the real one.
    _seen = face->GetSprite();
    const std::string colour = _seen.Name().substr(_seen.Name().rfind(' ') + 1);
    const Ref<ButtonWords> colours = Resources::Asset<ButtonWords>("button-words");
    if (!colours) return;
    const auto found = colours->of.find(colour);
    if (found == colours->of.end()) return;
    for (const Ref<Graphic>& word : _words) {
        // Words that are faded keep their own alpha.
        if (word) word->SetColour(found->second.WithAlpha(word->Alpha()));
    }
    for (const Ref<Image>& tag : _tags) {
        if (tag) tag->SetSprite(Sprite::Named("tag " + colour));
    }
}

void ButtonLook::Squash() {
    // Half pressed, the sine is 1: pictures are then 1.06 wide and 0.94 high.
    constexpr float MOST = 0.06f;
    const Ref<Control> control = Object().Get<Control>();
    // On the way down and on the way up, not at rest at either end.
    const float squash =
        control ? MOST * std::sin(glm::pi<float>() * glm::clamp(control->PressAmount(), 0.0f, 1.0f)) : 0;
    if (squash == _squash) return;
    _squash = squash;
    for (const Ref<SceneObject>& picture : _pictures) {
        if (picture) picture->SetLocalScale({1 + squash, 1 - squash, 1});
    }
}

void ButtonLook::OnPointerClick(const PointerEvent& event) {
    UiPart::OnPointerClick(event);
    const Ref<Control> control = Object().Get<Control>();
    // A shift other than 0 means that a shake is under way; a second one would fight it over the
    // same value.
    if (control && !control->IsResponsive() && _shift == 0) StartRoutine(Shake());
}

Routine ButtonLook::Shake() {
    constexpr float SECONDS = 0.25f, WIDTH = 10, TIMES = 3;
    for (float passed = 0; passed < SECONDS; passed += Clock::UnscaledDelta()) {
        SetShift(WIDTH * std::sin(glm::two_pi<float>() * TIMES * passed / SECONDS));
        co_await NextFrame();
    }
    // The last step seldom falls on the end of a swing, so the rest is removed here.
    SetShift(0);
}

void ButtonLook::SetShift(float shift) {
    if (_shift == shift) return;
    UiRect& rect = Rectangle();
    // Adds only the difference, 6 when going from 4 to 10, so that moves made by others meanwhile
    // are kept.
    rect.SetAnchoredPosition(rect.AnchoredPosition() + Vec2(shift - _shift, 0));
    _shift = shift;
}
