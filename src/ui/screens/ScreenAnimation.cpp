/*
 * Moves a panel between its place at 0 and a point outside the screen, with one tween along one
 * axis. Enabling the component plays the type set in its field, and other code can ask for a type
 * through DoAnimation. Shared events tell of the start and the end of a slide.
 */
#include "ui/screens/ScreenAnimation.h"

#include "platform/frame/Tween.h"
#include "platform/object/Registration.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/UiRect.h"

REGISTER(ScreenAnimation)

void ScreenAnimation::OnCreate() {
    Component::OnCreate();
    _rect = UiRect::Of(Object());
}

void ScreenAnimation::OnEnable() {
    Component::OnEnable();
    DoAnimation(_type);
}

void ScreenAnimation::DoAnimation(EAnimationType type, Callback<> onComplete) {
    _OnStart->Raise();

    const Ref<Canvas> canvas = _rect->FindCanvas();
    const Vec2 screen = canvas ? canvas->Root().Rectangle().Size() : Canvas::LEAST_SIZE;
    // With a screen 1000 wide and a size delta of 0, SLIDE_IN_LEFT starts at x = -1000 and runs to
    // 0.
    const Vec2 away = screen + _rect->SizeDelta();
    Vec2 outside{0};
    switch (type) {
        case EAnimationType::SLIDE_IN_LEFT:
        case EAnimationType::SLIDE_OUT_LEFT:
            outside = {-away.x, 0};
            break;
        case EAnimationType::SLIDE_IN_RIGHT:
        case EAnimationType::SLIDE_OUT_RIGHT:
            outside = {away.x, 0};
            break;
        case EAnimationType::SLIDE_IN_BOTTOM:
        case EAnimationType::SLIDE_OUT_BOTTOM:
            outside = {0, -away.y};
            break;
    }
    // Rests on the order of the enum: 0 to 2 come in, 3 to 5 go out. A panel that goes out starts
    // from where it is.
    const bool isComing = type <= EAnimationType::SLIDE_IN_BOTTOM;
    if (isComing) _rect->SetAnchoredPosition(outside);
    Tween::To<&UiRect::AnchoredPosition, &UiRect::SetAnchoredPosition>(*_rect, isComing ? Vec2(0) : outside,
                                                                       ANIMATION_DURATION)
        .Only(outside.x != 0 ? Axis::X : Axis::Y)
        .Unscaled()
        .IgnoreKillAll()
        .OnComplete(*this, [onComplete] {
            Guarded("the end of a slide", [&] { onComplete(); });
            _OnFinish->Raise();
        });
}
