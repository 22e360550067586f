#include "ui/widgets/UITweener.h"

#include "platform/frame/Tween.h"
#include "platform/object/Registration.h"
#include "platform/ui/CanvasGroup.h"

REGISTER(UITweener)

void UITweener::OnCreate() {
    Component::OnCreate();
    if (_start == EStart::AWAKE) Fade();
}

void UITweener::OnEnable() {
    Component::OnEnable();
    if (_start == EStart::ENABLE) Fade();
}

void UITweener::Fade() {
    if (!_canvasGroup) _canvasGroup = Object().GetOrAdd<CanvasGroup>();
    const bool isIn = _tween == ETween::FADE_IN;
    if (isIn) _canvasGroup->SetAlpha(0);
    Tween::To<&CanvasGroup::Alpha, &CanvasGroup::SetAlpha>(*_canvasGroup, isIn ? 1 : 0, _duration);
}
