/*
 * Passes arrow presses to a navigator that moves the focus, scrolls the focused target into view,
 * and clicks its button on Return; the targets are gathered once at the start, before the
 * navigator is shown the page.
 */
#include "tests/scenes/gallery/viewer/FocusPage.h"

#include "platform/input/Input.h"
#include "platform/object/Registration.h"
#include "platform/ui/Button.h"
#include "platform/ui/ScrollView.h"

REGISTER(FocusPage)
REGISTER(FocusTarget)

void FocusPage::OnStart() {
    Component::OnStart();
    _keys._pOnJustPressedUp.Add(*this, [this] { Move({0, 1}); });
    _keys._pOnJustPressedDown.Add(*this, [this] { Move({0, -1}); });
    _keys._pOnJustPressedLeft.Add(*this, [this] { Move({-1, 0}); });
    _keys._pOnJustPressedRight.Add(*this, [this] { Move({1, 0}); });

    _targets = Object().GetAllBelow<FocusTarget>(SceneObject::Which::ALL);
    _navigator.OnShowScreen(this);
    _navigator.OnShowScreenComplete(*this);
}

void FocusPage::OnUpdate() {
    Component::OnUpdate();
    _keys.OnUpdate();
    if (!Focus() || !Input::HasKeyGoneDown("Return")) return;
    if (const Ref<Button> button = Focus()->Get<Button>()) button->Click();
}

void FocusPage::TakeFocusFrom(const SceneObject& target) {
    if (Focus() == target.Get<FocusTarget>()) _navigator._pFocusElement(nullptr);
}

void FocusPage::Move(Vec2 direction) {
    constexpr float GLIDE_SECONDS = 0.15f;
    if (Focus()) {
        _navigator.ChangeFocus(direction);
    } else {
        // The page names no initial element, so the first arrow press makes the navigator choose
        // one through its layout call. The scrolling below reads the focus, so there must be one
        // by then.
        _navigator.OnScreenLayoutChanged(*this);
    }
    if (const Ref<ScrollView> view = Focus()->Object().GetAbove<ScrollView>())
        view->ScrollTo(Focus()->Rectangle(), GLIDE_SECONDS);
}
